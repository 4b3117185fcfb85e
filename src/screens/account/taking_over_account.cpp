#include "screens/account/taking_over_account.h"

#include <algorithm>
#include <cctype>

#include "app/boot/app_manager.h"
#include "app/help_desk/help_desk.h"
#include "engine/unicode/utf8.h"
#include "framework/objects/call.h"
#include "framework/text/sha256.h"
#include "network/services/players.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/dialogs/message_box.h"
#include "ui/roots/request_lock.h"
#include "ui/theme/screen_parts.h"

namespace screens {

using network::services::CreateError;
using ui::ClientText;
using ui::MessageBox;

namespace {

// Returns the transfer code in a text, in lower case like all codes.
std::string CodeIn(std::string_view text) {
  std::string code(engine::Trim(text));
  std::ranges::transform(code, code.begin(), [](unsigned char c) { return std::tolower(c); });
  return code;
}

}  // namespace

std::string TakingOverAccount::RecoveryHash(const std::string& playerName, const std::string& recoveryCode) {
  return framework::Sha256(playerName + recoveryCode);
}

void TakingOverAccount::Execute(OnDone onSuccess, OnDone onFailure) {
  auto& window = Make<TakingOverAccount>();
  window.onSuccess_ = std::move(onSuccess);
  window.onFailure_ = std::move(onFailure);
  window.Open();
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
  m_RecoveryCodeDecideButton->SetInteractable(isComplete && !isWaiting_);
  m_CancelButton->SetInteractable(!isWaiting_);
}

void TakingOverAccount::OnClickRecoveryCode() { TakeOver(false); }

// Sends the request. If the player stops waiting, the game restarts: the server may already have moved the
// player, and only a restart loads the one who now belongs to the account.
void TakingOverAccount::TakeOver(bool givesUpPlayer) {
  if (isWaiting_ || isDecided()) return;
  isWaiting_ = true;
  CheckInput();
  const ui::RequestLock request(nullptr, {.onLeft = [] { app::AppManager::instance()->HotReset(); }}, this);
  const std::string name(engine::Trim(m_InputPlayerName->text())), code = CodeIn(m_InputRecoveryCode->text());
  const auto onSuccess = request.Answer([this](const std::string&) {
    Decide([this] {
      MessageBox::Show(ClientText("TAKE_OVER_SUCCESS"), ClientText("TAKE_OVER_TITLE"), std::move(onSuccess_),
                       MessageBox::kFanfare);
    });
  });
  const auto onFailure = request.Refusal([this](CreateError error) {
    isWaiting_ = false;
    CheckInput();
    Error(error);
  });
  game_.work.CreatePlayer("", 0, RecoveryHash(name, code), onSuccess, onFailure, givesUpPlayer);
}

// Shows why the request has failed. The fields keep their text, so that the player can correct it.
void TakingOverAccount::Error(CreateError error) {
  if (error == CreateError::AnotherPlayerAlreadyCreated) return AskToGiveUp();
  MessageBox::Show(
      ClientText(error == CreateError::InvalidOrExpiredRecoveryCode ? "ERROR_INVALID_OR_EXPIRED_RECOVERY_CODE"
                                                                    : "ERROR_RECOVERY_CODE"),
      ClientText("TAKE_OVER_TITLE"), MessageBox::kWarning);
}

void TakingOverAccount::AskToGiveUp() {
  MessageBox::Parameter parameter = MessageBox::kWarning;
  parameter.textIdYes = "TITLE_TAKE_OVER";
  parameter.textIdNo = "SYSTEM_BUTTON_CANCEL";
  parameter.isFinal = true;
  MessageBox::ShowYesNo(ClientText("TAKE_OVER_GIVE_UP"), ClientText("TAKE_OVER_GIVE_UP_TITLE"),
                        framework::WhileAlive(*this, [this] { TakeOver(true); }), nullptr, parameter);
}

void TakingOverAccount::OnClickRecoveryCodeHelp() {
  app::HelpDesk(game_).ShowByPlacement(app::HelpDesk::Placement::TakeOverAccount);
}

void TakingOverAccount::OnCancel() {
  if (isWaiting_) return;
  if (m_InputRecoveryCode->text().empty()) return Decide(onFailure_);
  MessageBox::ShowYesNo(ClientText("TAKE_OVER_CANCEL"), ClientText("TAKE_OVER_TITLE"),
                        framework::WhileAlive(*this, [this] { Decide(onFailure_); }), nullptr);
}

void AddAccountTemplates(state::Game& game) {
  using enum ui::theme::ButtonStyle;
  ui::AddDialog<TakingOverAccount>(
      game, {.icon = ui::theme::Icon::Person}, [](TakingOverAccount& w, ui::DialogFrame& f) {
        f.AddTitle("TAKE_OVER_TITLE");
        f.AddText(0, "TAKE_OVER_MESSAGE");
        f.AddText(0, "TAKE_OVER_NAME", ui::theme::kSmallSize);
        w.m_InputPlayerName = f.AddInput();
        ui::theme::TakeName(*w.m_InputPlayerName);
        f.AddText(0, "TAKE_OVER_CODE", ui::theme::kSmallSize);
        w.m_InputRecoveryCode = f.AddInput();
        ui::theme::TakeCode(*w.m_InputRecoveryCode);
        f.AddWideButton("SYSTEM_BUTTON_HELP", ui::kFurther, [&w] { w.OnClickRecoveryCodeHelp(); });
        w.m_CancelButton = f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnCancel(); }).button;
        w.m_RecoveryCodeDecideButton =
            f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickRecoveryCode(); }).button;
      });
}

}  // namespace screens
