#include "devtools/actors/actor_plate.h"

#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kRow = 26, kWords = 56, kWidth = 176;

AttributeIconList& AddRow(Object& sheet, int row, const char* words, const Colour& colour) {
  const float middle = -kRow * (row + .5f);
  theme::AddText(sheet, "Text", words, theme::kLeastSize, theme::kOnColour, TextAnchor::MiddleLeft)
      .rect()
      .Place({0, 1}, {6 + kWords / 2, middle}, {kWords, kRow});
  Object& icons = Object::Create("Icons", &sheet);
  RectOf(icons).Place({.5f, 1}, {kWords / 2, middle}, {kWidth - kWords - 6, kRow});
  auto& list = icons.Add<AttributeIconList>();
  list.m_Colour = colour;
  return list;
}

}  // namespace

void ActorPlate::Show(const ActorWork& actor) {
  m_Attack->SetupIcon(StrongAttributes(actor.attack));
  m_Strong->SetupIcon(StrongAttributes(actor.defence));
  m_Weak->SetupIcon(WeakAttributes(actor.defence));
}

ActorPlate& AddActorPlate(Object& parent, const std::string& name) {
  Image& sheet = theme::AddArea(parent, name, {kWidth, 3 * kRow}, theme::Rgb(0x1D2A33, .8f), 8);
  sheet.SetTakesHits(false);
  auto& plate = sheet.object().Add<ActorPlate>();
  plate.m_Attack = AddRow(sheet.object(), 0, "deals", theme::kOnColour);
  plate.m_Strong = AddRow(sheet.object(), 1, "stands", theme::Rgb(0x9FE0B4));
  plate.m_Weak = AddRow(sheet.object(), 2, "fears", theme::Rgb(0xFFA38F));
  return plate;
}

}  // namespace devtools
