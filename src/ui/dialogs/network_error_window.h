#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// Reports that a request has failed. Its only button says what happens next, and nothing else closes the
// window.
class NetworkErrorWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "NetworkErrorWindow"};

  enum class WindowType { Warning, Retry, ReturnTitle, OK };  // label of the button
  using OnClick = std::function<void()>;

  // An empty message is replaced by a general one; without a code, none is shown.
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
