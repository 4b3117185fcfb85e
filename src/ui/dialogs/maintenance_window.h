#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// Tells the player that the server is under maintenance, and leads to the title or to the news. Only its
// buttons close it.
class MaintenanceWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "MaintenanceWindow", .locksWhileMoving = true};

  // `onClickNews` may be called several times, as the window stays open.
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
