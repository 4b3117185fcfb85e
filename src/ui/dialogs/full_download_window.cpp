#include "ui/dialogs/full_download_window.h"

#include "framework/objects/call.h"

namespace ui {

using framework::Call;

FullDownloadWindow* FullDownloadWindow::instance() { return FindOpen<FullDownloadWindow>(); }

void FullDownloadWindow::Show(Answers answers, State initialState) {
  FullDownloadWindow* window = instance();
  if (window == nullptr) {
    window = &Make<FullDownloadWindow>();
    window->m_Answers = std::move(answers);
    window->m_InitialState = initialState;
  }
  window->object().SetActive(true);
  window->SetState(window->m_InitialState);
}

void FullDownloadWindow::DestroyInstance() { ClearAllOf<FullDownloadWindow>(); }

void FullDownloadWindow::SetState(State nextState) {
  m_State = nextState;
  if (m_State == State::End) return Close();
  struct Words {
    const char *title, *message;
  };
  const std::map<State, Words> words = {
      {State::ShowAbout, {"SYSTEM_DIALOG_ABOUT_FULL_DOWNLOAD", "OPTION_FULL_DOWNLOAD_ABOUT_DL"}},
      {State::DLProgress, {"OPTION_FULL_DOWNLOAD_CAPTION", nullptr}},
      {State::Interruption, {"OPTION_FULL_DOWNLOAD_INTERRUPTION", "OPTION_FULL_DOWNLOAD_RESTART"}},
      {State::CompleteFullDownload, {"SYSTEM_DIALOG_INFORMATION", "OPTION_FULL_DOWNLOAD_SUCCESS"}},
      {State::FailDownload, {"SYSTEM_DIALOG_ATTENTION", "OPTION_FULL_DOWNLOAD_FAIL"}}};
  const auto& [title, message] = words.at(m_State);
  const bool isRunning = m_State == State::DLProgress, isOver = m_State == State::CompleteFullDownload;
  ShowMarkedUp(*m_TitleText, ClientText(title));
  if (message != nullptr) ShowMarkedUp(*m_MessageText, ClientText(message));
  m_MessageText->object().SetActive(message != nullptr);
  m_DownloadProgress->object().SetActive(isRunning);
  m_InterruptionButton->SetActive(isRunning);
  m_CloseButton->SetActive(isOver);
  m_YesButton->SetActive(!isRunning && !isOver);
  m_NoButton->SetActive(!isRunning && !isOver);
  if (m_State == State::ShowAbout || isRunning) {
    SoundSetting::PlaySound(SoundSetting::Type::Popup);
    Open();
  }
}

void FullDownloadWindow::OnClickYes() {
  if (m_State == State::ShowAbout)
    Call(m_Answers.aboutYes);
  else if (IsRestart())
    Call(m_Answers.restartYes);
}

void FullDownloadWindow::OnClickNo() {
  if (m_State == State::ShowAbout)
    Call(m_Answers.aboutNo);
  else if (IsRestart())
    Call(m_Answers.restartNo);
}

void FullDownloadWindow::OnClickClose() {
  if (m_State == State::CompleteFullDownload) Call(m_Answers.close);
}

void FullDownloadWindow::OnClickInterruption() {
  if (m_State == State::DLProgress) Call(m_Answers.interruption);
}

}  // namespace ui
