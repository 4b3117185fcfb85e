#pragma once

#include "engine/canvas/selectable.h"
#include "ui/tweens/tween_animation.h"

namespace ui {

// A button of a LinkMenu, which may show and hide child buttons. Only one button of each level is open at a
// time.
class LinkButton : public engine::Selectable {
 public:
  // -- Parts of the template
  std::vector<engine::Ref<LinkButton>> m_Children;
  engine::Ref<TweenAnimation> m_Tweener;  // shows this button; played backwards, it hides the button
  engine::Event<> onOpen, onClose;
  engine::Event<> onPointerClick;  // the player has tapped the button
  engine::Event<> onClosedAll;     // raised when all levels below are hidden

  bool isOpened() const { return isOpened_; }  // whether the button shows its children
  // Shows the children, or hides them, beginning with the deepest level. Does nothing while the button is
  // hidden or disabled.
  void Toggle();
  void Close() { Close(nullptr); }

  bool isShown() const { return !parent_ || (parent_->isOpened_ && parent_->isShown()); }
  const LinkButton& root() const { return parent_ ? parent_->root() : *this; }

  void OnCreate() override;

 protected:
  // Makes the button look pressed while its children are shown.
  void DoStateTransition(State state, bool instant) override;

 private:
  void Open();
  void Close(std::function<void()> onFinish);
  void HideChildren(const std::function<void()>& onFinish);

  engine::Ref<LinkButton> parent_;
  bool isOpened_ = false;
};

// A tree of buttons that opens by taps, and that also works in a list that scrolls.
class LinkMenu : public engine::Component, public engine::ClickHandler {
 public:
  std::vector<engine::Ref<LinkButton>> m_Buttons;  // buttons of the first level, set by the template

  void OnPointerClick(engine::PointerEvent& event) override;
};

// A menu that opens as soon as it is touched. The finger may then slide to an entry, and choose it by letting
// go.
class SlidingLinkMenu : public LinkMenu, public engine::PotentialDragHandler, public engine::DragHandler {
 public:
  void OnInitializePotentialDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnPointerClick(engine::PointerEvent& event) override;

 private:
  // Returns the button under the finger, or null if it isn't in the tree that was pressed.
  LinkButton* Under(const engine::PointerEvent& event) const;
  engine::Ref<LinkButton> pressed_, entered_;
};

}  // namespace ui
