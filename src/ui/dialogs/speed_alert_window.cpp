#include "ui/dialogs/speed_alert_window.h"

namespace ui {

bool SpeedAlertWindow::Show(std::function<void()> onClickOk) {
  if (IsOpen()) return false;
  auto& window = Make<SpeedAlertWindow>();
  window.onClickOk_ = std::move(onClickOk);
  window.Open(std::nullopt);
  return true;
}

}  // namespace ui
