#include "ui/widgets/wrap_content.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/scene/maths.h"

namespace ui {

using engine::Rect;

void WrapContent::Resize(int count, bool infinity) {
  m_MaxNumberOfItems = count;
  m_Infinity = infinity;
  if (m_ItemList.empty()) Measure();
  RectOf(object()).SetSize(axis(),
                           contentLength());  // the view may be sent to a place before there are items
  Refresh();
}

void WrapContent::Refresh() {
  for (int i = 0; i < static_cast<int>(m_ItemList.size()); ++i) {
    UpdateItem(i, Along(m_ItemList[i]->anchoredPosition()));
  }
}

void WrapContent::Measure() {
  m_ItemSize = FindRect(m_Template->Prototype())->sizeDelta()[axis()];
  m_PoolSize = PoolSize();
}

int WrapContent::PoolSize() const {
  return static_cast<int>(std::ceil(m_Viewport->size()[axis()] / m_ItemSize)) + 1;
}

float WrapContent::SetScrollItem(float index) {
  Measure();
  const float half = m_Viewport->size()[axis()] / 2;
  const float range = contentLength() - 2 * half;
  const float before = (index + .5f) * m_ItemSize - half;
  const float after = (m_MaxNumberOfItems - index - .5f) * m_ItemSize - half;
  m_ScrollIndex = 0;
  m_ScrollOffset = 0;
  if (before < 0 || range <= 0) return 1;
  if (after < 0) {
    m_ScrollOffset = range;
    m_ScrollIndex = m_MaxNumberOfItems - m_PoolSize;
    return 0;
  }
  m_ScrollOffset = before;
  m_ScrollIndex = static_cast<int>(index) - (m_PoolSize + 1) / 2;
  return after / range;
}

void WrapContent::OnLateUpdate() {
  if (m_ItemList.empty()) {
    Build();
  } else if (const int size = PoolSize(); size > m_PoolSize) {
    m_PoolSize = size;
    RectOf(object()).SetSize(axis(), contentLength());
    float end = 0;
    for (const auto& item : m_ItemList) end = std::max(end, Along(item->anchoredPosition()) + m_ItemSize);
    AddItems(end);
  }
  Recycle();
}

void WrapContent::Build() {
  Measure();
  Rect& content = RectOf(object());
  content.SetSize(axis(), contentLength());
  content.SetAnchoredPosition(content.anchoredPosition() - PlaceAt(m_ScrollOffset));
  AddItems(m_ItemSize * m_ScrollIndex);
  m_ScrollIndex = 0;
  m_ScrollOffset = 0;
}

// Fills the pool with items from a place on.
void WrapContent::AddItems(float along) {
  std::vector<engine::Ref<Rect>> added;
  for (int i = static_cast<int>(m_ItemList.size()); i < m_PoolSize; ++i, along += m_ItemSize) {
    engine::Object& item = Instantiate(*m_Template, &object());
    item.name = fmt::format("{:02}", i);
    added.emplace_back(RectOf(item));
    m_ItemList.push_back(added.back());
    UpdateItem(i, along);
  }
  onInitializeItemList.Raise(added);
}

void WrapContent::Recycle() {
  const float span = m_ItemSize * m_PoolSize;
  const engine::Area content = RectOf(object()).area();
  const glm::vec3 middle = object().InverseTransformPoint(
      m_Viewport->object().TransformPoint(glm::vec3(m_Viewport->area().centre(), 0)));
  const float centre = Along(glm::vec2(middle) - glm::vec2(content.min.x, content.max.y));
  for (int i = 0; i < m_PoolSize; ++i) {
    const float along = Along(m_ItemList[i]->anchoredPosition());
    const float offset = along + m_ItemSize / 2 - centre;
    const float beyond = std::abs(offset) - span / 2;
    if (beyond < 1e-4f) continue;  // one on the edge stays, or it would go back and forth
    UpdateItem(i, along - std::copysign(std::ceil(beyond / span) * span, offset));
  }
}

void WrapContent::UpdateItem(int wrapIndex, float along) {
  Rect& item = *m_ItemList[wrapIndex];
  const int realIndex = static_cast<int>(engine::RoundHalfEven(along / m_ItemSize));
  const bool isInList = m_MaxNumberOfItems < 0 || (realIndex >= 0 && realIndex < m_MaxNumberOfItems);
  item.object().SetActive(isInList || !m_AutoActivateItem);
  item.SetAnchoredPosition(PlaceAt(along));
  onInitializeItem.Raise({item, wrapIndex, realIndex});
}

void WrapContent::OnDestroy() {
  for (const auto& item : m_ItemList) {
    if (item) Destroy(item->object());
  }
}

}  // namespace ui
