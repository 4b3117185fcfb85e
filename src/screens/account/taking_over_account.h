#pragma once

#include "engine/canvas/names.h"
#include "ui/dialogs/dialog.h"

namespace state {
class Game;
}
namespace network::services {
enum class CreateError;
}

namespace screens {

// Moves a player from another device to this one. It asks for the player's name, and for the code that the
// settings on the other device show. One of the two callbacks is called when it closes.
class TakingOverAccount : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{.name = "TakingOverAccount", .locksWhileMoving = true};
  using OnDone = std::function<void()>;

  static void Execute(OnDone onSuccess, OnDone onFailure);

  // Returns the hash by which the server identifies the player. Each letter and space counts.
  static std::string RecoveryHash(const std::string& playerName, const std::string& recoveryCode);

  // -- Parts of the template
  engine::Wired<engine::InputField> m_InputPlayerName{"m_InputPlayerName"},
      m_InputRecoveryCode{"m_InputRecoveryCode"};
  engine::Wired<engine::Button> m_CancelButton{"m_CancelButton"},
      m_RecoveryCodeDecideButton{"m_RecoveryCodeDecideButton"};
  void OnClickRecoveryCode();
  void OnClickRecoveryCodeHelp();
  void OnCancel();

  explicit TakingOverAccount(state::Game& game) : Dialog(kKind), game_(game) {}
  void OnCreate() override;

 private:
  void OnBackKey() override { OnCancel(); }
  void CheckInput();
  void TakeOver(bool givesUpPlayer);
  void Error(network::services::CreateError error);
  void AskToGiveUp();

  state::Game& game_;
  OnDone onSuccess_, onFailure_;
  bool isWaiting_ = false;  // the server hasn't answered yet
};

void AddAccountTemplates(state::Game& game);

}  // namespace screens
