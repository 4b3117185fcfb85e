#include "ui/dialogs/speed_alert_window.h"

namespace App::UI {

bool SpeedAlertWindow::Show(std::function<void()> onClickOk) {
  if (!s_CreateRequest.expired()) return false;
  const std::shared_ptr<void> request = std::make_shared<bool>();
  s_CreateRequest = request;
  Load<SpeedAlertWindow>("", [=](SpeedAlertWindow& window) {
    window.m_CreateRequest = request;
    window.m_OnClickOk = onClickOk;
    window.Open();
  });
  return true;
}

void SpeedAlertWindow::OnClickOk() {
  Decide(m_OnClickOk);
  m_CreateRequest = nullptr;
}

}  // namespace App::UI
