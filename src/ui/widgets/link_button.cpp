#include "ui/widgets/link_button.h"

#include <algorithm>

namespace ui {

using engine::PointerEvent;
using engine::Ref;

void LinkButton::OnCreate() {
  Selectable::OnCreate();
  for (const auto& child : m_Children) child->parent_ = *this;
}

void LinkButton::DoStateTransition(State state, bool instant) {
  Selectable::DoStateTransition(isOpened_ && state != State::Disabled ? State::Pressed : state, instant);
}

void LinkButton::Toggle() {
  if (m_Children.empty() || !isUsable() || !isShown()) return;
  if (isOpened_) return Close();
  Open();
}

void LinkButton::Open() {
  const Ref<LinkMenu> menu = object().GetInParents<LinkMenu>();
  for (const auto& neighbour : parent_ ? parent_->m_Children : menu->m_Buttons) neighbour->Close();
  isOpened_ = true;
  DoStateTransition(state(), false);
  onOpen.Raise();
  for (const auto& child : m_Children) child->m_Tweener->Begin(false);
}

void LinkButton::Close(std::function<void()> onFinish) {
  if (!std::exchange(isOpened_, false)) return;
  DoStateTransition(state(), false);
  onClose.Raise();
  const auto hide = [this, onFinish = std::move(onFinish)] { HideChildren(onFinish); };
  const auto open = std::ranges::find_if(m_Children, [](const auto& child) { return child->isOpened_; });
  if (open != m_Children.end()) return (*open)->Close(hide);
  hide();
}

void LinkButton::HideChildren(const std::function<void()>& onFinish) {
  if (isOpened_) return;  // the button was opened again in the meantime
  for (const auto& child : m_Children) child->m_Tweener->Begin(true);
  m_Children.back()->m_Tweener->OnceFinished([this, onFinish] {
    if (isOpened_) return;
    onClosedAll.Raise();
    if (onFinish) onFinish();
  });
}

namespace {

LinkButton* ButtonAt(const Ref<engine::Object>& hit) {
  return hit ? hit->GetInParents<LinkButton>() : nullptr;
}

void Choose(LinkButton* button) {
  if (button != nullptr && button->isUsable() && button->isShown()) button->onPointerClick.Raise();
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
  return button != nullptr && pressed_ && &button->root() == &pressed_->root() ? button : nullptr;
}

void SlidingLinkMenu::OnInitializePotentialDrag(PointerEvent& event) {
  entered_ = pressed_ = event.isPrimary() ? ButtonAt(event.pressed) : nullptr;
  if (pressed_) pressed_->Toggle();
}

void SlidingLinkMenu::OnDrag(PointerEvent& event) {
  const Ref<LinkButton> button = Under(event);
  if (entered_ == button) return;
  entered_ = button;
  if (button && !button->isOpened()) button->Toggle();
}

void SlidingLinkMenu::OnPointerClick(PointerEvent& event) {
  // If the finger hasn't moved, the button that it pressed is chosen. Another one may be below it by now,
  // because the menu has opened.
  Choose(event.dragging ? Under(event) : pressed_.get());
}

}  // namespace ui
