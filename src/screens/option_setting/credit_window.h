#pragma once

#include "ui/dialogs/dialog.h"

namespace masterdata {
class Database;
}

namespace screens {

// Who made the game, and with what: the lines of the table CreditDataJp, one below the other.
class CreditWindow : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{.name = "CreditWindow", .locksWhileMoving = true};

  // Shows one window at a time.
  static void Show(std::function<void()> onClickClose = nullptr);

  // -- Parts of the template
  engine::Wired<engine::Object> m_Lines{"m_Lines"};
  void OnClickClose() { Decide(m_OnClickClose); }

  explicit CreditWindow(const masterdata::Database& tables) : Dialog(kKind), m_Tables(tables) {}

 private:
  void OnBackKey() override { OnClickClose(); }
  void AddLines();

  const masterdata::Database& m_Tables;
  std::function<void()> m_OnClickClose;
};

void AddCreditWindow(const masterdata::Database& tables);

}  // namespace screens
