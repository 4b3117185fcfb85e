#include "screens/player_creation/step_indicator.h"

#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace App::Sequence::PlayerCreation {

using namespace engine;
namespace Theme = UI::Theme;

void StepIndicator::SetProgress(int current) {
  const auto colour = [](bool isReached) { return isReached ? Theme::kPrimary : Theme::kLine; };
  for (int i = 0; i < kSteps; ++i) {
    const Point& point = m_Points[i];
    point.m_ImagePoint->SetColour(colour(i <= current));
    point.m_Checkmark->SetActive(i < current);
    point.m_Number->SetActive(i >= current);
    if (point.m_Line) point.m_Line->SetColour(colour(i < current));
  }
}

StepIndicator& AddStepIndicator(Object& parent) {
  constexpr float kSize = 44, kStep = 130;
  Object& object = Object::Create("Selector", &parent);
  RectOf(object).SetSizeDelta({kStep * 2 + kSize, kSize});
  auto& steps = object.Add<StepIndicator>();
  for (int i = 0; i + 1 < StepIndicator::kSteps; ++i) {
    Image& line = Theme::AddArea(object, "Line", {kStep - kSize - 16, 6}, Theme::kLine, 3);
    line.rect().SetAnchoredPosition(glm::vec2((float(i) - .5f) * kStep, 0));
    steps.m_Points[i].m_Line = line;
  }
  for (int i = 0; i < StepIndicator::kSteps; ++i) {
    Image& point = Theme::AddArea(object, "Point", glm::vec2(kSize), Theme::kLine, kSize / 2);
    point.rect().SetAnchoredPosition(glm::vec2(float(i - 1) * kStep, 0));
    Text& number = Theme::AddText(point.object(), "Number", std::to_string(i + 1), 22, Theme::kOnColour);
    number.rect().Fill();
    Theme::Embolden(number);
    steps.m_Points[i].m_ImagePoint = point;
    steps.m_Points[i].m_Number = number.object();
    steps.m_Points[i].m_Checkmark =
        Theme::AddIcon(point.object(), Theme::Icon::Check, Theme::kOnColour, 30).object();
  }
  return steps;
}

}  // namespace App::Sequence::PlayerCreation
