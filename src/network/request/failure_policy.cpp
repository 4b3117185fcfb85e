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
#include <random>

#include "network/request/base_request.h"
#include "network/request/hooks.h"
#include "network/request/network_error.h"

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

}  // namespace

void BaseRequest::OnFailure(const CallRef& call, ErrorInfo errorInfo) {
  if (CheckServerRequiredError(call, errorInfo)) return;
  // What the service expects is no error: on the sea there is no tile.
  if (framework::CallOr(call->options.onFailure, false, errorInfo)) return Forget(*call);
  const bool isChange = errorInfo.method != Method::Get;
  // Sent again, it might come through when the player has long done without.
  const bool isRefused = isChange && errorInfo.isRefusal() && (call->wait || !call->file.empty());
  if (isRefused) Forget(*call);
  isRefused || (isChange && errorInfo.isOfService() && call->IsWaitedFor())
      ? GiveUp(call, std::move(errorInfo))
      : RetryLater(call, errorInfo);
}

bool BaseRequest::CheckServerRequiredError(const CallRef& call, ErrorInfo& errorInfo) {
  const auto found = std::find_if(std::begin(kSessionErrors), std::end(kSessionErrors),
                                  [&](const SessionError& error) { return errorInfo.Is(error.code); });
  if (found == std::end(kSessionErrors)) return false;
  if (found->text != nullptr) errorInfo.message = ClientText(found->text);
  std::function<void()> callback = Tell(call, errorInfo);
  if (found->type == Type::Warning) callback = Retry(call);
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

// Nobody is asked: whoever waits may leave (app::LostConnection).
void BaseRequest::RetryLater(const CallRef& call, const ErrorInfo& errorInfo) {
  call->isOpen = true;
  const float pause = CalcBackoff(IsWaitedFor(*call) ? 0 : errorInfo.currentErrorCount);
  Log(errorInfo, fmt::format("again in {:.1f} seconds", pause));
  framework::ConnectionManager::instance()->ScheduleRetry(Retry(call), pause);
}

void BaseRequest::GiveUp(const CallRef& call, ErrorInfo errorInfo) {
  Log(errorInfo, "given up");
  if (!call->IsWaitedFor()) {
    const Wait::Notice notice = call->wait ? call->wait->notice : Wait::Notice();
    if (!notice.refused.empty()) Wait::onNews.Raise(notice.refused, notice.subject);
    return;
  }
  errorInfo.message = ClientText("ERROR_POST_PUT_DELETE");
  Show(errorInfo, Type::Error, Tell(call, errorInfo));
}

std::function<void()> BaseRequest::Retry(const CallRef& call) {
  return [self = shared_from_this(), call] {
    ++call->errorCount;
    call->isRepeated = true;
    self->Attempt(call);
  };
}

std::function<void()> BaseRequest::Tell(const CallRef& call, const ErrorInfo& errorInfo) {
  return [self = shared_from_this(), call, errorInfo] {
    framework::CallOr(call->options.onFailure, false, errorInfo);
  };
}

float BaseRequest::CalcBackoff(int retryCount) {
  static std::mt19937 random(std::random_device{}());
  const float spread = std::uniform_real_distribution<float>(0.7f, 1.2f)(random);
  return std::min(60.f, std::exp2(static_cast<float>(retryCount))) * BASE_BACKOFF * spread;
}

}  // namespace network
