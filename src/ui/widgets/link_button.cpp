#include "ui/widgets/link_button.h"

#include <algorithm>

namespace ui {

using engine::PointerEvent;
using engine::Ref;

void LinkButton::OnCreate() {
  Selectable::OnCreate();
  for (const auto& child : m_Children) child->m_Parent = *this;
}

void LinkButton::DoStateTransition(State state, bool instant) {
  Selectable::DoStateTransition(m_IsOpened && state != State::Disabled ? State::Pressed : state, instant);
}

void LinkButton::Toggle() {
  if (m_Children.empty() || !isUsable() || !isShown()) return;
  if (m_IsOpened) return Close();
  Open();
}

void LinkButton::Open() {
  const Ref<LinkMenu> menu = object().GetInParents<LinkMenu>();
  for (const auto& neighbour : m_Parent ? m_Parent->m_Children : menu->m_Buttons) neighbour->Close();
  m_IsOpened = true;
  DoStateTransition(state(), false);
  onOpen.Raise();
  for (const auto& child : m_Children) child->m_Tweener->Begin(false);
}

void LinkButton::Close(std::function<void()> onFinish) {
  if (!std::exchange(m_IsOpened, false)) return;
  DoStateTransition(state(), false);
  onClose.Raise();
  const auto hide = [this, onFinish = std::move(onFinish)] { HideChildren(onFinish); };
  const auto open = std::ranges::find_if(m_Children, [](const auto& child) { return child->m_IsOpened; });
  if (open != m_Children.end()) return (*open)->Close(hide);
  hide();
}

void LinkButton::HideChildren(const std::function<void()>& onFinish) {
  if (m_IsOpened) return;  // again, in the meantime
  for (const auto& child : m_Children) child->m_Tweener->Begin(true);
  m_Children.back()->m_Tweener->OnceFinished([this, onFinish] {
    if (m_IsOpened) return;
    m_OnClosedAllEvent.Raise();
    if (onFinish) onFinish();
  });
}

namespace {

LinkButton* ButtonAt(const Ref<engine::Object>& hit) {
  return hit ? hit->GetInParents<LinkButton>() : nullptr;
}

void Choose(LinkButton* button) {
  if (button != nullptr && button->isUsable() && button->isShown()) button->m_OnPointerClick.Raise();
}

}  // namespace

void LinkMenu::OnPointerClick(PointerEvent& event) {
  LinkButton* button = ButtonAt(event.hovered);
  if (!event.isPrimary() || button == nullptr || event.pressed != &button->object()) return;
  button->Toggle();
  Choose(button);
}

LinkButton* SlidingLinkMenu::Under(const PointerEvent& event) const {
  LinkButton* button = ButtonAt(event.hovered);
  return button != nullptr && m_Pressed && &button->root() == &m_Pressed->root() ? button : nullptr;
}

void SlidingLinkMenu::OnInitializePotentialDrag(PointerEvent& event) {
  m_Entered = m_Pressed = event.isPrimary() ? ButtonAt(event.pressed) : nullptr;
  if (m_Pressed) m_Pressed->Toggle();
}

void SlidingLinkMenu::OnDrag(PointerEvent& event) {
  const Ref<LinkButton> button = Under(event);
  if (m_Entered == button) return;
  m_Entered = button;
  if (button && !button->isOpened()) button->Toggle();
}

void SlidingLinkMenu::OnPointerClick(PointerEvent& event) {
  // What opened may have moved other buttons below a finger that stood still.
  Choose(event.dragging ? Under(event) : m_Pressed.get());
}

}  // namespace ui
