#pragma once

#include "engine/canvas/geometry.h"
#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace ui {

// Changes the distance between the letters of the label on its object. Lines keep their alignment, and
// mark-up doesn't count as letters.
class TextLetterSpacing : public engine::Component, public engine::GeometryModifier {
 public:
  float spacing() const { return spacing_; }
  void SetSpacing(float spacing);  // the spacing is in hundredths of the font size

  void Modify(engine::Geometry& geometry) override;

 private:
  float spacing_ = 0;
};

}  // namespace ui
