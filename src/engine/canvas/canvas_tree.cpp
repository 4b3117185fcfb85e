#include "engine/canvas/canvas_tree.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"

namespace engine {

namespace {

glm::mat4 LocalPlace(const Object& o) {
  const glm::mat3 turned = glm::mat3_cast(o.localRotation());
  const glm::vec3& scale = o.localScale();
  return {glm::vec4(turned[0] * scale.x, 0), glm::vec4(turned[1] * scale.y, 0),
          glm::vec4(turned[2] * scale.z, 0), glm::vec4(o.localPosition(), 1)};
}

Area BoundsOf(const Area& area, const glm::mat4& place) {
  Area bounds{glm::vec2(INFINITY), glm::vec2(-INFINITY)};
  for (const glm::vec2 ratio : {glm::vec2(0, 0), glm::vec2(0, 1), glm::vec2(1, 0), glm::vec2(1, 1)}) {
    const glm::vec2 corner = place * glm::vec4(area.PointAt(ratio), 0, 1);
    bounds = {glm::min(bounds.min, corner), glm::max(bounds.max, corner)};
  }
  return bounds;
}

}  // namespace

void CanvasTree::Update() {
  const std::size_t before = count_;
  count_ = 0;
  Surroundings within;
  for (const Object* o = canvas_.object().parent(); o != nullptr; o = o->parent()) {
    const Rect* rect = FindRect(*o);
    if (rect == nullptr || rect->group_ == nullptr || !rect->group_->isActiveAndEnabled()) continue;
    within.alpha *= rect->group_->alpha();
    within.takesHits = within.takesHits && rect->group_->takesHits();
  }
  Visit(canvas_.object(), within);
  if (count_ != before) restructured_ = true;
}

void CanvasTree::Visit(Object& object, Surroundings within) {
  if (!object.activeInHierarchy()) return;
  Rect* rect = FindRect(object);
  if (rect != nullptr && rect->canvas_ != nullptr && rect->canvas_ != &canvas_ && rect->canvas_->isApart())
    return;
  if (rect != nullptr && rect->hangsOn_ != object.parent()) rect->Refresh();

  const std::size_t index = count_++;
  if (index == nodes_.size()) nodes_.emplace_back();
  Node& node = nodes_[index];
  Graphic* graphic = rect != nullptr ? rect->graphic_ : nullptr;
  if (graphic != nullptr && !graphic->isActiveAndEnabled()) graphic = nullptr;
  const std::uint32_t rectId = rect != nullptr ? rect->id_ : 0;
  const bool other = node.object != &object || node.rectId != rectId || node.graphic != graphic;
  if (other) {
    node.object = &object;
    node.rectId = rectId;
    node.graphic = graphic;
    restructured_ = true;
  }

  bool changed = other;
  if (other || rectId == 0 || node.placeVersion != object.placeVersion()) {
    object.localToWorld();  // without this call, placeVersion wouldn't rise at the next move
    node.placeVersion = object.placeVersion();
    const glm::mat4 place =
        within.parent < 0 ? glm::mat4(1) : nodes_[within.parent].place * LocalPlace(object);
    changed |= place != node.place;
    node.place = place;
  }
  const bool wasSeen = node.isSeen();
  if (const CanvasGroup* group = rect != nullptr ? rect->group_ : nullptr;
      group != nullptr && group->isActiveAndEnabled()) {
    within.alpha *= group->alpha();
    within.takesHits = within.takesHits && group->takesHits();
    within.coversText = within.coversText && group->coversText;
    if (group->recolouring != nullptr) within.recolouring = *group->recolouring;
  }
  if (node.within != within) {
    node.within = within;
    changed = true;
  }
  if (graphic != nullptr) {
    changed |= graphic->tint_ != node.tint || (graphic->dirty_ && node.isSeen());
    node.tint = graphic->tint_;
    restructured_ |= node.isSeen() != wasSeen;  // this changes the index of later graphics in shown_
  }
  node.changed |= changed;
  changed_ |= changed;

  if (const Mask* mask = rect != nullptr ? rect->mask_ : nullptr;
      mask != nullptr && mask->isActiveAndEnabled()) {
    const Area seen = BoundsOf(rect->area(), node.place);
    within.clip = within.clipped ? within.clip.Cut(seen) : seen;
    within.clipped = true;
  }
  within.parent = static_cast<int>(index);
  for (const auto& child : object.children()) Visit(*child, within);
}

Graphic* CanvasTree::HitAt(glm::vec2 screen, bool forText) const {
  const auto accepts = [&](const Object& object) {
    for (const Object* o = &object; o != nullptr; o = o->parent()) {
      for (const auto& component : o->components()) {
        const auto* filter = dynamic_cast<const HitFilter*>(component.get());
        if (filter != nullptr && component->isActiveAndEnabled() && !filter->IsRaycastLocationValid(screen)) {
          return false;
        }
      }
    }
    return true;
  };
  for (std::size_t i = count_; i-- > 0;) {
    Graphic* graphic = nodes_[i].graphic;
    const Surroundings& within = nodes_[i].within;
    if (graphic == nullptr || !graphic->takesHits() || !within.takesHits) continue;
    if (forText && !within.coversText) continue;
    if (graphic->rect().ContainsScreenPoint(screen) && accepts(graphic->object())) return graphic;
  }
  return nullptr;
}

}  // namespace engine
