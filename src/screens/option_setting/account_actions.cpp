#include "screens/option_setting/account_actions.h"

#include "app/analytics/analytics.h"
#include "app/boot/app_manager.h"
#include "app/resources/asset_bundle_manager.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "engine/canvas/toggle.h"
#include "engine/services/services.h"
#include "framework/connection/connection_manager.h"
#include "framework/location/gps_manager.h"
#include "framework/text/numbers.h"
#include "masterdata/tables/texts.h"
#include "network/request/network_error.h"
#include "network/services/players.h"
#include "save/account.h"
#include "state/game/player_work.h"
#include "state/game/session/profile.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/auto_close_message_box.h"
#include "ui/dialogs/full_download_window.h"
#include "ui/dialogs/message_box.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace screens {

using framework::WhileAlive;
using ui::ClientText;
using ui::FullDownloadWindow;
using ui::MessageBox;

namespace TextTag = ui::TextTag;

namespace {

constexpr std::size_t kPlayerIdLength = 36;

// Sets whether the game logs in when the player returns to it. While the account is being moved, it must not.
void LoginOnReturn(bool on) { app::AppManager::instance()->enableForegroundEvent = on; }
void AllowLogin() { LoginOnReturn(true); }

void Copy(const std::string& text, const char* doneId) {
  constexpr float kSeconds = 1.5f;
  engine::Services::Current().device->SetClipboard(text);
  ui::AutoCloseMessageBox::Show(ClientText(doneId), kSeconds);
}

auto Reflect(const state::GameWork& work) {
  return [&work](const network::records::Players::RecoveryCodeResponse& reply) {
    work.profile().recoveryCode = reply.code;
  };
}

}  // namespace

void AccountActions::OnStart() {
  m_RecoveryCodePage->onClosed = AllowLogin;
  m_MigrateConfirmToggle->onValueChanged.Add(
      [this](bool agrees) { m_MigrateConfirmButton->SetInteractable(agrees); });
  m_InputFieldPlayerId->onValueChanged.Add([this](const std::string& id) {
    m_MigratePlayerIdButton->SetInteractable(id.size() == kPlayerIdLength);
  });
  const auto* bundles = app::AssetBundleManager::instance();
  m_FullDownloadButton->object().SetActive(bundles != nullptr && bundles->HasMore());
  ShowState();
  answerListener_ = ui::Waiting::onAnswer.Add(*this, [this] { ShowState(); });
}

void AccountActions::ShowState() {
  const state::GameWork& work = m_Screen->game.work;
  m_TextPaidWalkStone->SetText(framework::GroupDigits(work.wallet().paidWalkStone()));
  m_TextFreeWalkStone->SetText(framework::GroupDigits(work.wallet().freeWalkStone()));
  const auto* player = work.playerWork();
  m_MigrateButton->object().SetActive(player != nullptr && player->predecessorMigrateEnabled() &&
                                      !player->predecessorMigrated);
  const std::string name = player != nullptr ? TextTag::Literal(player->nameOnServer()) : "";
  ui::ShowMarkedUp(*m_RecoveryCodeMessageText,
                   TextTag::ReplaceValue(ClientText("OPTION_RECOVERY_CODE_RESULT_MESSAGE"), name,
                                         work.profile().recoveryCode));
}

void AccountActions::OnDestroy() {
  ui::Waiting::onAnswer.Remove(answerListener_);
  FullDownloadWindow::DestroyInstance();
}

void AccountActions::OnClickCopyUserID() { Copy(m_Screen->game.save.account.userId, "OPTION_USER_ID_COPY"); }

// Offers a full download, which the loading screen does after a restart.
void AccountActions::OnClickFullDownload() {
  using State = FullDownloadWindow::State;
  const auto to = [](State state) { return [state] { FullDownloadWindow::instance()->SetState(state); }; };
  FullDownloadWindow::Show({.aboutYes =
                                [] {
                                  app::AppManager::instance()->loadAssetBundleAll = true;
                                  app::AppManager::instance()->HotReset();
                                },
                            .aboutNo = to(State::End),
                            .interruption = to(State::Interruption),
                            .restartYes = to(State::DLProgress),
                            .restartNo = to(State::End),
                            .close = to(State::End)},
                           State::ShowAbout);
}

// ---- The code for another device

void AccountActions::ShowRecoveryCode() {
  LoginOnReturn(false);
  std::make_shared<network::services::MyPlayer>()->GetRecoveryCode(
      m_Screen->Request({.onLeft = AllowLogin}).Answer(Reflect(m_Screen->game.work), [this](const auto&) {
        m_Screen->ActivatePage(*m_RecoveryCodePage);
      }));
}

void AccountActions::OnClickCopyRecoveryCode() {
  Copy(m_Screen->game.work.profile().recoveryCode, "OPTION_RECOVERY_CODE_COPIED");
}

void AccountActions::OnClickNewRecoveryCode() {
  const auto make = [this] {
    std::make_shared<network::services::MyPlayer>()->PostRecoveryCode(
        m_Screen->Request({.done = "LOG_LATE_RECOVERY_CODE"}).Answer(Reflect(m_Screen->game.work), [](auto&) {
        }));
  };
  MessageBox::ShowYesNo(ClientText("OPTION_RECOVERY_CODE_NEW_CONFIRM"), ClientText("OPTION_RECOVERY_CODE"),
                        WhileAlive(*this, make), nullptr, MessageBox::kWarning);
}

// ---- The earlier app

void AccountActions::OnClickMigrate() {
  m_MigrateConfirmToggle->Set(false);
  m_MigrateConfirmButton->SetInteractable(false);
  ui::ShowMarkedUp(*m_MigrateTermText, TermsOf(masterdata::TermsType::TermsOfService));
  m_Screen->ActivatePage(*m_MigrateConfirmPage);
}

std::string AccountActions::TermsOf(masterdata::TermsType type) const {
  const auto terms = m_Screen->game.tables.GetTerm(static_cast<int>(type));
  return terms.empty() ? ClientText("OPTION_ORVELMIGRATE_CONFIRM_NOTES")
                       : ui::LocalizeManager::instance()->GetLanguageText(*terms.front());
}

void AccountActions::OnClickMigrateConfirm() {
  m_InputFieldPlayerId->Set("");
  m_MigratePlayerIdButton->SetInteractable(false);
  m_Screen->ActivatePage(*m_MigrateIdPage);
  m_InputFieldPlayerId->Focus();
}

void AccountActions::OnClickMigratePlayerId() {
  migratePlayerId_ = m_InputFieldPlayerId->text();
  const auto request = m_Screen->Request();
  std::make_shared<network::services::MyPlayerPredecessorMigrate>()->Get(
      migratePlayerId_, request.Answer([this](const auto& found) {
        ui::ShowMarkedUp(
            *m_MigrateCheckText,
            TermsOf(masterdata::TermsType::PredecessorMigration) + "\n\n" +
                TextTag::ReplaceValue(ClientText("OPTION_ORVELMIGRATE_ACCOUNT_CHECK_MESSAGE"),
                                      TextTag::Literal(found.name), std::to_string(found.blockPercent)));
        m_Screen->ActivatePage(*m_MigrateCheckPage);
      }),
      request.Refusal([this](const std::string& code) { ShowIdFailure(code); }));
}

void AccountActions::ShowIdFailure(const std::string& code) {
  using namespace network::NetworkError;
  static const std::map<std::string, const char*> kTextIds = {
      {BAD_REQUEST_PREDECESSOR_MIGRATION_INVALID_PREDECESSOR_PLAYER_ID,
       "ERROR_ORVEL_MIGRATION_INVALID_ORVEL_PLAYER_ID"},
      {BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_NOT_FOUND,
       "ERROR_ORVEL_MIGRATION_ORVEL_PLAYER_NOT_FOUND"},
      {BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_ALREADY_MIGRATED,
       "ERROR_ORVEL_MIGRATION_ORVEL_PLAYER_ALREADY_MIGRATED"},
      {BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_BLOCK_PAINT_NOT_FOUND,
       "ERROR_ORVEL_MIGRATION_ORVEL_PLAYER_BLOCK_PAINT_NOT_FOUND"}};
  const auto known = kTextIds.find(code);
  const char* textId = known != kTextIds.end() ? known->second : "OPTION_ORVELMIGRATE_PLAYER_ID_ERROR";
  MessageBox::Show(TextTag::ReplaceValue(ClientText(textId), TextTag::Literal(migratePlayerId_)),
                   ClientText("OPTION_ORVELMIGRATE_FAILED_TITLE"),
                   WhileAlive(*this, [this] { m_InputFieldPlayerId->Focus(); }), MessageBox::kWarning);
}

void AccountActions::OnClickMigrateCheck() {
  LoginOnReturn(false);
  // If the player stops waiting, the game restarts and loads the result.
  const auto request = m_Screen->Request({.onLeft = [] { app::AppManager::instance()->HotReset(); }});
  std::make_shared<network::services::MyPlayerPredecessorMigrate>()->Post(
      migratePlayerId_,
      request.Answer(
          [&account = m_Screen->game.save.account](const auto& taken) {
            account.SetPredecessorMigrate(taken.playerId, taken.secretKey);
          },
          [this](const auto&) { EndMigration(); }),
      request.Refusal([] {
        MessageBox::Show(
            ClientText("OPTION_ORVELMIGRATE_ACCOUNT_RESULT_ERROR"),
            ClientText("OPTION_ORVELMIGRATE_FAILED_TITLE"), [] { LoginOnReturn(true); },
            MessageBox::kWarning);
      }));
}

// This device now has another player, so nothing more may be sent for the former one.
void AccountActions::EndMigration() {
  framework::ConnectionManager::instance()->Close();
  framework::GPSManager::instance()->SetPermission(false);
  app::Analytics::LogPredecessorMigration();
  MessageBox::Show(
      ClientText("OPTION_ORVELMIGRATE_ACCOUNT_RESULT_MESSAGE"),
      ClientText("OPTION_ORVELMIGRATE_PLAYER_ID_INPUT_TITLE"),
      [] {
        framework::GPSManager::instance()->SetPermission(true);
        app::AppManager::instance()->HotReset();
      },
      MessageBox::kPredecessorMigrateResult);
}

}  // namespace screens
