#include "ui/dialogs/network_error_window.h"

#include "engine/canvas/text.h"

namespace ui {

namespace {

const char* ButtonTextOf(NetworkErrorWindow::WindowType type) {
  switch (type) {
    case NetworkErrorWindow::WindowType::Warning:
      return "SYSTEM_BUTTON_AGREE";
    case NetworkErrorWindow::WindowType::Retry:
      return "SYSTEM_BUTTON_RETRY";
    case NetworkErrorWindow::WindowType::ReturnTitle:
      return "SYSTEM_BUTTON_RETURN_TITLE";
    default:
      return "SYSTEM_BUTTON_OK";
  }
}

}  // namespace

void NetworkErrorWindow::Show(std::string message, std::string errorCode, WindowType windowType,
                              OnClick onClickClose) {
  auto& window = Make<NetworkErrorWindow>();
  window.onClickClose_ = std::move(onClickClose);
  window.Setup(message.empty() ? ClientText("SYSTEM_DIALOG_DEFAULT_ERROR") : message, errorCode, windowType);
}

void NetworkErrorWindow::Setup(const std::string& message, const std::string& errorCode,
                               WindowType windowType) {
  const bool withCode = !errorCode.empty();
  m_RootMessageWithCode->SetActive(withCode);
  m_TextMessageWithoutCode->object().SetActive(!withCode);
  ShowPlain(withCode ? *m_TextMessage : *m_TextMessageWithoutCode, message);
  if (withCode) m_TextErrorCode->SetText(ClientText("SYSTEM_DIALOG_ERROR_CODE") + errorCode);
  m_TextButton->SetText(ClientText(ButtonTextOf(windowType)));
  Open(std::nullopt);
}

}  // namespace ui
