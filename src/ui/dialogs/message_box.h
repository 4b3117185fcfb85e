#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

// Base of the game's general questions and messages: a title, a text, and either one button or Yes and No.
// Several may be open; the newest is in front.
class AnyMessageBox : public Dialog {
 public:
  enum class FinishType { Close, Yes, No };
  enum class WindowType { Medium, Large, XLarge, XXLarge };
  using OnClick = std::function<void()>;             // called when the player taps the button
  using OnFinish = std::function<void(FinishType)>;  // called when the window has closed

  struct Parameter {
    bool block = true;  // blocks touches on everything below
    std::function<void(AnyMessageBox&)> onBeginOpen{};
    SoundSetting::Type openSoundType = SoundSetting::Type::Popup;
    std::string textIdClose{}, textIdYes{}, textIdNo{};  // custom labels of the buttons
    float angle = 0;                                     // tilt of the box in degrees
    WindowType windowSize = WindowType::Medium;
    SoundSetting::Type yesSoundType = SoundSetting::Type::Decide;
    bool isFinal = false;  // makes Yes red, because it loses something of the player's for good
    // The back key closes the question without an answer, because No is a decision, too. Its caller asks
    // again later.
    bool mayWait = false;
  };
  // Presets, to be copied and changed.
  static const Parameter kDefault, kFanfare, kPermission, kTutorialNext, kTutorialEnd, kWarning,
      kPredecessorMigrateResult, kRecoveryCodeResult, kQaSetting, kNoteCreateConfirm, kNoteDeleteConfirm,
      kGachaRetryConfirm;

  // -- Parts of the template
  engine::Wired<engine::Object> m_CloseButton{"m_CloseButton"}, m_YesButton{"m_YesButton"},
      m_NoButton{"m_NoButton"}, m_Background{"m_Background"};
  engine::Wired<engine::Text> m_TextTitle{"m_TextTitle"};
  void OnClickClose() { TryAction(content_.onClickClose, FinishType::Close); }
  void OnClickYes() { TryAction(content_.onClickYes, FinishType::Yes); }
  void OnClickNo() { TryAction(content_.onClickNo, FinishType::No); }

 protected:
  using Dialog::Dialog;
  virtual void ShowMessage(const std::string& message) = 0;

  struct Content {
    std::string message, title;
    bool selectionMode = false;  // shows Yes and No
    OnClick onClickClose{}, onClickYes{}, onClickNo{};
    OnFinish onClosed{};
    Parameter parameter{};
  };
  // Opens the box with the template of the requested size.
  template <class Box>
  static void OpenBox(Content content) {
    constexpr const char* kSuffixes[] = {"", "L", "XL", "XXL"};
    const auto size = static_cast<std::size_t>(content.parameter.windowSize);
    Make<Box>(size < std::size(kSuffixes) ? kSuffixes[size] : "").Setup(std::move(content));
  }

 private:
  void Setup(Content content);
  void TryAction(const OnClick& action, FinishType clickType);
  void OnBackKey() override {
    if (content_.selectionMode && !content_.parameter.mayWait) return OnClickNo();
    OnClickClose();
  }
  void OnClosed() override;

  Content content_;
  FinishType finishType_ = FinishType::Close;
};

// Provides Show and ShowYesNo for a kind of message box.
template <class Box>
class MessageBoxOf : public AnyMessageBox {
 public:
  static void Show(const std::string& message, const std::string& title, OnClick onClickClose = nullptr,
                   OnFinish onClosed = nullptr, const Parameter& parameter = Box::kDefault) {
    OpenBox<Box>({.message = message,
                  .title = title,
                  .onClickClose = std::move(onClickClose),
                  .onClosed = std::move(onClosed),
                  .parameter = parameter});
  }
  static void Show(const std::string& message, const std::string& title, OnClick onClickClose,
                   const Parameter& parameter) {
    Show(message, title, std::move(onClickClose), nullptr, parameter);
  }
  static void Show(const std::string& message, const std::string& title, const Parameter& parameter) {
    Show(message, title, nullptr, nullptr, parameter);
  }
  static void ShowYesNo(const std::string& message, const std::string& title, OnClick onClickYes,
                        OnClick onClickNo, OnFinish onClosed = nullptr,
                        const Parameter& parameter = Box::kDefault) {
    OpenBox<Box>({.message = message,
                  .title = title,
                  .selectionMode = true,
                  .onClickYes = std::move(onClickYes),
                  .onClickNo = std::move(onClickNo),
                  .onClosed = std::move(onClosed),
                  .parameter = parameter});
  }
  static void ShowYesNo(const std::string& message, const std::string& title, OnClick onClickYes,
                        OnClick onClickNo, const Parameter& parameter) {
    ShowYesNo(message, title, std::move(onClickYes), std::move(onClickNo), nullptr, parameter);
  }

 protected:
  MessageBoxOf() : AnyMessageBox(Box::kKind) {}
};

// A message box with a text.
template <class Box>
class TextBoxOf : public MessageBoxOf<Box> {
 public:
  // -- Parts of the template
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"};

 private:
  void ShowMessage(const std::string& message) override { ShowMarkedUp(*m_TextMessage, message); }
};

class MessageBox : public TextBoxOf<MessageBox> {
 public:
  static constexpr DialogKind kKind{.name = "MessageBox", .locksWhileMoving = true};
};

// A question for a moment in which the player can do nothing else. The back key answers it even if it is
// locked.
class UrgentMessageBox : public TextBoxOf<UrgentMessageBox> {
 public:
  static constexpr DialogKind kKind{
      .name = "UrgentMessageBox", .answersDespiteLocks = true, .locksWhileMoving = true};
};

}  // namespace ui
