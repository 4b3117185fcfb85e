#include "engine/canvas/rect.h"

#include <glm/gtc/matrix_inverse.hpp>
#include <typeinfo>

#include "engine/canvas/canvas.h"

namespace engine {

Rect::Rect() {
  static std::uint32_t last = 0;
  id_ = ++last;
}

Rect* FindRect(const Object& object) {
  for (const auto& component : object.components()) {
    // Rect is final, so comparing the types is enough, and much cheaper than a dynamic_cast.
    Component& c = *component;
    if (typeid(c) == typeid(Rect)) return static_cast<Rect*>(&c);
  }
  return nullptr;
}

Rect& RectOf(Object& object) {
  Rect* rect = FindRect(object);
  return rect != nullptr ? *rect : object.Add<Rect>();
}

Rect* Rect::parent() const { return object().parent() != nullptr ? FindRect(*object().parent()) : nullptr; }

Canvas* Rect::canvas() const {
  for (const Object* o = &object(); o != nullptr; o = o->parent()) {
    const Rect* rect = FindRect(*o);
    if (rect != nullptr && rect->canvas_ != nullptr) return rect->canvas_;
  }
  return nullptr;
}

// ---- Size and place

glm::vec2 Rect::ParentSize() const {
  const Rect* parent = this->parent();
  return parent != nullptr ? parent->size() : glm::vec2(0);
}

glm::vec2 Rect::size() const {
  if (anchorMin_ == anchorMax_) return sizeDelta_;
  return ParentSize() * (anchorMax_ - anchorMin_) + sizeDelta_;
}

Area Rect::area() const {
  const glm::vec2 size = this->size();
  return Area::At(-pivot_ * size, size);
}

glm::vec2 Rect::AnchorPoint() const {
  const Rect* parent = this->parent();
  return parent != nullptr ? parent->area().PointAt(glm::mix(anchorMin_, anchorMax_, pivot_)) : glm::vec2(0);
}

void Rect::AdoptMove() const {
  const glm::vec3& position = object().localPosition();
  if (position == written_) return;
  anchoredPosition_ += position - written_;
  written_ = position;
}

void Rect::Refresh() {
  AdoptMove();
  hangsOn_ = object().parent();
  const glm::vec3 position = glm::vec3(AnchorPoint(), 0) + anchoredPosition_;
  if (position != written_) {
    written_ = position;
    object().SetLocalPosition(position);
  }
  const Area now = area();
  if (now == known_) return;
  const bool resized = now.size() != known_.size();
  known_ = now;
  for (std::size_t i = 0; resized && i < object().components().size(); ++i) {
    if (auto* listener = dynamic_cast<ResizeListener*>(object().components()[i].get())) listener->OnResized();
  }
  for (std::size_t i = 0; i < object().children().size(); ++i) {
    if (Rect* child = FindRect(*object().children()[i])) child->Refresh();
  }
}

// ---- Settings

glm::vec3 Rect::anchoredPosition3() const {
  AdoptMove();
  return anchoredPosition_;
}

glm::vec2 Rect::anchoredPosition() const { return anchoredPosition3(); }

void Rect::SetAnchors(glm::vec2 min, glm::vec2 max) {
  AdoptMove();
  anchorMin_ = min;
  anchorMax_ = max;
  Refresh();
}

void Rect::SetAnchorMax(glm::vec2 anchor) { SetAnchors(anchorMin_, anchor); }

void Rect::SetPivot(glm::vec2 pivot) {
  AdoptMove();
  pivot_ = pivot;
  Refresh();
}

void Rect::SetAnchoredPosition(glm::vec2 position) {
  SetAnchoredPosition(glm::vec3(position, anchoredPosition3().z));
}

void Rect::SetAnchoredPosition(glm::vec3 position) {
  AdoptMove();
  anchoredPosition_ = position;
  Refresh();
}

void Rect::SetSizeDelta(glm::vec2 size) {
  AdoptMove();
  sizeDelta_ = size;
  Refresh();
}

glm::vec2 Rect::offsetMin() const { return anchoredPosition() - sizeDelta_ * pivot_; }
glm::vec2 Rect::offsetMax() const { return anchoredPosition() + sizeDelta_ * (1.f - pivot_); }

void Rect::SetOffsetMin(glm::vec2 offset) {
  const glm::vec2 moved = offset - offsetMin();
  sizeDelta_ -= moved;
  SetAnchoredPosition(anchoredPosition() + moved * (1.f - pivot_));
}

void Rect::SetOffsetMax(glm::vec2 offset) {
  const glm::vec2 moved = offset - offsetMax();
  sizeDelta_ += moved;
  SetAnchoredPosition(anchoredPosition() + moved * pivot_);
}

void Rect::SetSize(glm::vec2 size) { SetSizeDelta(sizeDelta_ + size - this->size()); }

void Rect::SetSize(int axis, float size) {
  glm::vec2 both = this->size();
  both[axis] = size;
  SetSize(both);
}

Rect& Rect::Place(glm::vec2 anchor, glm::vec2 position, glm::vec2 size) {
  AdoptMove();
  anchorMin_ = anchorMax_ = anchor;
  sizeDelta_ = size;
  SetAnchoredPosition(position);
  return *this;
}

Rect& Rect::Fill(float left, float bottom, float right, float top) {
  AdoptMove();
  anchorMin_ = {0, 0};
  anchorMax_ = {1, 1};
  sizeDelta_ = -glm::vec2(left + right, bottom + top);
  SetAnchoredPosition(glm::mix(glm::vec2(left, bottom), -glm::vec2(right, top), pivot_));
  return *this;
}

// ---- In the world and on the screen

std::array<glm::vec3, 4> Rect::corners() const {
  const Area a = area();
  const Object& o = object();
  return {o.TransformPoint({a.min.x, a.min.y, 0}), o.TransformPoint({a.min.x, a.max.y, 0}),
          o.TransformPoint({a.max.x, a.max.y, 0}), o.TransformPoint({a.max.x, a.min.y, 0})};
}

std::optional<glm::vec2> Rect::ScreenToLocal(glm::vec2 screen) const {
  // World positions are pixels of the screen, seen along z.
  const glm::mat4 toLocal = glm::affineInverse(object().localToWorld());
  const glm::vec3 origin = toLocal * glm::vec4(screen, 0, 1), direction = toLocal * glm::vec4(0, 0, 1, 0);
  const float distance = -origin.z / direction.z;
  const glm::vec2 point = origin + direction * distance;
  if (!std::isfinite(point.x) || !std::isfinite(point.y)) return std::nullopt;  // an object scaled to zero
  return point;
}

bool Rect::ContainsScreenPoint(glm::vec2 screen) const {
  const auto point = ScreenToLocal(screen);
  return point && area().Contains(*point);
}

// ---- Hooks

void Rect::OnCreate() { Refresh(); }

}  // namespace engine
