#pragma once

#include "engine/scene/object.h"

namespace field {

// Turns a figure's head towards a point, and its neck with it. Changes the pose that the animator has set in
// this frame.
class HeadLook {
 public:
  // All three must be in one tree, with the neck above the head, and in their rest pose.
  HeadLook(const engine::Object& root, engine::Object& neck, engine::Object& head);

  void Update(const glm::vec3& target, float seconds);
  void Reset() { turn_ = nod_ = 0; }

 private:
  engine::Ref<engine::Object> neck_, head_;
  int chainLength_ = 1;  // nodes from the head up to the neck
  // Directions in the rest pose, in the space of the neck's parent.
  glm::vec3 referenceLookDirection_, referenceUpDirection_, upDirection_;
  float turn_ = 0, nod_ = 0;  // degrees, to the right and down
};

}  // namespace field
