#pragma once

#include <glm/vec4.hpp>

#include "engine/canvas/geometry.h"
#include "engine/scene/component.h"

namespace ui {

// Draws a rim around the letters of the label on its object, so that they are readable on any background.
class TextOutline : public engine::Component, public engine::GeometryModifier {
 public:
  void SetColour(const glm::vec4& colour);

  void Modify(engine::Geometry& geometry) override;

 private:
  glm::vec4 colour_{1};
};

}  // namespace ui
