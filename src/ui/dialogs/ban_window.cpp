#include "ui/dialogs/ban_window.h"
#include "engine/canvas/text.h"
#include "ui/widgets/hooks.h"

namespace ui {

void BanWindow::Show(const std::string& message, WindowType type, std::function<void()> onClickAction) {
  auto& window = Make<BanWindow>();
  window.m_ButtonActionText->SetText(
      ClientText(type == WindowType::Ban ? "SYSTEM_BUTTON_RETURN_TITLE" : "SYSTEM_BUTTON_AGREE"));
  ShowMarkedUp(*window.m_TextMessage, message);
  window.onClickAction_ = std::move(onClickAction);
  window.Open();
}

void BanWindow::OnClickInquiry() {
  if (!isDecided()) engine::Try("question to the help desk", hooks.showInquiry);
}

}  // namespace ui
