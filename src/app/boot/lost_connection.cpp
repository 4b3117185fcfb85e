#include "app/boot/lost_connection.h"

#include "app/boot/app_manager.h"
#include "app/boot/full_disk.h"
#include "app/flow/sequence_manager.h"
#include "engine/scene/now.h"
#include "framework/connection/connection_manager.h"
#include "network/request/exchange.h"
#include "network/request/network_window.h"
#include "ui/dialogs/client_text.h"
#include "ui/logs/information_log_manager.h"
#include "ui/roots/back_key.h"
#include "ui/roots/waiting.h"

namespace app {

using framework::ConnectionManager;
using ui::ClientText;
using ui::UrgentMessageBox;

void LostConnection::OnUpdate() {
  constexpr double kPatience = 5, kPatienceWithScreen = 20;  // seconds until the game asks
  const double now = engine::RealTime();
  const ConnectionManager& connections = *ConnectionManager::instance();
  const bool isChanging = SequenceManager::instance()->isChanging();
  // Whether the game is waiting for the server, and not for something else, such as the store.
  const bool isAsked =
      network::Exchange::IsAnyWaitedFor() || connections.IsAsking() || connections.HasRetries();
  const bool isWaiting = isAsked && (isChanging || ui::Waiting::isAny());
  if (question_ && !isWaiting && !isChanging) question_->OnClickYes();  // closes the question
  if ((question_ || connections.isCut()) && now >= nextAttempt_) TryAgain(now);
  // Another window may have to be answered first, such as a ban, or the one in which the player pays.
  const bool isAnswering = question_ || network::NetworkWindow::instance()->showWindow() ||
                           ui::BackKey::instance()->hasIrregular();
  if (isAnswering || !isWaiting) freeSince_ = now;
  if (isAnswering || !isChanging) readySince_ = now;
  if (now - freeSince_ > kPatience) {
    AskAboutServer();
  } else if (now - readySince_ > kPatienceWithScreen) {
    Ask("ERROR_NOT_READY", "SYSTEM_BUTTON_WAIT");
  }
  Tell();
}

// Retries all requests. This is also done without a tap, so that the question closes and the walk continues
// as soon as the server is back.
void LostConnection::TryAgain(double now) {
  constexpr double kPause = 4, kPauseUnseen = 20;  // seconds between two retries
  nextAttempt_ = now + (question_ ? kPause : kPauseUnseen);
  ConnectionManager::instance()->RetryNow();
}

void LostConnection::Tell() {
  auto* log = ui::InformationLogManager::instance();
  if (log == nullptr || !log->object().activeInHierarchy()) return;  // the notice appears only on the map
  constexpr double kCalm = 3;  // seconds without a connection before the notice appears
  const double now = engine::RealTime();
  if (!ConnectionManager::instance()->isCut()) connectedAt_ = now;
  const bool isLost = now - connectedAt_ > (isTold_ ? 0 : kCalm);
  if (std::exchange(isTold_, isLost) == isLost) return;
  if (!isLost) return log->AddConnectionBack();
  log->AddLost("LOG_CONNECTION_LOST", [self = engine::Ref(*this)] { return self && self->isTold_; });
}

// A player who has paid or changed something must not think of doing so again.
void LostConnection::AskAboutServer() {
  using network::Wait;
  if (ui::Waiting::isAny(&Wait::isPaid)) return Ask("ERROR_PURCHASE_ON_ITS_WAY", "SYSTEM_BUTTON_WAIT");
  if (ui::Waiting::isAny(&Wait::mayBeLost)) return Ask("ERROR_NO_OUTCOME", "SYSTEM_BUTTON_WAIT");
  if (ui::Waiting::isAny(&Wait::hasWritten)) return Ask("ERROR_NOTHING_LOST", "SYSTEM_BUTTON_WAIT");
  Ask("ERROR_NO_ANSWER", "SYSTEM_BUTTON_RETRY");
}

void LostConnection::Ask(const char* question, const char* yes) {
  const bool hasWayBack = ui::Waiting::isAny() || SequenceManager::instance()->canTurnBack();
  UrgentMessageBox::Parameter look = UrgentMessageBox::kWarning;
  look.textIdYes = yes;
  look.textIdNo = hasWayBack ? "SYSTEM_BUTTON_BACK" : "SYSTEM_BUTTON_RETURN_TITLE";
  look.onBeginOpen = [this, opens = look.onBeginOpen](ui::AnyMessageBox& box) {
    opens(box);
    question_ = box;
  };
  // If the disk is full, the server on this machine may have failed for that reason.
  UrgentMessageBox::ShowYesNo(
      FullDisk::Text().value_or(ClientText(question)), ClientText("SYSTEM_DIALOG_ATTENTION"),
      [this] { TryAgain(engine::RealTime()); },
      [hasWayBack] {
        if (hasWayBack) return Leave();
        AppManager::instance()->HotReset();
      },
      look);
}

// Stops waiting and goes back. The requests continue in the background, and the player may repeat the action.
void LostConnection::Leave() {
  ui::Waiting::LeaveAll();
  SequenceManager::instance()->TurnBack();
}

}  // namespace app
