#include "screens/kit/sheet.h"

#include "engine/canvas/layout_group.h"
#include "ui/theme/parts.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

static_assert(kSheetPartWidth == theme::kColumnWidth - 2 * theme::kGap);

Object& AddSheet(Object& room, float share, float height) {
  Object& sheet = Object::Create("Sheet", &room);
  RectOf(sheet).SetAnchors({0, 0}, {1, share});
  RectOf(sheet).SetPivot({.5f, 0});
  RectOf(sheet).SetSizeDelta({0, height});
  // The paper extends below the screen, so that its lower corners aren't visible.
  theme::AddPanel(sheet, "Paper", {}).Fill(0, -theme::kRadius, 0, 0);
  Object& column = Object::Create("Column", &sheet);
  RectOf(column).SetAnchors({.5f, 0}, {.5f, 1});
  RectOf(column).SetSizeDelta({theme::kColumnWidth + 40, 0});
  return column;
}

Object& AddSheetPart(Object& column, const char* name, float height) {
  Object& part = Object::Create(name, &column);
  RectOf(part).SetSizeDelta({kSheetPartWidth, height});
  auto& size = part.Add<LayoutElement>();
  size.SetMinimum(1, height);
  size.SetFlexible(0, 1);
  return part;
}

Object& AddSheetGroup(Object& column, const char* name, float spacing) {
  Object& group = Object::Create(name, &column);
  RectOf(group).SetSizeDelta({theme::kColumnWidth, 0});
  group.Add<VerticalGroup>().Set(
      {.padding = {.left = theme::kGap, .right = theme::kGap}, .spacing = spacing, .controls = {true, true}});
  return group;
}

}  // namespace screens
