#include "ui/widgets/sort_filter.h"

#include <algorithm>

#include "engine/canvas/toggle.h"
#include "framework/objects/call.h"
#include "ui/roots/back_key.h"
#include "ui/tweens/tween_window.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

using framework::Call;
using framework::WhileAlive;

void SortFilter::OnCreate() {
  for (int i = 0; i < toggleCount(); ++i) {
    m_Toggles[i]->onValueChanged.Add(*this, [this, i](bool value) { OnToggle(i, value); });
  }
}

void SortFilter::OnToggle(int index, bool value) {
  if (value && !settingToggle_) SoundSetting::PlaySound(SoundSetting::Type::Decide);
  Call(onValueChanged, index, value);
}

void SortFilter::Open() {
  BackKey::instance()->Push(&object(), WhileAlive(*this, [this] { OnClickClose(); }), true);
  SoundSetting::PlaySound(SoundSetting::Type::Popup);
  m_Window->Open();
}

void SortFilter::OnClickClose() {
  BackKey::instance()->Pop(&object(), true);
  const auto on = std::ranges::find_if(m_Toggles, [](const auto& toggle) { return toggle->isOn(); });
  const int index = on == m_Toggles.end() ? 0 : static_cast<int>(on - m_Toggles.begin());
  engine::Try("choice of a list", [&] { Call(onClickClose, index); });
  Close();
}

void SortFilter::Close() {
  m_Window->Close([this] { engine::Destroy(object()); });
}

void SortFilter::SetToggleActive(int index, bool active) {
  if (Has(index)) m_Toggles[index]->object().SetActive(active);
}

void SortFilter::ActivateButton(int index, const std::string& textId) {
  if (!Has(index)) return;
  ActivateButton(index);
  m_Labels.at(index)->SetId(textId);
}

void SortFilter::SetOn(int index) {
  settingToggle_ = true;
  if (Has(index)) m_Toggles[index]->Set(true);
  settingToggle_ = false;
}

}  // namespace ui
