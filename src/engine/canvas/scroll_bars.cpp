// The part of ScrollView that updates its scrollbars and makes room for them.
#include <cmath>

#include "engine/canvas/scroll_view.h"

namespace engine {

bool ScrollView::Needed(int axis) const {
  constexpr float kSlack = .01f;  // units; smaller differences don't count
  return contentBounds_.size()[axis] > viewBounds_.size()[axis] + kSlack;
}

void ScrollView::UpdateBars(glm::vec2 offset) {
  for (int axis : {0, 1}) {
    Scrollbar* bar = bars[axis].bar.get();
    if (bar == nullptr) continue;
    const float length = contentBounds_.size()[axis];
    bar->SetSize(length > 0 ? (viewBounds_.size()[axis] - std::abs(offset[axis])) / length : 1);
    bar->SetSilently(normalizedPosition(axis));
  }
}

void ScrollView::UpdateBarVisibility() {
  for (int axis : {1, 0}) {
    if (!bars[axis].bar) continue;
    const bool shown = bars[axis].visibility == BarVisibility::Permanent ? scrolls[axis] : Needed(axis);
    Object& bar = bars[axis].bar->object();
    if (bar.activeSelf() != shown) bar.SetActive(shown);
  }
}

// Whether the viewport makes room for the bar of an axis while that bar is needed.
bool ScrollView::Expands(int axis) const {
  const auto isChild = [&](const Object& o) { return o.parent() == &object(); };
  if (!viewport || !isChild(viewport->object())) return false;
  for (const Bar& b : bars) {
    if (b.bar && !isChild(b.bar->object())) return false;
  }
  return bars[axis].bar && bars[axis].visibility == BarVisibility::AutoHideAndExpandViewport;
}

void ScrollView::Arrange(int axis) {
  if (!isActive()) return;
  // Returns the thickness of the bar that runs along an axis, including its spacing.
  const auto room = [&](int along) {
    return FindRect(bars[along].bar->object())->size()[1 - along] + bars[along].spacing;
  };
  if (axis == 0) {
    if (!Expands(0) && !Expands(1)) return;
    viewport->SetAnchors({0, 0}, {1, 1});
    viewport->SetSizeDelta({0, 0});
    viewport->SetAnchoredPosition(glm::vec2(0));
    glm::vec2 taken(0);
    // A bar that appears takes room away, which may make the other one appear.
    for (int along : {1, 0, 1}) {
      Layout::RebuildNow(*content);
      UpdateBounds();
      if (taken[1 - along] != 0 || !Expands(along) || !Needed(along)) continue;
      taken[1 - along] = -room(along);
      viewport->SetSizeDelta(taken);
    }
  } else {
    for (int along : {0, 1}) {
      if (!Expands(1 - along) || !bars[along].bar) continue;
      Rect& bar = *FindRect(bars[along].bar->object());
      glm::vec2 from = bar.anchorMin(), to = bar.anchorMax(), size = bar.sizeDelta(),
                at = bar.anchoredPosition();
      from[along] = at[along] = 0;
      to[along] = 1;
      size[along] = Needed(1 - along) ? -room(1 - along) : 0;
      bar.SetAnchors(from, to);
      bar.SetSizeDelta(size);
      bar.SetAnchoredPosition(at);
    }
  }
  UpdateBounds();
}

}  // namespace engine
