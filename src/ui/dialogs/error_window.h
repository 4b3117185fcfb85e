#pragma once

#include <concepts>

#include "engine/canvas/names.h"
#include "ui/dialogs/dialog.h"

namespace ui {

// A plain window for errors, with space for details, and either an OK button or Yes and No.
class ErrorWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "ErrorWindow", .moves = false};
  using OnClick = std::function<void()>;

  // Shows Yes and No, which only close the window.
  static void Show(const std::string& message, const std::string& title) {
    Show(message, title, "", nullptr, nullptr);
  }
  // Shows an OK button. The overloads with `block` accept only a real bool, because a function pointer would
  // be converted to one.
  static void Show(const std::string& message, const std::string& title, const std::string& info,
                   OnClick onClickOK) {
    Show(message, title, info, std::move(onClickOK), true);
  }
  static void Show(const std::string& message, const std::string& title, const std::string& info,
                   std::same_as<bool> auto block) {
    Show(message, title, info, nullptr, block);
  }
  static void Show(const std::string& message, const std::string& title, const std::string& info,
                   OnClick onClickOK, std::same_as<bool> auto block) {
    Show({message, title, info, false, std::move(onClickOK), nullptr, nullptr, block});
  }
  static void Show(const std::string& message, const std::string& title, const std::string& info,
                   OnClick onClickYes, OnClick onClickNo, bool block = true) {
    Show({message, title, info, true, nullptr, std::move(onClickYes), std::move(onClickNo), block});
  }
  static void ClearAll() { ClearAllOf<ErrorWindow>(); }

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"}, m_TextTitle{"m_TextTitle"},
      m_TextInfo{"m_TextInfo"};
  engine::Wired<engine::Button> m_ButtonOK{"m_ButtonOK"}, m_ButtonYes{"m_ButtonYes"},
      m_ButtonNo{"m_ButtonNo"};
  engine::Wired<engine::Graphic> m_GraphicCast{"m_GraphicCast"};
  void OnClickOK() { Decide(content_.onClickOK); }
  void OnClickYes() { Decide(content_.onClickYes); }
  void OnClickNo() { Decide(content_.onClickNo); }

  ErrorWindow() : Dialog(kKind) {}

 private:
  struct Content {
    std::string message, title, info;
    bool selectionMode = false;
    OnClick onClickOK, onClickYes, onClickNo;
    bool block = true;
  };
  static void Show(Content content);
  void Setup(Content newContent);
  void OnBackKey() override {
    if (content_.selectionMode) return OnClickNo();
    OnClickOK();
  }

  Content content_;
};

// Asks for one line of text.
class InputMessageBox : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "InputMessageBox", .moves = false};

  // `message` is the initial text; Yes returns the edited one.
  static void Show(const std::string& message, const std::string& title,
                   std::function<void(const std::string& text)> onClickYes, std::function<void()> onClickNo,
                   bool block = true);
  static void ClearAll() { ClearAllOf<InputMessageBox>(); }

  // -- Parts of the template
  engine::Wired<engine::InputField> m_InputMessage{"m_InputMessage"};
  engine::Wired<engine::Text> m_TextTitle{"m_TextTitle"};
  engine::Wired<engine::Graphic> m_GraphicCast{"m_GraphicCast"};
  void OnClickYes() { Decide(onClickYes_); }
  void OnClickNo() { Decide(onClickNo_); }

  InputMessageBox() : Dialog(kKind) {}

 private:
  void OnBackKey() override { OnClickNo(); }

  std::function<void()> onClickYes_, onClickNo_;
};

}  // namespace ui
