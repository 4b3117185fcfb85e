#pragma once

#include "engine/scene/object.h"

namespace field {

// Turns a figure's head towards a point, its neck sharing the bend. Works on top of the pose that the
// animator has written in this frame.
class HeadLook {
 public:
  // All three in one tree, with the neck above the head; in their pose of rest.
  HeadLook(const engine::Object& root, engine::Object& neck, engine::Object& head);

  void Update(const glm::vec3& target, float seconds);
  void Reset() { m_AngleH = m_AngleV = 0; }

 private:
  engine::Ref<engine::Object> m_Neck, m_Head;
  int m_ChainLength = 1;  // nodes from the head up to the neck
  // At rest, in the space of the neck's parent.
  glm::vec3 m_ReferenceLookDirection, m_ReferenceUpDirection, m_UpDirection;
  float m_AngleH = 0, m_AngleV = 0;  // degrees, to the right and down
};

}  // namespace field
