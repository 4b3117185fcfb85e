#include "screens/kit/step_indicator.h"

#include "engine/canvas/event_system.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

void StepIndicator::SetProgress(int current) {
  if (std::exchange(current_, current) != current) EventSystem::Current().TurnPage();
  for (int i = 0; const Point& point : m_Points) {
    point.m_ImagePoint->Toggle(i <= current);
    point.m_Checkmark->SetActive(i < current);
    point.m_Number->SetActive(i >= current);
    if (point.m_Line) point.m_Line->Toggle(i < current);
    ++i;
  }
}

StepIndicator& AddStepIndicator(Object& sheet, int steps) {
  constexpr float kSize = 44, kStep = 130, kDown = 40;
  Object& object = Object::Create("Steps", &sheet);
  const float length = kStep * static_cast<float>(steps - 1);
  RectOf(object).Place({.5f, 1}, {0, -kDown}, {length + kSize, kSize});
  auto& indicator = object.Add<StepIndicator>();
  const auto colour = [](Image& part, const Colour& open) -> ui::GraphicColorSetter& {
    auto& setter = part.object().Add<ui::GraphicColorSetter>();
    setter.m_Colours = {open, theme::kPrimary};
    setter.m_Duration = .3f;
    return setter;
  };
  for (int i = 0; i < steps; ++i) {
    const float x = kStep * static_cast<float>(i) - length / 2;
    StepIndicator::Point& point = indicator.m_Points.emplace_back();
    Image& area = theme::AddArea(object, "Point", glm::vec2(kSize), Colour(1), kSize / 2);
    area.rect().SetAnchoredPosition(glm::vec2(x, 0));
    point.m_ImagePoint = colour(area, theme::kInkSoft);
    Text& number =
        theme::AddText(area.object(), "Number", std::to_string(i + 1), theme::kSmallSize, theme::kOnColour);
    number.rect().Fill();
    theme::Embolden(number);
    point.m_Number = number.object();
    point.m_Checkmark = theme::AddIcon(area.object(), theme::Icon::Check, theme::kOnColour, 30).object();
    if (i + 1 == steps) break;
    Image& line = theme::AddArea(object, "Line", {kStep - kSize - 16, 6}, Colour(1), 3);
    line.rect().SetAnchoredPosition(glm::vec2(x + kStep / 2, 0));
    point.m_Line = colour(line, theme::kLine);
  }
  return indicator;
}

}  // namespace screens
