#pragma once

#include "ui/dialogs/dialog.h"

namespace masterdata {
class Database;
}

namespace screens {

// Shows who made the game, and with what: the lines of the table CreditDataJp.
class CreditWindow : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{.name = "CreditWindow", .locksWhileMoving = true};

  // Shows one window at a time.
  static void Show(std::function<void()> onClickClose = nullptr);

  // -- Parts of the template
  engine::Wired<engine::Object> m_Lines{"m_Lines"};
  void OnClickClose() { Decide(onClickClose_); }

  explicit CreditWindow(const masterdata::Database& tables) : Dialog(kKind), tables_(tables) {}

 private:
  void OnBackKey() override { OnClickClose(); }
  void AddLines();

  const masterdata::Database& tables_;
  std::function<void()> onClickClose_;
};

void AddCreditWindow(const masterdata::Database& tables);

}  // namespace screens
