#include "engine/canvas/layout_group.h"

#include <algorithm>

namespace engine {

namespace {

void MarkLayout(const Component& component) {
  if (Rect* rect = FindRect(component.object()); rect != nullptr && component.isActiveAndEnabled()) {
    Layout::Mark(*rect);
  }
}

// Places a child at a distance from the left or upper side of its parent. Without a size, it keeps its own.
void Put(Rect& child, int axis, float distance, const float* size) {
  glm::vec2 anchor = child.anchorMin(), anchorMax = child.anchorMax(), delta = child.sizeDelta(),
            position = child.anchoredPosition();
  const float length = size != nullptr ? *size : child.size()[axis];
  anchor[axis] = anchorMax[axis] = axis == 0 ? 0 : 1;
  delta[axis] = length;
  const float pivot = child.pivot()[axis];
  position[axis] = axis == 0 ? distance + length * pivot : -distance - length * (1 - pivot);
  if (anchor != child.anchorMin() || anchorMax != child.anchorMax()) child.SetAnchors(anchor, anchorMax);
  if (delta != child.sizeDelta()) child.SetSizeDelta(delta);
  if (position != child.anchoredPosition()) child.SetAnchoredPosition(position);
}

}  // namespace

// ---- LayoutElement

void LayoutElement::Set(float& value, float to) {
  if (std::exchange(value, to) != to) MarkLayout(*this);
}
void LayoutElement::SetMinimum(int axis, float length) { Set(wishes_[axis].minimum, length); }
void LayoutElement::SetPreferred(int axis, float length) { Set(wishes_[axis].preferred, length); }
void LayoutElement::SetFlexible(int axis, float share) { Set(wishes_[axis].flexible, share); }
void LayoutElement::SetIgnored(bool ignored) {
  if (std::exchange(ignored_, ignored) != ignored) MarkLayout(*this);
}
void LayoutElement::OnEnable() { MarkLayout(*this); }
void LayoutElement::OnDisable() {
  if (Rect* rect = FindRect(object())) Layout::Mark(*rect);
}

// ---- LayoutGroup

void LayoutGroup::Set(const Settings& settings) {
  settings_ = settings;
  MarkLayout(*this);
}
void LayoutGroup::OnResized() { MarkLayout(*this); }
void LayoutGroup::OnEnable() {
  RectOf(object());
  MarkLayout(*this);
}
void LayoutGroup::OnDisable() {
  if (Rect* rect = FindRect(object())) Layout::Mark(*rect);
}

std::size_t LayoutGroup::MarkOfChildren() const {
  std::size_t mark = 1;
  for (const auto& child : object().children()) {
    if (child->activeInHierarchy()) mark = mark * 31 + reinterpret_cast<std::uintptr_t>(child.get());
  }
  return mark;
}

void LayoutGroup::OnPreLayout() {
  if (MarkOfChildren() != laidOut_) MarkLayout(*this);
}

template <class F>
void LayoutGroup::ForEachChild(F visit) const {
  for (std::size_t i = 0; i < object().children().size(); ++i) {
    Object& child = *object().children()[i];
    Rect* rect = child.activeInHierarchy() ? FindRect(child) : nullptr;
    if (rect == nullptr) continue;
    const auto* element = child.Get<LayoutElement>();
    if (element == nullptr || !element->ignored() || !element->isActiveAndEnabled()) visit(*rect);
  }
}

LayoutLength LayoutGroup::ChildLength(const Rect& child, int axis) const {
  LayoutLength length;
  if (settings_.controls[axis]) {
    length = Layout::LengthOf(child, axis);
  } else {
    length.minimum = length.preferred = child.size()[axis];
    length.flexible = 0;
  }
  if (settings_.expands[axis]) length.flexible = std::max(length.flexible, 1.f);
  return length;
}

LayoutLength LayoutGroup::LengthOn(int axis) const {
  LayoutLength total{0, 0, 0};
  int count = 0;
  ForEachChild([&](const Rect& child) {
    const LayoutLength length = ChildLength(child, axis);
    ++count;
    if (axis == axis_) {
      total.minimum += length.minimum;
      total.preferred += length.preferred;
      total.flexible += length.flexible;
    } else {
      total.minimum = std::max(total.minimum, length.minimum);
      total.preferred = std::max(total.preferred, length.preferred);
      total.flexible = std::max(total.flexible, length.flexible);
    }
  });
  const Sides& p = settings_.padding;
  const float fixed = (axis == 0 ? p.left + p.right : p.top + p.bottom) +
                      (axis == axis_ ? settings_.spacing * std::max(count - 1, 0) : 0);
  total.minimum += fixed;
  total.preferred = std::max(total.preferred + fixed, total.minimum);
  return total;
}

void LayoutGroup::Arrange(int axis) {
  laidOut_ = MarkOfChildren();
  const Sides& p = settings_.padding;
  const float begin = axis == 0 ? p.left : p.top;
  const float size = FindRect(object())->size()[axis];
  const float room = size - begin - (axis == 0 ? p.right : p.bottom);
  const glm::vec2 pivot = PivotOf(settings_.alignment);
  const float alignment = axis == 0 ? pivot.x : 1 - pivot.y;
  const bool controls = settings_.controls[axis];

  if (axis != axis_) {
    ForEachChild([&](Rect& child) {
      const LayoutLength wish = ChildLength(child, axis);
      const float most = wish.flexible > 0 ? room : wish.preferred;
      const float length = std::max(wish.minimum, std::min(room, most));
      const float own = controls ? length : child.size()[axis];
      Put(child, axis, begin + (room - own) * alignment, controls ? &length : nullptr);
    });
    return;
  }

  // All children get the same fraction of the difference between their minimum and their preferred length.
  // Space that is left over goes to flexible children.
  const LayoutLength total = LengthOn(axis);
  const float spare = std::max(0.f, size - total.preferred);
  const float share = total.flexible > 0 ? spare / total.flexible : 0;
  const float wanted = total.preferred - total.minimum;
  const float part = wanted > 0 ? std::clamp((size - total.minimum) / wanted, 0.f, 1.f) : 0;
  float at = begin + (total.flexible > 0 ? 0 : spare * alignment);
  ForEachChild([&](Rect& child) {
    const LayoutLength wish = ChildLength(child, axis);
    const float length = glm::mix(wish.minimum, wish.preferred, part) + wish.flexible * share;
    const float own = controls ? length : child.size()[axis];
    Put(child, axis, at + (length - own) * alignment, controls ? &length : nullptr);
    at += length + settings_.spacing;
  });
}

// ---- ContentFitter

void ContentFitter::SetFit(Fit horizontal, Fit vertical) {
  fits_[0] = horizontal;
  fits_[1] = vertical;
  MarkLayout(*this);
}
void ContentFitter::OnEnable() { MarkLayout(*this); }
void ContentFitter::OnResized() { MarkLayout(*this); }

void ContentFitter::Arrange(int axis) {
  if (fits_[axis] == Fit::Unconstrained) return;
  Rect& rect = RectOf(object());
  const LayoutLength length = Layout::LengthOf(rect, axis);
  rect.SetSize(axis, fits_[axis] == Fit::Minimum ? length.minimum : length.preferred);
}

}  // namespace engine
