#pragma once

#include "engine/canvas/image.h"

namespace ui {

// An image with a colour gradient from left to right. The borders of a sliced image have the colours of the
// two ends.
class GradationImage : public engine::Image {
 public:
  struct Gradation {
    float ratio;  // position between the borders, from 0 to 1
    engine::Colour color;
  };
  GradationImage() { role = Role::Ink; }

  void SetGradations(std::vector<Gradation> gradations);  // in rising order of ratio; empty: no gradient

  void OnPopulateMesh(engine::Geometry& geometry) override;

 private:
  std::vector<Gradation> gradations_;
};

}  // namespace ui
