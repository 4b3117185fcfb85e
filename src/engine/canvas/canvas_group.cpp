#include "engine/canvas/canvas_group.h"

#include "engine/canvas/event_system.h"

namespace engine {

void CanvasGroup::OnCreate() { RectOf(object()).group_ = this; }

void CanvasGroup::OnDestroy() {
  if (Rect* rect = FindRect(object()); rect != nullptr && rect->group_ == this) rect->group_ = nullptr;
}

void CanvasGroup::OnEnable() { Tell(); }
void CanvasGroup::OnDisable() { Tell(); }

void CanvasGroup::SetTakesHits(bool takesHits) {
  if (std::exchange(takesHits_, takesHits) == takesHits || takesHits) return;
  if (EventSystem* events = EventSystem::Find()) events->DeselectIn(object());
}

void CanvasGroup::SetInteractable(bool interactable) {
  if (std::exchange(interactable_, interactable) != interactable) Tell();
}

void CanvasGroup::Tell() {
  for (GroupListener* listener : object().GetAllInChildren<GroupListener>()) listener->OnGroupChanged();
}

bool CanvasGroup::IsInteractable(const Object& object) {
  for (const Object* o = &object; o != nullptr; o = o->parent()) {
    const Rect* rect = FindRect(*o);
    const CanvasGroup* group = rect != nullptr ? rect->group_ : nullptr;
    if (group != nullptr && group->isActiveAndEnabled() && !group->interactable_) return false;
  }
  return true;
}

void Mask::OnCreate() { RectOf(object()).mask_ = this; }

void Mask::OnDestroy() {
  if (Rect* rect = FindRect(object()); rect != nullptr && rect->mask_ == this) rect->mask_ = nullptr;
}

bool Mask::IsRaycastLocationValid(glm::vec2 screen) const {
  return FindRect(object())->ContainsScreenPoint(screen);
}

}  // namespace engine
