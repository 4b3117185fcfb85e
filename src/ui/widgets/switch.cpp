/*
 * Widgets that show one object out of several, or one of a pair. Taps, submits and steps end in
 * Set, which stores the state, switches the objects and raises onValueChanged last, so that
 * handlers already read the new state.
 */
#include "ui/widgets/switch.h"

#include <algorithm>

namespace ui {

namespace {

void ShowOnly(const std::vector<engine::Ref<engine::Object>>& objects, int index) {
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (objects[i]) objects[i]->SetActive(static_cast<int>(i) == index);
  }
}

}  // namespace

void SwitchRotation::Show() { ShowOnly(m_ShowObjects, rotationIndex_); }

void SwitchRotation::Set(int value, bool sendCallback) {
  // With a maximum of 3, a tap at index 2 asks for 3 and gets 3 % 3 = 0. A maximum of 0 is handled
  // apart, as a remainder by 0 is undefined.
  const int index = m_MaxRotationIndex == 0 ? 0 : std::abs(value % m_MaxRotationIndex);
  if (index == rotationIndex_) return;
  rotationIndex_ = index;
  Show();
  if (sendCallback) onValueChanged.Raise(index);
}

void SwitchRotation::OnEnable() {
  Selectable::OnEnable();
  Show();
}
void SwitchRotation::OnPointerClick(engine::PointerEvent& event) {
  if (event.isPrimary()) OnSubmit();
}
void SwitchRotation::OnSubmit() {
  if (isUsable()) Set(rotationIndex_ + 1);
}

void Switch::Show() {
  if (m_OnObject) m_OnObject->SetActive(isOn_);
  if (m_OffObject) m_OffObject->SetActive(!isOn_);
}

void Switch::Set(bool value, bool sendCallback) {
  if (value == isOn_) return;
  isOn_ = value;
  Show();
  if (sendCallback) onValueChanged.Raise(value);
}

void Switch::OnEnable() {
  Selectable::OnEnable();
  Show();
}
void Switch::OnPointerClick(engine::PointerEvent& event) {
  if (event.isPrimary()) OnSubmit();
}
void Switch::OnSubmit() {
  if (isUsable()) Set(!isOn_);
}

void ToggleGroupGameObject::SetIndex(int value) {
  // The inner max keeps the upper bound at 0 for an empty list, since std::clamp needs its bounds
  // in order.
  index_ = std::clamp(value, 0, std::max(0, static_cast<int>(m_Targets.size()) - 1));
  ShowOnly(m_Targets, index_);
}

void ObjectSwitcher::Set(int value, bool sendCallback) {
  const int former = index();
  SetIndex(value);
  if (sendCallback && index() != former) onValueChanged.Raise(index());
}

void ObjectSwitcher::Step(int by) {
  const int count = static_cast<int>(m_Targets.size());
  // Adding count keeps the sum from falling below 0: with 4 objects, a step back from 0 gives (0 -
  // 1 + 4) % 4 = 3.
  if (count > 0) Set(m_Loop ? (index() + by + count) % count : index() + by);
}

}  // namespace ui
