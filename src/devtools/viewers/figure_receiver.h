#pragma once

#include "engine/scene/animator.h"
#include "field/actions/receiver.h"

namespace devtools {

// Shows the events of an action on its object, a figure: its motions, effects and sounds. An effect stands at
// a part of the figure, or at one of these besides:
inline constexpr char kRoot[] = "ModelRoot", kBottom[] = "-Bottom", kMiddle[] = "-Middle", kTop[] = "-Top";
inline constexpr char kEye[] = "-仮想基準点";  // of whoever looks at it

class FigureReceiver : public engine::Component, public field::IReceiver {
 public:
  void NotifyAnimationStart(const std::string& name) override;
  void NotifyAnimationFinish(const std::string&) override {}  // it ends by itself
  void NotifyEffectStart(Effect& effect, const field::EffectParameter& parameter,
                         const std::string& node) override;
  void NotifyEffectFinish(Effect& effect) override;
  void NotifyHitStart(Effect& effect, const field::EffectParameter& parameter, const std::string& node,
                      const std::string&) override {
    NotifyEffectStart(effect, parameter, node);
  }
  void NotifyHitFinish(Effect& effect) override { NotifyEffectFinish(effect); }
  void NotifyParticleStart(Effect& effect, const field::EffectParameter& parameter, const std::string& node,
                           const std::string&) override {
    NotifyEffectStart(effect, parameter, node);
  }
  void NotifyParticleFinish(Effect& effect) override { NotifyEffectFinish(effect); }
  void NotifyPlaySound(const std::string& soundId) override;
  // Of those that fight.
  void NotifyCollisionStart(const field::CollisionParameter&) override {}
  void NotifyCollisionFinish(const field::CollisionParameter&) override {}
  void NotifyString(const std::string&) override {}

  void OnCreate() override;

 private:
  engine::Object& Node(const std::string& name) const;  // the figure itself where there is no such part
};

}  // namespace devtools
