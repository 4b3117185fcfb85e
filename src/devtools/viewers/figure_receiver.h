#pragma once

#include "devtools/actors/actor_work.h"
#include "devtools/viewers/hit_effects.h"
#include "engine/scene/animator.h"
#include "field/actions/receiver.h"

namespace field {
struct Map;
}

namespace devtools {

// Shows the events of an action on its object, the player's figure or an animal: its motions, effects and
// sounds, what hits the figure that it aims at, and where it can be hit itself. Things happen at a part of
// the figure, or at one of these:
inline constexpr char kRoot[] = "ModelRoot", kBottom[] = "-Bottom", kMiddle[] = "-Middle", kTop[] = "-Top";
inline constexpr char kScreen[] = "-スクリーン";  // right before the eyes of whoever looks at it
inline constexpr char kTarget[] = "-仮想基準点";  // the one that it aims at; else whoever looks at it

class FigureReceiver : public engine::Component, public field::IReceiver {
 public:
  enum class Kind { Player, Animal };
  // What those on a stage have in common.
  struct Settings {
    int hits = 0;  // what they hit with: its place in kHitEffects
    bool areHeavy = false;
    bool areStill = false;  // all but their motions is shown
    bool showsCollisions = true;
  };
  FigureReceiver(const field::Map& map, Kind kind, const Settings& settings)
      : map_(map), kind_(kind), settings_(settings) {}

  ActorWork work;
  engine::Ref<FigureReceiver> target;

  void SetHeight(float height);  // after its object has got its scale, which what it shows doesn't share
  void StandAt(float x, float degrees);
  void TakeHit(int harm, int usualHarm);

  void NotifyAnimationStart(const std::string& name) override;
  void NotifyAnimationFinish(const std::string&) override {}  // it ends by itself
  void NotifyEffectStart(Effect& effect, const field::EffectParameter& parameter,
                         const std::string& node) override;
  void NotifyEffectFinish(Effect& effect) override;
  void NotifyHitStart(Effect& effect, const field::EffectParameter& parameter, const std::string& node,
                      const std::string&) override;
  void NotifyHitFinish(Effect& effect) override { NotifyEffectFinish(effect); }
  void NotifyParticleStart(Effect& effect, const field::EffectParameter& parameter, const std::string& node,
                           const std::string&) override {
    NotifyEffectStart(effect, parameter, node);
  }
  void NotifyParticleFinish(Effect& effect) override { NotifyEffectFinish(effect); }
  void NotifyPlaySound(const std::string& soundId) override;
  void NotifyCollisionStart(const field::CollisionParameter& collision) override;
  void NotifyCollisionFinish(const field::CollisionParameter& collision) override;
  void NotifyString(const std::string&) override {}  // means nothing to anybody

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  engine::Object& Node(const std::string& name) const;  // the figure itself where there is no such part
  // Where an effect is from now on.
  field::EffectPlayer::Updater WayOf(const field::EffectParameter& parameter, const std::string& node) const;

  const field::Map& map_;
  const Kind kind_;
  const Settings& settings_;
  std::vector<std::pair<field::CollisionParameter, engine::Ref<engine::Object>>> collisions_;
};

}  // namespace devtools
