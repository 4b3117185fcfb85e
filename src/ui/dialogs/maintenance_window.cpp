#include "ui/dialogs/maintenance_window.h"

#include "framework/objects/call.h"

namespace ui {

void MaintenanceWindow::Show(const std::string& message, std::function<void()> onClickReturn,
                             std::function<void()> onClickNews) {
  auto& window = Make<MaintenanceWindow>();
  ShowMarkedUp(*window.m_TextMessage, message);
  window.onClickReturn_ = std::move(onClickReturn);
  window.onClickNews_ = std::move(onClickNews);
  window.Open();
}

void MaintenanceWindow::OnClickNews() {
  engine::Try("news of the maintenance", [this] { framework::Call(onClickNews_); });
}

}  // namespace ui
