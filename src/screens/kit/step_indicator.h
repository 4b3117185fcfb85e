#pragma once

#include <vector>

#include "ui/widgets/state_colour.h"

namespace screens {

// Numbered points on a line, for the steps of a choice. Completed steps have a tick; the current one is in
// colour.
class StepIndicator : public engine::Component {
 public:
  // -- Parts of the template
  struct Point {
    engine::Ref<ui::GraphicColorSetter> m_ImagePoint;
    engine::Ref<engine::Object> m_Checkmark, m_Number;
    engine::Ref<ui::GraphicColorSetter> m_Line;  // line to the next point; null for the last one
  };
  std::vector<Point> m_Points;

  void SetProgress(int current);

 private:
  int current_ = 0;
};

// Adds an indicator at the upper edge of the sheet.
StepIndicator& AddStepIndicator(engine::Object& sheet, int steps);

}  // namespace screens
