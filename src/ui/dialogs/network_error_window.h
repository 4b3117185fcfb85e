#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// Reports that the server could not be asked, with one button that says what comes next. Only the button
// answers it.
class NetworkErrorWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "NetworkErrorWindow"};

  enum class WindowType { Warning, Retry, ReturnTitle, OK };  // what the button says
  using OnClick = std::function<void()>;

  // Without a message it says that something went wrong, without a code it shows none.
  static void Show(std::string message, std::string errorCode, WindowType windowType, OnClick onClickClose);
  static void Show(std::string errorCode, WindowType windowType, OnClick onClickClose) {
    Show("", std::move(errorCode), windowType, std::move(onClickClose));
  }
  static void ShowWithoutCode(std::string message, WindowType windowType, OnClick onClickClose) {
    Show(std::move(message), "", windowType, std::move(onClickClose));
  }
  static void ClearAll() { ClearAllOf<NetworkErrorWindow>(); }

  // -- Parts of the template
  engine::Wired<engine::Object> m_RootMessageWithCode{"m_RootMessageWithCode"};
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"}, m_TextErrorCode{"m_TextErrorCode"},
      m_TextMessageWithoutCode{"m_TextMessageWithoutCode"}, m_TextButton{"m_TextButton"};
  void OnClickClose() { Decide(onClickClose_); }

  NetworkErrorWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override {}
  void Setup(const std::string& message, const std::string& errorCode, WindowType windowType);

  OnClick onClickClose_;
};

}  // namespace ui
