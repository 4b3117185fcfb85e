#include "engine/canvas/toggle.h"

namespace engine {

Toggle* ToggleGroup::on() const {
  for (const auto& toggle : toggles_) {
    if (toggle && toggle->isOn()) return toggle.get();
  }
  return nullptr;
}

void Toggle::SetGroup(ToggleGroup* group) {
  if (group_) std::erase(group_->toggles_, Ref<Toggle>(*this));
  group_ = group;
  if (group_) group_->toggles_.emplace_back(*this);
  if (group_ && isOn_) TurnOthersOff(true);
}

void Toggle::TurnOthersOff(bool notify) {
  const auto toggles = group_->toggles_;
  for (const auto& other : toggles) {
    if (other && other != this && other->isOn_) other->Change(false, notify);
  }
}

void Toggle::Set(bool on, bool notify) {
  if (on == isOn_) return;
  const bool isLast = group_ && !group_->allowsNone && group_->on() == this;
  if (!on && isLast && isActiveAndEnabled()) return;
  Change(on, notify);
  if (on && group_) TurnOthersOff(notify);
}

void Toggle::Change(bool on, bool notify) {
  isOn_ = on;
  ShowMark(markFadeSeconds);
  if (notify) onValueChanged.Raise(on);
}

void Toggle::ShowMark(float seconds) {
  if (mark) mark->CrossFadeAlpha(isOn_ ? 1 : 0, seconds);
}

void Toggle::OnEnable() {
  Selectable::OnEnable();
  ShowMark(0);
}

void Toggle::OnDestroy() { SetGroup(nullptr); }

void Toggle::OnPointerClick(PointerEvent& event) {
  if (event.isPrimary()) OnSubmit();
}

void Toggle::OnSubmit() {
  if (isUsable()) Set(!isOn_);
}

}  // namespace engine
