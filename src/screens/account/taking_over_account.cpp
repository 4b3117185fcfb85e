#include "screens/account/taking_over_account.h"

#include "app/help_desk/help_desk.h"
#include "app/system_ui/system_ui.h"
#include "framework/text/sha256.h"
#include "state/game/game_work.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/dialogs/message_box.h"

namespace screens {

using ui::ClientText;
using ui::MessageBox;
using CreateError = network::services::MyPlayers::CreateError;

std::string TakingOverAccount::RecoveryHash(const std::string& playerName, const std::string& recoveryCode) {
  return framework::Sha256(playerName + recoveryCode);
}

void TakingOverAccount::Execute(OnDone onSuccess, OnDone onFailure) {
  auto& window = Make<TakingOverAccount>();
  window.m_OnSuccess = std::move(onSuccess);
  window.m_OnFailure = std::move(onFailure);
  window.Open();
  window.m_InputPlayerName->Focus();
  window.PlayDelaySound(ui::SoundSetting::Type::Info);
}

void TakingOverAccount::OnCreate() {
  Dialog::OnCreate();
  for (auto* input : {m_InputPlayerName.get(), m_InputRecoveryCode.get()}) {
    input->onValueChanged.Add([this](const std::string&) { CheckInput(); });
  }
  CheckInput();
}

void TakingOverAccount::CheckInput() {
  const bool isComplete = !m_InputPlayerName->text().empty() && !m_InputRecoveryCode->text().empty();
  m_RecoveryCodeDecideButton->SetInteractable(isComplete && !m_Waiting);
}

void TakingOverAccount::OnClickRecoveryCode() {
  if (m_Waiting || isDecided()) return;
  m_Waiting = app::SystemUI::AddConnecting();
  CheckInput();
  const std::string hash = RecoveryHash(m_InputPlayerName->text(), m_InputRecoveryCode->text());
  m_Game.work.CreatePlayer("", 0, hash,
                           framework::WhileAlive(*this,
                                                 [this](const std::string&) {
                                                   m_Waiting = nullptr;
                                                   Decide([this] {
                                                     MessageBox::Show(ClientText("TAKE_OVER_SUCCESS"),
                                                                      ClientText("TAKE_OVER_TITLE"),
                                                                      std::move(m_OnSuccess),
                                                                      MessageBox::FANFARE_PARAMETER);
                                                   });
                                                 }),
                           framework::WhileAlive(*this, [this](CreateError error) { Error(error); }));
}

void TakingOverAccount::Error(CreateError error) {
  m_Waiting = nullptr;
  const char* textId =
      error == CreateError::InvalidOrExpiredRecoveryCode  ? "ERROR_INVALID_OR_EXPIRED_RECOVERY_CODE"
      : error == CreateError::AnotherPlayerAlreadyCreated ? "ERROR_ANOTHER_PLAYER_ALREAD_CREATED"
                                                          : "ERROR_RECOVERY_CODE";
  Decide([this, textId] {
    MessageBox::Show(ClientText(textId), ClientText("TAKE_OVER_TITLE"), std::move(m_OnFailure),
                     MessageBox::WARNING_PARAMETER);
  });
}

void TakingOverAccount::OnClickRecoveryCodeHelp() {
  app::HelpDesk(m_Game).ShowByPlacement(app::HelpDesk::Placement::TakeOverAccount);
}

// The server may have handed the player over by the time its answer comes: then there is no way back.
void TakingOverAccount::OnCancel() {
  if (!m_Waiting) Decide(m_OnFailure);
}

void AddAccountTemplates(state::Game& game) {
  using enum ui::theme::ButtonStyle;
  ui::AddDialog<TakingOverAccount>(
      game, {.icon = ui::theme::Icon::Person}, [](TakingOverAccount& w, ui::DialogFrame& f) {
        f.AddTitle("TAKE_OVER_TITLE");
        f.AddText(0, "TAKE_OVER_MESSAGE");
        f.AddText(0, "TAKE_OVER_NAME", ui::theme::kSmallSize);
        w.m_InputPlayerName = f.AddInput();
        f.AddText(0, "TAKE_OVER_CODE", ui::theme::kSmallSize);
        w.m_InputRecoveryCode = f.AddInput();
        f.AddWideButton("SYSTEM_BUTTON_HELP", Secondary, [&w] { w.OnClickRecoveryCodeHelp(); });
        f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnCancel(); });
        w.m_RecoveryCodeDecideButton =
            f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickRecoveryCode(); }).button;
      });
}

}  // namespace screens
