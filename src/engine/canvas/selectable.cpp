#include "engine/canvas/selectable.h"

#include "engine/canvas/event_system.h"

namespace engine {

void Selectable::SetColours(const Colours& colours) {
  colours_ = colours;
  UpdateState(true);
}

void Selectable::SetInteractable(bool interactable) {
  if (std::exchange(interactable_, interactable) != interactable) UpdateState();
}

bool Selectable::isUsable() const {
  return interactable_ && isActiveAndEnabled() && CanvasGroup::IsInteractable(object());
}

Selectable::State Selectable::state() const {
  if (!interactable_ || !CanvasGroup::IsInteractable(object())) return State::Disabled;
  if (pressed_) return State::Pressed;
  if (selected_) return State::Selected;
  return over_ ? State::Highlighted : State::Normal;
}

void Selectable::UpdateState(bool instant) {
  if (!isActiveAndEnabled()) return;
  const State now = state();
  if (!instant && now == shown_) return;
  shown_ = now;
  DoStateTransition(now, instant);
}

void Selectable::DoStateTransition(State state, bool instant) {
  if (!target || !tints) return;
  const Colour by_state[] = {colours_.normal, colours_.highlighted, colours_.pressed, colours_.selected,
                             colours_.disabled};
  const Colour& colour = by_state[static_cast<int>(state)];
  target->CrossFade({glm::vec3(colour) * colours_.multiplier, colour.a}, instant ? 0 : colours_.fadeSeconds);
}

void Selectable::Select() {
  if (EventSystem* events = EventSystem::Find()) events->Select(&object());
}

// ---- Hooks and events

void Selectable::OnCreate() {
  RectOf(object());
  if (!target) target = object().Get<Graphic>();
}

void Selectable::OnEnable() { UpdateState(true); }

void Selectable::OnDisable() {
  over_ = pressed_ = false;
  EventSystem* events = EventSystem::Find();
  if (selected_ && events != nullptr && events->selected() == &object()) events->Select(nullptr);
  selected_ = false;
}

void Selectable::OnPointerEnter(PointerEvent&) {
  over_ = true;
  UpdateState();
}

void Selectable::OnPointerExit(PointerEvent&) {
  over_ = false;
  UpdateState();
}

void Selectable::OnPointerDown(PointerEvent& event) {
  if (!event.isPrimary()) return;
  if (event.clicks && isUsable()) Select();
  pressed_ = true;
  UpdateState();
}

void Selectable::OnPointerUp(PointerEvent& event) {
  if (!event.isPrimary()) return;
  pressed_ = false;
  UpdateState();
}

void Selectable::OnSelect() {
  selected_ = true;
  UpdateState();
}

void Selectable::OnDeselect() {
  selected_ = false;
  UpdateState();
}

// ---- Button

void Button::Click() {
  if (isUsable()) onClick.Raise();
}

void Button::OnPointerClick(PointerEvent& event) {
  if (event.isPrimary()) Click();
}

}  // namespace engine
