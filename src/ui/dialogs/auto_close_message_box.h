#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// A short message without buttons. After a while it closes, or shows the next text if `onUpdateView` returns
// one. A tap ends the wait early.
class AutoCloseMessageBox : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "AutoCloseMessageBox", .layer = "Root Foreground"};

  struct Parameter {
    std::function<void(AutoCloseMessageBox&)> onBeginOpen;
  };
  static const Parameter kDefault, kWarning;
  using OnClose = std::function<void()>;
  using Refresh = std::function<std::string()>;  // returns the next text; an empty one closes the box

  // `intervalTime` is in seconds of game time, counted from the moment at which the box is open.
  static void Show(const std::string& message, float intervalTime, OnClose onClosed = nullptr,
                   Refresh onUpdateView = nullptr, bool block = true, const Parameter& parameter = kDefault) {
    Show("", message, intervalTime, std::move(onClosed), std::move(onUpdateView), block, parameter);
  }
  static void Show(const std::string& message, float intervalTime, const Parameter& parameter) {
    Show(message, intervalTime, nullptr, nullptr, true, parameter);
  }
  static void ShowSmall(const std::string& message, float intervalTime, OnClose onClosed = nullptr,
                        Refresh onUpdateView = nullptr) {
    Show("S", message, intervalTime, std::move(onClosed), std::move(onUpdateView), true, kDefault);
  }

  // -- Parts of the template
  engine::Wired<engine::Object> m_Background{"m_Background"};
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"};
  void OnClickClose() { elapsedTime_ = intervalTime_; }

  AutoCloseMessageBox() : Dialog(kKind) {}
  void OnUpdate() override;

 private:
  static void Show(const char* size, const std::string& message, float intervalTime, OnClose onClosed,
                   Refresh onUpdateView, bool block, const Parameter& parameter);
  void OnBackKey() override { OnClickClose(); }
  void OnOpened() override { isOpen_ = true; }
  void OnClosed() override;

  float intervalTime_ = 0, elapsedTime_ = 0;
  bool isOpen_ = false;
  OnClose onClosed_;
  Refresh onUpdateView_;
};

}  // namespace ui
