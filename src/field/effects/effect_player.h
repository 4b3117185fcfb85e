#pragma once

#include <functional>
#include <vector>

#include "engine/render/particle_system.h"
#include "field/effects/effect_table.h"

namespace field {

// Where an effect plays: in the world, or relative to an object that it then stays with.
struct EffectPlace {
  glm::vec3 position{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 scale{1};
  int layer = -1;  // below 0: that of the effect
};
// Upright, towards whoever looks at the place.
glm::quat TurnToCamera(const glm::vec3& position);

// One copy of an effect, on the object that carries its particles. It goes back to its pool once it has ended
// and the last particle is gone. Where the object that it is attached to is destroyed, it ends with it.
class EffectPlayer : public engine::Component {
 public:
  using Updater = std::function<EffectPlace()>;

  // For the pool: builds the particles, and says whom to tell of the end.
  void Build(const std::vector<EffectPart>& parts, std::function<void(EffectPlayer&)> onEnd);

  // Once: ends by itself. A looping effect that is played once begins no second round.
  void Play(engine::Object& parent, const EffectPlace& place, bool once);
  // Follows the function, in the world.
  void Follow(engine::Object& parent, Updater updater);
  // At once with all its particles; else it plays out its round and lets them fade.
  void Stop(bool force);

  double idleSince = 0;  // while it lies in the pool

  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  void Put(const EffectPlace& place);
  void Start(int layer);
  void End();

  std::vector<engine::ParticleSystem*> systems_;  // on objects below this one
  std::function<void(EffectPlayer&)> onEnd_;
  Updater updater_;
  float duration_ = 0;  // 0 where it loops
  bool playing_ = false, ending_ = false;
  double startupTime_ = 0;
};

}  // namespace field
