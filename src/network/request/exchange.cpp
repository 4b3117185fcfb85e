#include "network/request/exchange.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <charconv>
#include <filesystem>

#include "engine/files/full_folders.h"
#include "engine/random/random.h"
#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "framework/records/required.h"
#include "network/request/base_request.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"
#include "network/request/network_error.h"
#include "network/request/outbox.h"
#include "network/request/request_header.h"

namespace network {
namespace {

using framework::ConnectionManager;

using Type = NetworkWindow::Type;

// Errors that stop every request of a session.
struct SessionError {
  const char* code;
  Type type;
  const char* text;  // null: the server's own message
};
constexpr SessionError kSessionErrors[] = {
    {NetworkError::MAINTENANCE, Type::Maintenance, nullptr},
    {NetworkError::BAD_REQUEST_LAST_LOGIN_UUID, Type::Error, nullptr},
    {NetworkError::ACCESS_DENY_BAN_PLAYER, Type::Ban, nullptr},
    {NetworkError::ACCESS_DENY_FROZEN_PLAYER, Type::Ban, nullptr},
    {NetworkError::ACCESS_DENY_WARNING_PLAYER, Type::Warning, nullptr},
    {NetworkError::ACCESS_DENY_ENDPOINT_UPGRADED, Type::ServerUpgraded, "SYSTEM_ENDPOINT_UPGRADED"},
    {NetworkError::UNAUTHORIZED_PLAYER_SESSION_REVOKED, Type::RefreshSession,
     "ERROR_UNAUTHORIZED_PLAYER_SESSION_REVOKED"},
};

void Show(const ErrorInfo& errorInfo, Type type, std::function<void()> callback) {
  NetworkWindow::instance()->Entry(errorInfo, type, std::move(callback));
}

void Log(const ErrorInfo& errorInfo, const std::string& outcome) {
  spdlog::info("{} {} failed with {}: {}", NameOf(errorInfo.method), errorInfo.url, errorInfo.code, outcome);
}

constexpr char kPlace[] = "x-location", kTime[] = "x-location-time", kAsked[] = "x-qmr-asked";

void TakeServerTime(const framework::Connector& reply) {
  const std::string text = reply.Header("X-SERVER-TIME");
  std::int64_t time = 0;
  if (std::from_chars(text.data(), text.data() + text.size(), time).ec == std::errc())
    framework::TimeManager::instance()->SetUnixTimeMillisecond(time);
}

// Returns the time of a change for the server, in Unix milliseconds. The game's clock stands still while the
// device sleeps, so the time of the last position counts if it is later.
std::string TimeOfAsking() {
  return std::to_string(
      std::max(framework::TimeManager::instance()->GetUnixTimeMillisecond(), hooks.location().time));
}

KeptChange ChangeOf(const Order& order, const Wait::Notice& notice) {
  const framework::Headers location = RequestHeader::CreateLocationHeader();
  const auto picture = order.form.empty() ? framework::FormDataFile() : order.form.front();
  return {.id = order.options.id,
          .thing = order.thing(),
          .path = order.path,
          .signIn = hooks.account->signIn(),
          .method = static_cast<std::int32_t>(order.method),
          .body = order.body.json,
          .toSign = order.body.toSign,
          .place = location.at(kPlace),
          .time = location.at(kTime),
          .asked = TimeOfAsking(),
          .done = notice.done,
          .refused = notice.refused,
          .subject = notice.subject,
          .field = picture.fieldName,
          .fileName = picture.fileName,
          .mimeType = picture.mimeType,
          .placeName = order.options.placeName,
          .draft = order.options.draft,
          .countsByItself = order.repeat == Repeat::KeptDeed,
          .picture = picture.data};
}

bool IsPoorReply(const std::exception& error) {
  return dynamic_cast<const framework::AbsentPart*>(&error) != nullptr ||
         dynamic_cast<const framework::JsonError*>(&error) != nullptr;
}

}  // namespace

// ---- All running exchanges

std::vector<std::shared_ptr<Exchange>> Exchange::All() {
  std::erase_if(all_, [](const auto& each) { return each.expired(); });
  std::vector<std::shared_ptr<Exchange>> all;
  for (const auto& each : all_) all.push_back(each.lock());
  return all;
}

bool Exchange::IsAnyWaitedFor() {
  return std::ranges::any_of(All(), [](const auto& each) { return each->isOpen_ && each->isWaitedFor(); });
}

bool Exchange::TakeUp(const std::shared_ptr<BaseRequest>& request, Order& order,
                      const std::shared_ptr<Wait>& wait) {
  for (const auto& left : All()) {
    if (!left->isOpen_ || !left->isLeft() || !left->order_.AsksTheSameAs(order)) continue;
    const auto& kept = left->order_.change;
    const bool isNew =
        kept && (!Outbox::instance()->IsLastWord(*kept) || kept->IsWantedAgain(TimeOfAsking()));
    if (isNew) continue;
    left->request_ = request;
    left->order_.read = std::move(order.read);
    left->order_.options.onFailure = std::move(order.options.onFailure);
    left->wait_ = wait;
    left->errorCount_ = 0;
    ConnectionManager::instance()->RetryNow();
    return true;
  }
  return false;
}

// ---- Start

void Exchange::Begin(std::shared_ptr<BaseRequest> request, Order order) {
  const auto wait = Wait::Scope::Current();
  if (wait && order.isChange()) {
    wait->hasWritten = true;
    wait->mayBeLost |= !order.isKept();
  }
  const bool isResumed = order.change != nullptr;
  if (!isResumed && TakeUp(request, order, wait)) return;
  if (order.repeat != Repeat::Harmless && order.options.id.empty()) order.options.id = engine::RandomGuid();
  const auto exchange = std::make_shared<Exchange>(std::move(request), std::move(order), wait);
  exchange->isRepeated_ = isResumed;
  if (exchange->order_.isKept()) exchange->Keep();
  all_.push_back(exchange);
  exchange->Attempt();
}

void Exchange::Keep() {
  auto& outbox = *Outbox::instance();
  if (!order_.change) order_.change = outbox.Keep(ChangeOf(order_, wait_ ? wait_->notice : Wait::Notice()));
  for (const auto& earlier : All()) {
    if (earlier->wait_ && earlier->order_.change && order_.change->Overtakes(*earlier->order_.change))
      earlier->wait_->hasWritten = false;
  }
  order_.change->sender = weak_from_this();
  // This change has to wait for earlier ones of the same thing, so those are retried immediately.
  if (!outbox.IsItsTurn(*order_.change)) ConnectionManager::instance()->RetryNow();
}

// ---- Attempts

void Exchange::Attempt() {
  isOpen_ = true;
  auto& connections = *ConnectionManager::instance();
  const auto self = shared_from_this();
  framework::Headers own;
  if (order_.change) {
    const Outbox& outbox = *Outbox::instance();
    if (!outbox.Find(order_.change->id)) return;  // the change was refused while it waited for its turn
    if (!outbox.IsItsTurn(*order_.change)) return connections.ScheduleRetry([self] { self->Attempt(); }, 0);
    own = {{kPlace, order_.change->place}, {kTime, order_.change->time}, {kAsked, order_.change->askedAt()}};
    if (!order_.change->signIn.empty()) own["x-qmr-sign-in"] = order_.change->signIn;
  } else if (order_.isSigned) {
    own = RequestHeader::CreateLocationHeader();
  }
  const std::string url = order_.url();
  if (order_.isSigned)
    own = RequestHeader::SignedHeader(url, order_.body.toSign, order_.options.id, std::move(own));
  if (!order_.form.empty()) own["Content-Type"] = "multipart/form-data";
  connections.Send(
      {
          .method = order_.method,
          .url = url,
          // Other servers must not learn who the player is.
          .headers = order_.headers && !NetworkConfig::IsOurs(url) ? RequestHeader::CreateCommonHeader
                                                                   : order_.headers,
          .sendHeaders = std::move(own),
          .body = order_.body.json,
          .formData = order_.form,
          .cached = order_.cached,
          .onFinish = [self](Connector* connector) { self->OnFinish(connector); },
          .onError = [self](Connector* connector) { self->OnError(connector); },
          .cookie = order_.options.cookie,
          .session = order_.session,
      },
      order_.options.parallel);
}

// ---- Answers

void Exchange::OnFinish(Connector* connector) {
  isOpen_ = false;
  TakeServerTime(*connector);
  const int status = connector->status();
  switch (status / 100) {
    case 2:
      return OnAnswer(*connector);
    case 4:
      return Fail(status, "[サーバー]400番台エラー", connector);
    case 5:
      return Fail(status, "[サーバー]500番台エラー", connector);
    default:
      return Fail(status, "[サーバー]不明エラー", connector);
  }
}

void Exchange::OnAnswer(Connector& connector) {
  try {
    order_.read(connector);
  } catch (const std::exception& e) {
    spdlog::warn("{}: {}", order_.url(), e.what());
    engine::Analytics& reports = *engine::Services::Current().analytics;
    reports.ReportException("[NetworkClientError]:" + order_.url() + ":" + connector.errorText());
    reports.ReportException(e.what());
    // A change counts as done even if the game can't process the answer, because the server has applied it.
    if (!order_.isChange() || IsPoorReply(e)) {
      connector.RejectCachedFile();  // the next request must not get the same file
      return Fail(BaseRequest::Error::Client, std::string("[クライアント]プログラムエラー:") + e.what(),
                  &connector);
    }
  }
  Settle();
  if (isRepeated_ && order_.isChange()) onOldReply.Raise();
}

void Exchange::Settle() {
  if (order_.change) Outbox::instance()->Forget(std::exchange(order_.change, nullptr));
}

void Exchange::OnError(Connector* connector) {
  isOpen_ = false;
  const Connector::Error error = connector != nullptr ? connector->error() : Connector::Error::Fatal;
  const std::string text = connector != nullptr ? connector->errorText() : "never started";
  if (error == Connector::Error::Timeout) {
    Fail(BaseRequest::Error::Timeout, "[クライアント]通信タイムアウトエラー", connector);
  } else if (error == Connector::Error::Network) {
    Fail(BaseRequest::Error::Network, "[クライアント]通信エラー:" + text, connector);
  } else {
    Fail(BaseRequest::Error::Fatal, "[クライアント]謎エラー:" + text, connector);
  }
}

// ---- Failures

void Exchange::Fail(int status, std::string debugText, Connector* connector) {
  ErrorInfo info(order_.url(), order_.method, status);
  info.debugText = std::move(debugText);
  info.currentErrorCount = errorCount_;
  if (status < BaseRequest::Error::Status) {
    if (order_.isSigned) {
      info.ReadReply(connector->body());
    } else {
      info.debugMessage = connector->body();
    }
  }
  // A local server may have run out of disk space. Its message is then the path of the folder.
  if (status == NetworkError::STATUS_INSUFFICIENT_STORAGE &&
      std::filesystem::path(info.message).is_absolute())
    engine::FullFolders::Report(info.message);
  OnFailure(std::move(info));
}

void Exchange::OnFailure(ErrorInfo errorInfo) {
  if (CheckServerRequiredError(errorInfo)) return;
  // A failure that the service expects isn't an error: there is no tile at sea, for example. An exception in
  // the callback also counts as handled.
  bool isClaimed = true;
  engine::Try("failure callback",
              [&] { isClaimed = framework::CallOr(order_.options.onFailure, false, errorInfo); });
  if (isClaimed) return isWaitedFor() ? Settle() : Refuse(errorInfo);
  // A refused change isn't sent again: it might succeed long after the player has given it up.
  const bool isWish = order_.isChange() && (wait_ || order_.change);
  const bool isRefused = isWish && errorInfo.isRefusal();
  const bool isAskerUnknown = isWish && isWaitedFor() && errorInfo.isOfService();
  if (!isRefused && !isAskerUnknown) return RetryLater(errorInfo);
  if (isRefused) Refuse(errorInfo);
  GiveUp(std::move(errorInfo));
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
      hooks.account->RevokePlayerSecret();
      tell();
    };
  }
  Log(errorInfo, "the session can't go on as it was");
  Show(errorInfo, found->type, std::move(callback));
  return true;
}

void Exchange::Refuse(const ErrorInfo& errorInfo) {
  if (order_.change) Outbox::instance()->Refuse(std::exchange(order_.change, nullptr), errorInfo.message);
}

// Retries without asking. If the player waits long, app::LostConnection asks whether to go on.
void Exchange::RetryLater(const ErrorInfo& errorInfo) {
  isOpen_ = true;
  const float pause = BaseRequest::CalcBackoff(isWaitedFor() ? 0 : errorCount_);
  Log(errorInfo, fmt::format("again in {:.1f} seconds", pause));
  ConnectionManager::instance()->ScheduleRetry(Retry(), pause);
}

void Exchange::GiveUp(ErrorInfo errorInfo) {
  Log(errorInfo, "given up");
  if (isWaitedFor()) {
    errorInfo.message = ClientText("ERROR_POST_PUT_DELETE");
    Show(errorInfo, Type::Error, Tell(errorInfo));
  } else if (wait_ && wait_->hasWritten && !wait_->notice.refused.empty()) {
    Wait::onNews.Raise(wait_->notice.refused, wait_->notice.subject);
  }
}

std::function<void()> Exchange::Retry() {
  return [self = shared_from_this()] {
    ++self->errorCount_;
    self->isRepeated_ = true;
    self->Attempt();
  };
}

std::function<void()> Exchange::Tell(const ErrorInfo& errorInfo) {
  return [self = shared_from_this(), errorInfo] {
    framework::CallOr(self->order_.options.onFailure, false, errorInfo);
  };
}

}  // namespace network
