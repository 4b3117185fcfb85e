#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// The server rests: why, and the ways to the title and to the news. Only its buttons answer it, and it stays
// when the system's windows are cleared.
class MaintenanceWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{
      .name = "MaintenanceWindow", .layer = "Root Foreground", .locksWhileMoving = true};

  // The news may be asked for any number of times; the window stays.
  static void Show(const std::string& message, std::function<void()> onClickReturn,
                   std::function<void()> onClickNews);
  static void ClearAll() { ClearAllOf<MaintenanceWindow>(); }

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"};
  void OnClickReturn() { Decide(onClickReturn_); }
  void OnClickNews();

  MaintenanceWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override {}

  std::function<void()> onClickReturn_, onClickNews_;
};

}  // namespace ui
