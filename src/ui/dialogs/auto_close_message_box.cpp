#include "ui/dialogs/auto_close_message_box.h"

#include "engine/canvas/text.h"
#include "framework/objects/call.h"

namespace ui {

const AutoCloseMessageBox::Parameter AutoCloseMessageBox::DEFAULT_PARAMETER{},
    AutoCloseMessageBox::WARNING_PARAMETER{
        [](AutoCloseMessageBox& box) { box.PlayDelaySound(SoundSetting::Type::Info); }};

void AutoCloseMessageBox::Show(const char* size, const std::string& message, float intervalTime,
                               OnClose onClosed, Refresh onUpdateView, bool block,
                               const Parameter& parameter) {
  auto& box = Make<AutoCloseMessageBox>(size);
  box.m_Background->SetActive(block);
  ShowMarkedUp(*box.m_TextMessage, message);
  box.m_IntervalTime = intervalTime;
  box.m_OnClosed = std::move(onClosed);
  box.m_OnUpdateView = std::move(onUpdateView);
  SoundSetting::PlaySound(SoundSetting::Type::Popup);
  framework::Call(parameter.onBeginOpen, box);
  box.Open();
}

void AutoCloseMessageBox::OnUpdate() {
  if (!m_IsOpen) return;
  m_ElapsedTime += engine::Engine::Current().clock().delta;
  if (m_ElapsedTime < m_IntervalTime) return;
  m_ElapsedTime = 0;
  std::string next;
  engine::Try("next text of a notice", [&] { next = framework::CallOr(m_OnUpdateView, std::string()); });
  if (!next.empty()) return ShowMarkedUp(*m_TextMessage, next);
  m_IsOpen = false;
  Close();
}

void AutoCloseMessageBox::OnClosed() { framework::Call(m_OnClosed); }

}  // namespace ui
