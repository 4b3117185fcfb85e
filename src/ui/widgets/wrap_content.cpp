/*
 * Moves a small pool of items along a long list. Resize and SetScrollItem only prepare lengths and
 * a starting place while there are no items; the first OnLateUpdate builds them. After that, each
 * late update compares the items with the middle of the view and moves those too far away by whole
 * pool lengths. An item's place in the list is derived from its position, so positions are the
 * only record of what an item shows.
 */
#include "ui/widgets/wrap_content.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/scene/maths.h"

namespace ui {

using engine::Rect;

void WrapContent::Resize(int count, bool infinity) {
  listLength_ = count;
  m_IsEndless = infinity;
  if (items_.empty()) Measure();
  RectOf(object()).SetSize(axis(),
                           contentLength());  // set now, as the view may scroll before the items exist
  Refresh();
}

void WrapContent::Refresh() {
  for (int i = 0; i < static_cast<int>(items_.size()); ++i) {
    UpdateItem(i, Along(items_[i]->anchoredPosition()));
  }
}

void WrapContent::Measure() {
  itemSize_ = FindRect(m_Template->Prototype())->sizeDelta()[axis()];
  poolSize_ = PoolSize();
}

// A view of 300 with items of 100 needs 3 + 1 = 4: while scrolling, the first and the last visible
// item can both be cut off.
int WrapContent::PoolSize() const {
  return static_cast<int>(std::ceil(m_Viewport->size()[axis()] / itemSize_)) + 1;
}

float WrapContent::SetScrollItem(float index) {
  if (items_.empty()) Measure();
  const float half = m_Viewport->size()[axis()] / 2;
  const float range = contentLength() - 2 * half;
  // The lengths hidden before and after the view if the entry is in its middle. With 10 items of
  // 100, a view of 300 and index 4, before is 300, after is 400 and range is 700, so the result is
  // 400 / 700, about .57. Near the ends one of them is negative, and the view stays at that end.
  const float before = (index + .5f) * itemSize_ - half;
  const float after = (listLength_ - index - .5f) * itemSize_ - half;
  scrollIndex_ = 0;
  scrollOffset_ = 0;
  if (before < 0 || range <= 0) return 1;
  if (after < 0) {
    scrollOffset_ = range;
    scrollIndex_ = listLength_ - poolSize_;
    return 0;
  }
  scrollOffset_ = before;
  scrollIndex_ = static_cast<int>(index) - (poolSize_ + 1) / 2;
  return after / range;
}

void WrapContent::OnLateUpdate() {
  if (items_.empty()) {
    Build();
  } else if (const int size = PoolSize(); size > poolSize_) {
    poolSize_ = size;
    RectOf(object()).SetSize(axis(), contentLength());
    // The pool only grows. New items go behind the furthest one, and Recycle then moves those that
    // are out of place.
    float end = 0;
    for (const auto& item : items_) end = std::max(end, Along(item->anchoredPosition()) + itemSize_);
    AddItems(end);
  }
  Recycle();
}

void WrapContent::Build() {
  Measure();
  Rect& content = RectOf(object());
  content.SetSize(axis(), contentLength());
  // Applies what SetScrollItem has stored, once; later calls of it work through the returned
  // position alone.
  content.SetAnchoredPosition(content.anchoredPosition() - PlaceAt(scrollOffset_));
  AddItems(itemSize_ * scrollIndex_);
  scrollIndex_ = 0;
  scrollOffset_ = 0;
}

// Creates the items that are missing, beginning at this distance along the list.
void WrapContent::AddItems(float along) {
  std::vector<engine::Ref<Rect>> added;
  for (int i = static_cast<int>(items_.size()); i < poolSize_; ++i, along += itemSize_) {
    engine::Object& item = Instantiate(*m_Template, &object());
    item.name = fmt::format("{:02}", i);
    added.emplace_back(RectOf(item));
    // Must come before UpdateItem, which finds the item by its index in items_.
    items_.push_back(added.back());
    UpdateItem(i, along);
  }
  onInitializeItems.Raise(added);
}

void WrapContent::Recycle() {
  const float span = itemSize_ * poolSize_;
  const engine::Area content = RectOf(object()).area();
  const glm::vec3 middle = object().InverseTransformPoint(
      m_Viewport->object().TransformPoint(glm::vec3(m_Viewport->area().centre(), 0)));
  // Measured from the upper left corner of the content, like the positions of the items.
  const float centre = Along(glm::vec2(middle) - glm::vec2(content.min.x, content.max.y));
  for (int i = 0; i < poolSize_; ++i) {
    const float along = Along(items_[i]->anchoredPosition());
    const float offset = along + itemSize_ / 2 - centre;
    const float beyond = std::abs(offset) - span / 2;
    if (beyond < 1e-4f) continue;  // an item on the edge stays, otherwise it would switch sides every frame
    // With 4 items of 100, span is 400. If the centre is at 450, an item at 100 has an offset of
    // -300 and is 100 beyond, so it moves by one span to 500. After a long jump, ceil gives
    // several spans at once.
    UpdateItem(i, along - std::copysign(std::ceil(beyond / span) * span, offset));
  }
}

void WrapContent::UpdateItem(int itemIndex, float along) {
  Rect& item = *items_[itemIndex];
  // Rounding absorbs small float errors in the position, so 299.99 / 100 still gives 3.
  const int listIndex = static_cast<int>(engine::RoundHalfEven(along / itemSize_));
  const bool isInList = listLength_ < 0 || (listIndex >= 0 && listIndex < listLength_);
  item.object().SetActive(isInList || !m_AutoActivateItem);
  item.SetAnchoredPosition(PlaceAt(along));
  onInitializeItem.Raise({item, itemIndex, listIndex});
}

void WrapContent::OnDestroy() {
  for (const auto& item : items_) {
    if (item) Destroy(item->object());
  }
}

}  // namespace ui
