#include "ui/dialogs/auto_close_message_box.h"

#include "engine/canvas/text.h"
#include "framework/objects/call.h"

namespace ui {

const AutoCloseMessageBox::Parameter AutoCloseMessageBox::kDefault{},
    AutoCloseMessageBox::kWarning{
        [](AutoCloseMessageBox& box) { box.PlayDelaySound(SoundSetting::Type::Info); }};

void AutoCloseMessageBox::Show(const char* size, const std::string& message, float intervalTime,
                               OnClose onClosed, Refresh onUpdateView, bool block,
                               const Parameter& parameter) {
  auto& box = Make<AutoCloseMessageBox>(size);
  box.m_Background->SetActive(block);
  ShowMarkedUp(*box.m_TextMessage, message);
  box.intervalTime_ = intervalTime;
  box.onClosed_ = std::move(onClosed);
  box.onUpdateView_ = std::move(onUpdateView);
  framework::Call(parameter.onBeginOpen, box);
  box.Open();
}

void AutoCloseMessageBox::OnUpdate() {
  if (!isOpen_) return;
  elapsedTime_ += engine::Engine::Current().clock().delta;
  if (elapsedTime_ < intervalTime_) return;
  elapsedTime_ = 0;
  std::string next;
  engine::Try("next text of a notice", [&] { next = framework::CallOr(onUpdateView_, std::string()); });
  if (!next.empty()) return ShowMarkedUp(*m_TextMessage, next);
  isOpen_ = false;
  Close();
}

void AutoCloseMessageBox::OnClosed() { framework::Call(onClosed_); }

}  // namespace ui
