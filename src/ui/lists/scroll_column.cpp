#include "ui/lists/scroll_column.h"

#include "engine/canvas/layout_group.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;

namespace {

constexpr float kBarWidth = 8;

Scrollbar& AddBar(Object& parent) {
  Image& track = theme::AddArea(parent, "Bar", {}, Colour(0), kBarWidth / 2);
  track.rect().SetAnchors({1, 0}, {1, 1});
  track.rect().SetSizeDelta({kBarWidth, -theme::kGap});
  track.rect().SetAnchoredPosition(glm::vec2(-kBarWidth, 0));
  Image& handle = theme::AddArea(track.object(), "Handle", {}, theme::Rgb(0x66727C, .5f), kBarWidth / 2);
  handle.rect().SetSizeDelta({0, 0});
  auto& bar = track.object().Add<Scrollbar>();
  bar.handle = handle.rect();
  bar.target = handle;
  bar.minimumSize = .05f;
  bar.SetDirection(SlideDirection::BottomToTop);
  return bar;
}

}  // namespace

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
  scroll.bars[1] = {AddBar(parent), ScrollView::BarVisibility::AutoHide};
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
