#pragma once

#include <functional>
#include <vector>

#include "engine/render/particle_system.h"
#include "field/effects/effect_table.h"

namespace field {

// The place of an effect, in the world or relative to the object that it is attached to.
struct EffectPlace {
  glm::vec3 position{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 scale{1};
  int layer = -1;  // layer for the particles; -1: unchanged
};
// Returns an upright rotation that faces the camera.
glm::quat TurnToCamera(const glm::vec3& position);

// Plays one copy of an effect, on the object that contains its particles. It returns to its pool once it has
// ended and the last particle is gone. If the object that it is attached to is destroyed, it is destroyed
// too.
class EffectPlayer : public engine::Component {
 public:
  using Updater = std::function<EffectPlace()>;

  // Builds the particles, and sets the function to call when the effect has ended. Called by the pool.
  void Build(const std::vector<EffectPart>& parts, std::function<void(EffectPlayer&)> onEnd);

  // Plays the effect at a place. With `once`, it ends by itself, even if it is a looping effect.
  void Play(engine::Object& parent, const EffectPlace& place, bool once);
  // Plays the effect at the place in the world that `updater` returns in every frame.
  void Follow(engine::Object& parent, Updater updater);
  // Stops the effect. With `force`, its particles disappear immediately; otherwise no new ones appear after
  // its duration, and the last ones fade.
  void Stop(bool force);

  double idleSince = 0;  // time when the player returned to the pool

  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  void Put(const EffectPlace& place);
  void Start(int layer);
  void End();

  std::vector<engine::ParticleSystem*> systems_;  // the particle systems on child objects
  std::function<void(EffectPlayer&)> onEnd_;
  Updater updater_;
  float duration_ = 0;  // 0 for a looping effect
  bool playing_ = false, ending_ = false;
  double startupTime_ = 0;
};

}  // namespace field
