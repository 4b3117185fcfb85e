#include "app/boot/lost_connection.h"

#include "app/boot/app_manager.h"
#include "framework/connection/connection_manager.h"
#include "network/request/network_window.h"
#include "ui/dialogs/client_text.h"
#include "ui/logs/information_log_manager.h"
#include "ui/roots/back_key.h"

namespace app {

using framework::ConnectionManager;
using ui::ClientText;
using ui::MessageBox;

void LostConnection::OnUpdate() {
  constexpr double kPatience = 5;  // seconds
  const double now = engine::Engine::Current().clock().realtime;
  const ConnectionManager& connections = *ConnectionManager::instance();
  const bool isWaiting = connections.IsAsking() || connections.HasRetries();
  if (m_Question && !isWaiting) m_Question->OnClickYes();  // it has answered itself
  // The back key is locked while nothing goes on but what the game does by itself.
  const bool isHeld = isWaiting && !m_Question && ui::BackKey::instance()->isLocked();
  if (!isHeld) m_FreeSince = now;
  if (now - m_FreeSince > kPatience) Ask();
  Tell(now);
}

void LostConnection::Tell(double now) {
  constexpr double kAttempt = 2;  // seconds in which another attempt shows how it ends
  const bool isAsked = network::NetworkWindow::instance()->showWindow();  // nothing is tried again meanwhile
  if (ConnectionManager::instance()->HasRetries() || (m_IsLost && isAsked)) m_LostSince = now;
  const bool isLost = m_LostSince > 0 && now - m_LostSince < kAttempt;
  if (std::exchange(m_IsLost, isLost) == isLost) return;
  auto* log = ui::InformationLogManager::instance();
  if (log != nullptr) isLost ? log->AddConnectionLost() : log->AddConnectionBack();
}

void LostConnection::Ask() {
  MessageBox::Parameter parameter = MessageBox::WARNING_PARAMETER;
  parameter.textIdYes = "SYSTEM_BUTTON_RETRY";
  parameter.textIdNo = "SYSTEM_BUTTON_RETURN_TITLE";
  parameter.onBeginOpen = [this, opens = parameter.onBeginOpen](ui::AnyMessageBox& box) {
    opens(box);
    m_Question = box;
  };
  MessageBox::ShowYesNo(
      ClientText("ERROR_NO_ANSWER"), ClientText("SYSTEM_DIALOG_ATTENTION"),
      [] { ConnectionManager::instance()->RetryNow(); }, [] { AppManager::instance()->HotReset(); },
      parameter);
}

}  // namespace app
