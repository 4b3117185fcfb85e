#include "ui/dialogs/full_download_window.h"

#include "engine/canvas/text.h"
#include "framework/objects/call.h"

namespace ui {

using framework::Call;

FullDownloadWindow* FullDownloadWindow::instance() { return FindOpen<FullDownloadWindow>(); }

void FullDownloadWindow::Show(Answers answers, State initialState) {
  FullDownloadWindow* window = instance();
  if (window == nullptr) {
    window = &Make<FullDownloadWindow>();
    window->answers_ = std::move(answers);
    window->initialState_ = initialState;
  }
  window->object().SetActive(true);
  window->SetState(window->initialState_);
}

void FullDownloadWindow::DestroyInstance() { ClearAllOf<FullDownloadWindow>(); }

void FullDownloadWindow::OnCreate() {
  Dialog::OnCreate();
  const auto add = [this](State state, const char* title, const char* message, bool comes) {
    stateMachine_.Add(state, [=, this](const auto&) {
      Say(title, message);
      ShowButtons();
      if (comes) Open();
    });
  };
  add(State::ShowAbout, "SYSTEM_DIALOG_ABOUT_FULL_DOWNLOAD", "OPTION_FULL_DOWNLOAD_ABOUT_DL", true);
  add(State::DLProgress, "OPTION_FULL_DOWNLOAD_CAPTION", nullptr, true);
  add(State::Interruption, "OPTION_FULL_DOWNLOAD_INTERRUPTION", "OPTION_FULL_DOWNLOAD_RESTART", false);
  add(State::CompleteFullDownload, "SYSTEM_DIALOG_INFORMATION", "OPTION_FULL_DOWNLOAD_SUCCESS", false);
  add(State::FailDownload, "SYSTEM_DIALOG_ATTENTION", "OPTION_FULL_DOWNLOAD_FAIL", false);
  stateMachine_.Add(State::End, [this](const auto&) { Close(); });
}

void FullDownloadWindow::Say(const char* title, const char* message) {
  ShowMarkedUp(*m_TitleText, ClientText(title));
  m_TitleText->object().SetActive(!m_TitleText->text().empty());
  if (message != nullptr) ShowMarkedUp(*m_MessageText, ClientText(message));
  m_MessageText->object().SetActive(message != nullptr);
}

void FullDownloadWindow::ShowButtons() {
  const bool isRunning = state() == State::DLProgress, isOver = state() == State::CompleteFullDownload;
  m_DownloadProgress->object().SetActive(isRunning);
  m_InterruptionButton->SetActive(isRunning);
  m_CloseButton->SetActive(isOver);
  m_YesButton->SetActive(!isRunning && !isOver);
  m_NoButton->SetActive(!isRunning && !isOver);
}

void FullDownloadWindow::OnClickYes() {
  if (state() == State::ShowAbout)
    Call(answers_.aboutYes);
  else if (IsRestart())
    Call(answers_.restartYes);
}

void FullDownloadWindow::OnClickNo() {
  if (state() == State::ShowAbout)
    Call(answers_.aboutNo);
  else if (IsRestart())
    Call(answers_.restartNo);
}

void FullDownloadWindow::OnClickClose() {
  if (state() == State::CompleteFullDownload) Call(answers_.close);
}

void FullDownloadWindow::OnClickInterruption() {
  if (state() == State::DLProgress) Call(answers_.interruption);
}

}  // namespace ui
