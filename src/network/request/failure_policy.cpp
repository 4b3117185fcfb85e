// What becomes of a failed request:
//   a state of the whole session        → its dialog
//   the service claims the error        → nothing more
//   the game's service refuses a change → it ends, with a dialog that leads back to the title; whoever
//                                         doesn't wait for it any longer reads a notice
//   it doesn't know who asks            → the same dialog, where a player waits; the change stays
//   otherwise                           → it is repeated until it succeeds
#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <random>

#include "engine/files/full_folders.h"
#include "framework/records/required.h"
#include "network/request/base_request.h"
#include "network/request/envelope.h"
#include "network/request/hooks.h"
#include "network/request/network_error.h"
#include "network/request/outbox.h"

namespace network {
namespace {

using Type = NetworkWindow::Type;

struct SessionError {
  const char* code;
  Type type;
  const char* text;  // none: the server's own message
};
constexpr SessionError kSessionErrors[] = {
    {NetworkError::MAINTENANCE, Type::Maintenance, nullptr},
    {NetworkError::ACCESS_DENY_BAN_PLAYER, Type::Ban, nullptr},
    {NetworkError::ACCESS_DENY_FROZEN_PLAYER, Type::Ban, nullptr},
    {NetworkError::ACCESS_DENY_WARNING_PLAYER, Type::Warning, nullptr},
    {NetworkError::ACCESS_DENY_ENDPOINT_UPGRADED, Type::ServerUpgraded, "SYSTEM_ENDPOINT_UPGRADED"},
    {NetworkError::UNAUTHORIZED_PLAYER_SESSION_REVOKED, Type::RefreshSession,
     "ERROR_UNAUTHORIZED_PLAYER_SESSION_REVOKED"},
};

void Show(const ErrorInfo& errorInfo, Type type, std::function<void()> callback) {
  if (NetworkWindow* window = NetworkWindow::instance()) window->Entry(errorInfo, type, std::move(callback));
}

void Log(const ErrorInfo& errorInfo, const std::string& outcome) {
  spdlog::info("{} {} failed with {}: {}", NameOf(errorInfo.method), errorInfo.url, errorInfo.code, outcome);
}

// Whatever the server left out stays as it was.
void ReadErrorReply(ErrorInfo& info, const std::string& body) {
  using framework::Required;
  try {
    const auto reply = Required(framework::Json<records::Responses::ErrorResponse>::Deserialize(body));
    info.code = std::to_string(Required(reply.meta).errorCode);
    info.message = Required(reply.data).message;
    info.debugMessage = Required(reply.meta).errorMessage;
  } catch (const std::exception&) {
    info.debugMessage = body;
  }
  if (info.status == NetworkError::STATUS_TOO_MANY_REQUESTS)  // said before it was read
    info.code = std::to_string(info.status + NetworkError::NETWORK_ERROR_BASE);
  if (info.status == NetworkError::STATUS_GONE) {
    info.code = NetworkError::ACCESS_DENY_ENDPOINT_UPGRADED;
    info.debugMessage.clear();
  }
}

}  // namespace

void Exchange::Fail(int status, std::string debugText, Connector* connector) {
  ErrorInfo info(m_Order.url(), m_Order.method, status);
  info.debugText = std::move(debugText);
  info.currentErrorCount = m_ErrorCount;
  if (status < BaseRequest::Error::Status) {
    if (m_Order.isSigned) {
      ReadErrorReply(info, connector->body());
    } else {
      info.debugMessage = connector->body();
    }
  }
  // That of a server on this machine, which names the folder.
  if (status == NetworkError::STATUS_INSUFFICIENT_STORAGE &&
      std::filesystem::path(info.message).is_absolute())
    engine::FullFolders::Report(info.message);
  OnFailure(std::move(info));
}

void Exchange::OnFailure(ErrorInfo errorInfo) {
  if (CheckServerRequiredError(errorInfo)) return;
  // What the service expects is no error: on the sea there is no tile. One that fails at it has heard of it.
  bool isClaimed = true;
  engine::Try("failure callback",
              [&] { isClaimed = framework::CallOr(m_Order.options.onFailure, false, errorInfo); });
  if (isClaimed) return isWaitedFor() ? Settle() : Refuse(errorInfo);
  // Sent again, it might come through when the player has long done without.
  const bool isWish = m_Order.isChange() && (m_Wait || m_Order.change);
  const bool isRefused = isWish && IsRefusal(errorInfo);
  if (isRefused) Refuse(errorInfo);
  isRefused || (isWish && errorInfo.isOfService() && isWaitedFor()) ? GiveUp(std::move(errorInfo))
                                                                    : RetryLater(errorInfo);
}

bool Exchange::CheckServerRequiredError(ErrorInfo& errorInfo) {
  const auto found = std::find_if(std::begin(kSessionErrors), std::end(kSessionErrors),
                                  [&](const SessionError& error) { return errorInfo.Is(error.code); });
  if (found == std::end(kSessionErrors)) return false;
  if (found->text != nullptr) errorInfo.message = ClientText(found->text);
  std::function<void()> callback = Tell(errorInfo);
  if (found->type == Type::Warning) callback = Retry();
  if (found->type == Type::RefreshSession) {
    callback = [tell = std::move(callback)] {
      hooks.account->LosePlayer();
      tell();
    };
  }
  Log(errorInfo, "the session can't go on as it was");
  Show(errorInfo, found->type, std::move(callback));
  return true;
}

// Also where the server recognises the player in everything else: this signature will never do.
bool Exchange::IsRefusal(const ErrorInfo& errorInfo) {
  if (!errorInfo.Is(NetworkError::NOT_FOUND_PLAYER)) return errorInfo.isRefusal();
  if (!m_Unrecognised) m_Unrecognised = m_Recognised;
  return m_Recognised > *m_Unrecognised;
}

void Exchange::Refuse(const ErrorInfo& errorInfo) {
  if (m_Order.change) Outbox::instance()->Refuse(std::exchange(m_Order.change, nullptr), errorInfo.message);
}

// Nobody is asked: whoever waits may leave (app::LostConnection).
void Exchange::RetryLater(const ErrorInfo& errorInfo) {
  constexpr int kStuck = 5;  // times that the service has failed at it, while it may answer everything else
  m_IsOpen = true;
  m_ServerErrors += errorInfo.status == NetworkError::STATUS_INTERNAL_SERVER_ERROR;
  if (m_Order.change && m_ServerErrors >= kStuck) Outbox::instance()->SetStuck(*m_Order.change);
  const float pause = BaseRequest::CalcBackoff(isWaitedFor() ? 0 : errorInfo.currentErrorCount);
  Log(errorInfo, fmt::format("again in {:.1f} seconds", pause));
  framework::ConnectionManager::instance()->ScheduleRetry(Retry(), pause);
}

void Exchange::GiveUp(ErrorInfo errorInfo) {
  Log(errorInfo, "given up");
  if (!isWaitedFor()) {
    const Wait::Notice notice = m_Wait && m_Wait->hasWritten ? m_Wait->notice : Wait::Notice();
    if (!notice.refused.empty()) Wait::onNews.Raise(notice.refused, notice.subject);
    return;
  }
  errorInfo.message = ClientText("ERROR_POST_PUT_DELETE");
  Show(errorInfo, Type::Error, Tell(errorInfo));
}

std::function<void()> Exchange::Retry() {
  return [self = shared_from_this()] {
    ++self->m_ErrorCount;
    self->m_IsRepeated = true;
    self->Attempt();
  };
}

std::function<void()> Exchange::Tell(const ErrorInfo& errorInfo) {
  return [self = shared_from_this(), errorInfo] {
    framework::CallOr(self->m_Order.options.onFailure, false, errorInfo);
  };
}

float BaseRequest::CalcBackoff(int retryCount) {
  static std::mt19937 random(std::random_device{}());
  const float spread = std::uniform_real_distribution<float>(0.7f, 1.2f)(random);
  return std::min(60.f, std::exp2(static_cast<float>(retryCount))) * BASE_BACKOFF * spread;
}

}  // namespace network
