#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// Asks the player to look up from the screen while moving. There is at most one; the back key answers it
// before everything else.
class SpeedAlertWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{
      .name = "SpeedAlertWindow", .answersDespiteLocks = true, .locksWhileMoving = true};

  // False while another one is open: ask again later.
  static bool Show(std::function<void()> onClickOk);

  void OnClickOk() { Decide(onClickOk_); }

  SpeedAlertWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override { OnClickOk(); }

  std::function<void()> onClickOk_;
};

}  // namespace ui
