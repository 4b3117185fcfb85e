#pragma once

#include "ui/dialogs/dialog.h"

namespace screens {

// Who made the game, and with what: the lines of the table CreditDataJp, one below the other.
class CreditWindow : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{
      .name = "CreditWindow", .backKey = ui::DialogKind::BackKey::Answered, .locksWhileMoving = true};

  // One at a time.
  static void Show(std::function<void()> onClickClose = nullptr);

  // -- Parts of the template
  engine::Wired<engine::Object> m_Lines{"m_Lines"};
  void OnClickClose() { Decide(m_OnClickClose); }

  CreditWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override { OnClickClose(); }
  void AddLines();

  std::function<void()> m_OnClickClose;
};

void AddCreditWindow();

}  // namespace screens
