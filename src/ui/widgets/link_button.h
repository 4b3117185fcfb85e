#pragma once

#include "engine/canvas/selectable.h"
#include "ui/tweens/tween_animation.h"

namespace ui {

// A button of a LinkMenu, which may have others below it. Of neighbours only one shows its own at a time.
class LinkButton : public engine::Selectable {
 public:
  // -- Parts of the template
  std::vector<engine::Ref<LinkButton>> m_Children;
  engine::Ref<TweenAnimation> m_Tweener;  // shows a child; backward it hides it
  engine::Event<> onOpen, onClose;
  engine::Event<> onPointerClick;  // chosen by the player
  engine::Event<> onClosedAll;     // everything below is away

  bool isOpened() const { return isOpened_; }  // shows its children
  // Shows its children, or hides them from the deepest level up. Nothing while it is hidden or can't be used.
  void Toggle();
  void Close() { Close(nullptr); }

  bool isShown() const { return !parent_ || (parent_->isOpened_ && parent_->isShown()); }
  const LinkButton& root() const { return parent_ ? parent_->root() : *this; }

  void OnCreate() override;

 protected:
  // The button looks pressed as long as its children are there.
  void DoStateTransition(State state, bool instant) override;

 private:
  void Open();
  void Close(std::function<void()> onFinish);
  void HideChildren(const std::function<void()>& onFinish);

  engine::Ref<LinkButton> parent_;
  bool isOpened_ = false;
};

// A tree of buttons that opens with taps, also within a list that scrolls.
class LinkMenu : public engine::Component, public engine::ClickHandler {
 public:
  std::vector<engine::Ref<LinkButton>> m_Buttons;  // of the first level, set by the template

  void OnPointerClick(engine::PointerEvent& event) override;
};

// A menu that opens under the finger, which may stay down, slide over what appears, and choose by letting go.
class SlidingLinkMenu : public LinkMenu, public engine::PotentialDragHandler, public engine::DragHandler {
 public:
  void OnInitializePotentialDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnPointerClick(engine::PointerEvent& event) override;

 private:
  // The button under the finger, of the tree that was pressed.
  LinkButton* Under(const engine::PointerEvent& event) const;
  engine::Ref<LinkButton> pressed_, entered_;
};

}  // namespace ui
