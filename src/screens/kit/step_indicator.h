#pragma once

#include <vector>

#include "ui/widgets/state_colour.h"

namespace screens {

// Numbered points on a line: what is done has a tick, and where the player stands is in colour.
class StepIndicator : public engine::Component {
 public:
  // -- Parts of the template
  struct Point {
    engine::Ref<ui::GraphicColorSetter> m_ImagePoint;
    engine::Ref<engine::Object> m_Checkmark, m_Number;
    engine::Ref<ui::GraphicColorSetter> m_Line;  // to the next one; none behind the last
  };
  std::vector<Point> m_Points;

  void SetProgress(int current);

 private:
  int current_ = 0;
};

// Hangs from the upper edge of the sheet.
StepIndicator& AddStepIndicator(engine::Object& sheet, int steps);

}  // namespace screens
