#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// Asks the player to look up from the screen while moving. At most one is open.
class SpeedAlertWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{
      .name = "SpeedAlertWindow", .answersDespiteLocks = true, .locksWhileMoving = true};

  // Returns false if one is already open.
  static bool Show(std::function<void()> onClickOk);
  static bool IsOpen() { return FindOpen<SpeedAlertWindow>() != nullptr; }

  void OnClickOk() { Decide(onClickOk_); }

  SpeedAlertWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override { OnClickOk(); }

  std::function<void()> onClickOk_;
};

}  // namespace ui
