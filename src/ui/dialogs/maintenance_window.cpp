#include "ui/dialogs/maintenance_window.h"

#include "framework/objects/call.h"

namespace ui {

void MaintenanceWindow::Show(const std::string& message, std::function<void()> onClickReturn,
                             std::function<void()> onClickNews) {
  auto& window = Make<MaintenanceWindow>();
  ShowMarkedUp(*window.m_TextMessage, message);
  window.m_OnClickReturn = std::move(onClickReturn);
  window.m_OnClickNews = std::move(onClickNews);
  SoundSetting::PlaySound(SoundSetting::Type::Popup);
  window.Open();
}

void MaintenanceWindow::OnClickNews() {
  engine::Try("news of the maintenance", [this] { framework::Call(m_OnClickNews); });
}

}  // namespace ui
