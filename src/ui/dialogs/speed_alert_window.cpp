#include "ui/dialogs/speed_alert_window.h"

namespace App::UI {

bool SpeedAlertWindow::Show(std::function<void()> onClickOk) {
  if (s_Shown && !s_Shown->isDecided()) return false;
  auto& window = Make<SpeedAlertWindow>();
  s_Shown = window;
  window.m_OnClickOk = std::move(onClickOk);
  window.Open();
  return true;
}

}  // namespace App::UI
