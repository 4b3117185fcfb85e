#pragma once

#include "devtools/actors/actor_work.h"
#include "devtools/viewers/hit_effects.h"
#include "engine/scene/animator.h"
#include "field/actions/receiver.h"

namespace field {
struct Map;
}

namespace devtools {

// Names of points at which an event can take place, besides the parts of the figure.
inline constexpr char kRoot[] = "ModelRoot", kBottom[] = "-Bottom", kMiddle[] = "-Middle", kTop[] = "-Top";
inline constexpr char kScreen[] = "-スクリーン";  // directly in front of the camera
inline constexpr char kTarget[] = "-仮想基準点";  // the target; without one, the camera

// Shows the events of an action on its object, the player's figure or an animal: motions, effects, sounds,
// hits on its target, and the shapes that can be hit.
class FigureReceiver : public engine::Component, public field::IReceiver {
 public:
  enum class Kind { Player, Animal };
  // Settings that all figures on a stage share.
  struct Settings {
    int hits = 0;  // index into kHitEffects
    bool areHeavy = false;
    bool areStill = false;  // shows effects and plays sounds, but no motions
    bool showsCollisions = true;
  };
  FigureReceiver(const field::Map& map, Kind kind, const Settings& settings)
      : map_(map), kind_(kind), settings_(settings) {}

  ActorWork work;
  engine::Ref<FigureReceiver> target;

  void SetHeight(float height);  // call this after scaling the object: effects keep their size
  void StandAt(float x, float degrees);
  void TakeHit(int harm, int usualHarm);

  void NotifyAnimationStart(const std::string& name) override;
  void NotifyAnimationFinish(const std::string&) override {}  // motions end by themselves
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
  void NotifyString(const std::string&) override {}  // not used by the game

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  engine::Object& Node(const std::string& name) const;  // the figure itself if it has no such part
  // Returns the function that updates the position of an effect.
  field::EffectPlayer::Updater WayOf(const field::EffectParameter& parameter, const std::string& node) const;

  const field::Map& map_;
  const Kind kind_;
  const Settings& settings_;
  std::vector<std::pair<field::CollisionParameter, engine::Ref<engine::Object>>> collisions_;
};

}  // namespace devtools
