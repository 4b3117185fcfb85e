#pragma once

#include "engine/canvas/image.h"

namespace ui {

// An image whose colour changes from left to right, from stop to stop. The border of a sliced one has the
// colours of the two ends.
class GradationImage : public engine::Image {
 public:
  struct Gradation {
    float ratio;  // 0 to 1 between the borders
    engine::Colour color;
  };
  void SetGradations(std::vector<Gradation> gradations);  // by rising ratio; none leave the image as it is

  void OnPopulateMesh(engine::Geometry& geometry) override;

 private:
  std::vector<Gradation> gradations_;
};

}  // namespace ui
