#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// Tells the player why the account is warned or banned, and offers the help desk. Only its buttons close it.
class BanWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "BanWindow", .locksWhileMoving = true};

  enum class WindowType { Warning, Ban };

  static void Show(const std::string& message, WindowType type, std::function<void()> onClickAction);
  static void ClearAll() { ClearAllOf<BanWindow>(); }

  // -- Parts of the template
  engine::Wired<engine::Text> m_ButtonActionText{"m_ButtonActionText"}, m_TextMessage{"m_TextMessage"};
  void OnClickAction() { Decide(onClickAction_); }
  void OnClickInquiry();  // opens the form of the help desk; the window stays

  BanWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override {}

  std::function<void()> onClickAction_;
};

}  // namespace ui
