#pragma once

#include <optional>

#include "engine/scene/object.h"

namespace engine {

// Moves its object at the fixed steps, after the hooks of that step: no forces, no collisions.
class Body : public Component {
 public:
  void MovePosition(const glm::vec3& position) { position_ = position; }
  void MoveRotation(const glm::quat& rotation) { rotation_ = rotation; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Step();

  std::optional<glm::vec3> position_;
  std::optional<glm::quat> rotation_;
  std::shared_ptr<void> stepping_;
};

}  // namespace engine
