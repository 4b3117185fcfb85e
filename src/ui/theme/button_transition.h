#pragma once

#include "engine/canvas/selectable.h"

namespace ui::theme {

// Looks pressed or disabled together with another control, which takes the touches.
class ButtonTransition : public engine::Selectable {
 public:
  void Relay(State state, bool instant) {
    selectionState_ = state;
    if (isActiveAndEnabled()) DoStateTransition(state, instant);
  }
  void OnCreate() override {
    Selectable::OnCreate();
    if (target) target->SetTakesHits(false);
  }
  void OnEnable() override { DoStateTransition(selectionState_, true); }

 private:
  State selectionState_ = State::Normal;
};

// A control with several images that follow its state: MultiImage<Button>, MultiImage<InputField>.
template <class Control>
class MultiImage : public Control {
 public:
  std::vector<engine::Ref<ButtonTransition>> m_Children;  // if none are set, all children below the object

  void OnCreate() override {
    Control::OnCreate();
    if (!m_Children.empty()) return;
    for (auto* child : this->object().template GetAllInChildren<ButtonTransition>()) {
      m_Children.emplace_back(*child);
    }
  }

 protected:
  void DoStateTransition(engine::Selectable::State state, bool instant) override {
    Control::DoStateTransition(state, instant);
    for (const auto& child : m_Children) child->Relay(state, instant);
  }
};

}  // namespace ui::theme
