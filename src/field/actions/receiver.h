#pragma once

#include <optional>

#include "field/actions/action_content.h"
#include "field/effects/effect_manager.h"

namespace field {

// A volume in which a figure can be hit during an event. When the event ends, the receiver finds the volume
// by comparing its values.
struct CollisionParameter {
  std::string name, collisionType;
  glm::vec3 position{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 scale{1}, center{0}, size{0};
  std::string partName;

  bool operator==(const CollisionParameter& other) const;
};

struct EffectParameter {
  struct MovingSetting {
    float time = 0;  // seconds; the effect doesn't move if this is 0 or less
    float height = 0;
    glm::vec3 endNodeOffset{0};
    std::string endNodeName;
  };
  std::string name;
  glm::vec3 position{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 scale{1};
  bool followPosition = false, followRotation = false, objectVerticalBillboard = false;
  std::optional<MovingSetting> movingSetting = std::nullopt;
};

// Shows and plays the events of an action. Each event has a separate `effect`, in which the receiver keeps
// what it has started until the event finishes. When an action ends, all its events are finished, including
// those that have already ended or never began.
class IReceiver {
 public:
  using Effect = EffectManager::Player;

  virtual ~IReceiver() = default;
  virtual void NotifyAnimationStart(const std::string& name) = 0;
  virtual void NotifyAnimationFinish(const std::string& name) = 0;  // unlike the others, only once per event
  virtual void NotifyCollisionStart(const CollisionParameter& collision) = 0;
  virtual void NotifyCollisionFinish(const CollisionParameter& collision) = 0;
  virtual void NotifyEffectStart(Effect& effect, const EffectParameter& parameter,
                                 const std::string& node) = 0;
  virtual void NotifyEffectFinish(Effect& effect) = 0;
  virtual void NotifyHitStart(Effect& effect, const EffectParameter& parameter, const std::string& node,
                              const std::string& soundId) = 0;
  virtual void NotifyHitFinish(Effect& effect) = 0;
  virtual void NotifyParticleStart(Effect& effect, const EffectParameter& parameter, const std::string& node,
                                   const std::string& argument) = 0;
  virtual void NotifyParticleFinish(Effect& effect) = 0;
  virtual void NotifyPlaySound(const std::string& soundId) = 0;
  virtual void NotifyString(const std::string& name) = 0;
};

}  // namespace field
