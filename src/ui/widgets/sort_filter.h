#pragma once

#include "engine/canvas/names.h"
#include "ui/text/localize.h"
#include "ui/tweens/tween_window.h"

namespace ui {

// The panel on which the player chooses how a list is sorted or what it shows. It destroys itself when
// closed.
class SortFilter : public engine::Component {
 public:
  engine::Wired<engine::Object> m_CloseButton{"m_CloseButton"};  // its click calls OnClickClose
  engine::Wired<TweenWindow> m_Window{"m_Window"};               // opens and closes the panel
  std::vector<engine::Ref<engine::Toggle>> m_Toggles;
  std::vector<engine::Ref<Localize>> m_Labels;  // the toggles' labels

  std::function<void(int index)> onClickClose;  // called with the index of the first toggle that is on, or 0
  std::function<void(int index, bool value)> onValueChanged;  // also called when code changes a toggle

  void Open();
  void Close();
  void OnClickClose();

  void ActivateButton(int index) { SetToggleActive(index, true); }
  void ActivateButton(int index, const std::string& textId);
  void DeactivateButton(int index) { SetToggleActive(index, false); }
  void SetOn(int index);
  int toggleCount() const { return static_cast<int>(m_Toggles.size()); }

  void OnCreate() override;

 private:
  bool Has(int index) const { return index >= 0 && index < toggleCount(); }
  void SetToggleActive(int index, bool active);
  void OnToggle(int index, bool value);

  bool settingToggle_ = false;  // set while code changes a toggle, so that no sound is played
};

}  // namespace ui
