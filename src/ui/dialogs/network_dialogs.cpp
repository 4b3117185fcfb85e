#include "ui/dialogs/network_dialogs.h"

#include "ui/dialogs/ban_window.h"
#include "ui/dialogs/maintenance_window.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/widgets/hooks.h"

namespace ui {

using network::NetworkWindow;

void ShowNetworkDialog(const NetworkWindow::Dialog& dialog, std::function<void()> closed) {
  using Type = NetworkWindow::Type;
  using Button = NetworkErrorWindow::WindowType;
  switch (dialog.type) {
    case Type::Warning:
      return BanWindow::Show(dialog.message, BanWindow::WindowType::Warning, closed);
    case Type::Ban:
      return BanWindow::Show(dialog.message, BanWindow::WindowType::Ban, closed);
    case Type::Maintenance:
      return MaintenanceWindow::Show(dialog.message, closed, hooks.showNews);
    case Type::Retry:
      return NetworkErrorWindow::Show(dialog.message, dialog.code, Button::Retry, closed);
    case Type::AppVersion:
      return NetworkErrorWindow::Show(dialog.message, dialog.code, Button::OK, closed);
    default:
      return NetworkErrorWindow::Show(dialog.message, dialog.code, Button::ReturnTitle, closed);
  }
}

void ClearNetworkDialogs() {
  NetworkErrorWindow::ClearAll();
  MaintenanceWindow::ClearAll();
  BanWindow::ClearAll();
}

}  // namespace ui
