#include "ui/lists/scroll_column.h"

#include "engine/canvas/layout_group.h"
#include "ui/theme/look.h"
#include "ui/theme/scrollbar.h"

namespace ui {

using namespace engine;

ScrollView& AddScrollView(Object& parent) {
  Object& view = Object::Create("View", &parent);
  RectOf(view).Fill();
  view.Add<GraphicCast>();  // takes the drags between the rows
  view.Add<Mask>();
  auto& scroll = view.Add<ScrollView>();
  scroll.scrolls[0] = false;
  scroll.wheelSensitivity = 60;
  scroll.wheelSoftness = 1;
  scroll.edgeTolerance = 0;
  scroll.bars[1] = {theme::AddScrollbar(parent, -8), ScrollView::BarVisibility::AutoHide};
  return scroll;
}

Object& AddScrollColumn(Object& parent) {
  ScrollView& scroll = AddScrollView(parent);
  Object& column = Object::Create("Column", &scroll.object());
  RectOf(column).SetPivot({.5f, 1});
  RectOf(column).Place({.5f, 1}, {}, {theme::kColumnWidth, 0});
  column.Add<VerticalGroup>().Set({.padding = {.bottom = theme::kMargin, .top = theme::kGap},
                                   .spacing = theme::kGap / 2,
                                   .alignment = TextAnchor::UpperCenter,
                                   .controls = {false, true}});
  column.Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained, ContentFitter::Fit::Preferred);
  scroll.content = RectOf(column);
  return column;
}

}  // namespace ui
