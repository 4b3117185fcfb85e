#include "ui/lists/scroll_column.h"

#include <algorithm>

#include "engine/canvas/layout_group.h"
#include "ui/theme/look.h"
#include "ui/theme/scrollbar.h"

namespace ui {

using namespace engine;

namespace {

class CardColumns : public VerticalGroup {
 public:
  LayoutLength LengthOn(int axis) const override {
    if (axis == 0) return VerticalGroup::LengthOn(axis);
    return {0, Flow([](Rect&, int, float) {}), 0};
  }

  void Arrange(int axis) override {
    VerticalGroup::Arrange(axis);
    if (axis == 0 || columns() == 1) return;
    Flow([](Rect& part, int side, float top) {
      const float aside = side * (theme::kColumnWidth + theme::kGap) / 2;
      const float below = top + part.size().y * (1 - part.pivot().y);
      part.SetAnchoredPosition(glm::vec2(part.anchoredPosition().x + aside, -below));
    });
  }

 private:
  static bool IsCard(const Object& part) { return FindRect(part)->size().x >= theme::kColumnWidth; }
  // Returns the number of columns: only one if there is a single card, so that this is centred.
  int columns() const {
    const auto isCard = [](const auto& part) { return part->activeSelf() && IsCard(*part); };
    const bool isOne = std::ranges::count_if(object().children(), isCard) < 2;
    return isOne ? 1 : CardColumnsIn(FindRect(object())->size().x);
  }

  // Calls `put` with each part, its side (-1 left, 0 middle, 1 right) and its distance from the top. Returns
  // the total height.
  template <class F>
  float Flow(F put) const {
    const Sides& padding = settings().padding;
    const bool isWide = columns() > 1;
    float ends[2] = {padding.top, padding.top};
    for (const auto& child : object().children()) {
      if (!child->activeSelf()) continue;
      Rect& part = RectOf(*child);
      const bool isCard = isWide && IsCard(*child);
      const int column = isCard && ends[1] < ends[0] ? 1 : 0;
      if (!isCard) ends[0] = ends[1] = std::max(ends[0], ends[1]);
      const bool isFoot = !isCard && child == object().children().back();
      put(part, isFoot ? 0 : column == 0 ? -1 : 1, ends[column]);
      ends[column] += Layout::LengthOf(part, 1).preferred + settings().spacing;
      if (!isCard) ends[1] = ends[0];
    }
    return std::max(ends[0], ends[1]) - settings().spacing + padding.bottom;
  }
};

}  // namespace

int CardColumnsIn(float width, float cardWidth) { return width >= 2 * cardWidth + 3 * theme::kGap ? 2 : 1; }

ScrollView& AddScrollView(Object& parent) {
  Object& view = Object::Create("View", &parent);
  RectOf(view).Fill();
  view.Add<GraphicCast>();  // drags also scroll the view if they begin between the rows
  view.Add<Mask>();
  auto& scroll = view.Add<ScrollView>();
  scroll.scrolls[0] = false;
  scroll.wheelSensitivity = 60;
  scroll.edgeTolerance = 0;
  scroll.bars[1] = {theme::AddScrollbar(parent, -8), ScrollView::BarVisibility::AutoHide};
  return scroll;
}

Object& AddScrollColumn(Object& parent) {
  ScrollView& scroll = AddScrollView(parent);
  Object& column = Object::Create("Column", &scroll.object());
  RectOf(column).SetPivot({.5f, 1});
  RectOf(column).SetAnchors({0, 1}, {1, 1});
  RectOf(column).SetSizeDelta({0, 0});
  column.Add<CardColumns>().Set({.padding = {.bottom = theme::kMargin, .top = theme::kGap},
                                 .spacing = theme::kGap / 2,
                                 .alignment = TextAnchor::UpperCenter,
                                 .controls = {false, true}});
  column.Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained, ContentFitter::Fit::Preferred);
  scroll.content = RectOf(column);
  return column;
}

}  // namespace ui
