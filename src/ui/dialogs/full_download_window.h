#pragma once

#include "framework/objects/state_machine.h"
#include "ui/dialogs/dialog.h"
#include "ui/widgets/download_progress.h"

namespace ui {

// Guides the player through the download of all the game's files. It only reports the player's answers; its
// caller sets the next state. There is one such window: in the state End it is hidden, and the next Show
// opens it again, with the callbacks and the initial state of the first call.
class FullDownloadWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "FullDownloadWindowBox", .locksWhileMoving = true, .stays = true};

  enum class State { ShowAbout, DLProgress, Interruption, CompleteFullDownload, FailDownload, End };
  using OnClick = std::function<void()>;
  struct Answers {
    OnClick aboutYes{}, aboutNo{};
    OnClick interruption{};
    OnClick restartYes{}, restartNo{};  // Yes or No to resuming after an interruption or a failure
    OnClick close{};
  };

  static void Show(Answers answers, State initialState);
  static FullDownloadWindow* instance();  // null before the first Show
  static void DestroyInstance();

  void SetState(State nextState) { stateMachine_.SetState(nextState); }
  void SetDownloadProgress(int currentValue, int maxValue) {
    m_DownloadProgress->Setup(currentValue, maxValue);
  }
  void UpdateDownloadProgress(int currentValue) { m_DownloadProgress->UpdateValue(currentValue); }

  // -- Parts of the template
  engine::Wired<engine::Text> m_TitleText{"m_TitleText"}, m_MessageText{"m_MessageText"};
  engine::Wired<engine::Object> m_YesButton{"m_YesButton"}, m_NoButton{"m_NoButton"},
      m_CloseButton{"m_CloseButton"}, m_InterruptionButton{"m_InterruptionButton"};
  engine::Wired<DownloadProgress> m_DownloadProgress{"m_DownloadProgress"};
  void OnClickYes();
  void OnClickNo();
  void OnClickClose();
  void OnClickInterruption();

  FullDownloadWindow() : Dialog(kKind) {}
  void OnCreate() override;

 private:
  State state() const { return stateMachine_.currentState(); }
  bool IsRestart() const { return state() == State::Interruption || state() == State::FailDownload; }
  void OnBackKey() override {
    if (state() == State::DLProgress) return OnClickInterruption();
    OnClickNo();
  }
  void Say(const char* title, const char* message);
  void ShowButtons();

  Answers answers_;
  State initialState_ = State::ShowAbout;
  framework::StateMachine<State> stateMachine_;
};

}  // namespace ui
