#pragma once

#include "engine/canvas/input_field.h"
#include "ui/dialogs/dialog.h"
#include "ui/tweens/transform_shake.h"

namespace screens {

// Asks for the password that is written at the spot. It stays open until the right one is entered.
class CheckinCodeDialog : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{.name = "CheckinCodeDialog", .locksWhileMoving = true};
  static void Show(const std::string& checkinCode, std::function<void()> onCheckin);

  // -- Parts of the template
  engine::Wired<engine::InputField> m_InputFieldCheckinCode{"m_InputFieldCheckinCode"};
  engine::Wired<engine::Button> m_CheckinCodeButton{"m_CheckinCodeButton"};
  engine::Wired<ui::TransformShake> m_Shake{"m_Shake"};  // shakes the field after a wrong password
  void OnClickCheckinCode();
  void OnClickBack() { Decide(nullptr); }

  CheckinCodeDialog() : Dialog(kKind) {}
  void OnCreate() override;

 private:
  void OnBackKey() override { OnClickBack(); }

  std::string checkinCode_;
  std::function<void()> onCheckin_;
};

void AddCheckinCodeDialog();

}  // namespace screens
