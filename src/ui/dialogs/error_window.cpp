#include "ui/dialogs/error_window.h"

#include "engine/canvas/graphic.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "framework/objects/call.h"

namespace ui {

void ErrorWindow::Show(Content content) { Make<ErrorWindow>().Setup(std::move(content)); }

void ErrorWindow::Setup(Content newContent) {
  content_ = std::move(newContent);
  const Content& content = content_;
  ShowPlain(*m_TextMessage, content.message);
  m_TextTitle->SetText(content.title);
  m_TextInfo->SetText(content.info);
  m_TextInfo->object().SetActive(!content.info.empty());
  m_ButtonOK->object().SetActive(!content.selectionMode);
  m_ButtonYes->object().SetActive(content.selectionMode);
  m_ButtonNo->object().SetActive(content.selectionMode);
  m_GraphicCast->object().SetActive(content.block);
  Open(std::nullopt);
}

void InputMessageBox::Show(const std::string& message, const std::string& title,
                           std::function<void(const std::string&)> onClickYes,
                           std::function<void()> onClickNo, bool block) {
  auto& window = Make<InputMessageBox>();
  window.m_InputMessage->Set(message);
  window.m_TextTitle->SetText(title);
  window.onClickYes_ = [&window, onClickYes = std::move(onClickYes)] {
    framework::Call(onClickYes, window.m_InputMessage->text());
  };
  window.onClickNo_ = std::move(onClickNo);
  window.m_GraphicCast->object().SetActive(block);
  window.Open(std::nullopt);
}

}  // namespace ui
