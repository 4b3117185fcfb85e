#pragma once

#include <array>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

namespace App::Sequence::PlayerCreation {

// Three numbered points on a line: what is done has a tick, and where the player stands is in colour.
class StepIndicator : public engine::Component {
 public:
  static constexpr int kSteps = 3;
  struct Point {
    engine::Ref<engine::Image> m_ImagePoint;
    engine::Ref<engine::Object> m_Checkmark, m_Number;
    engine::Ref<engine::Image> m_Line;  // to the next one; none behind the last
  };
  std::array<Point, kSteps> m_Points;

  void SetProgress(int current);
};

StepIndicator& AddStepIndicator(engine::Object& parent);

}  // namespace App::Sequence::PlayerCreation
