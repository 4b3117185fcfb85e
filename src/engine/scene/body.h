#pragma once

#include <optional>

#include "engine/scene/object.h"

namespace engine {

// Body moves its object in the fixed steps, after the hooks of the step. It knows no forces or collisions.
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
