#include "network/request/exchange.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <charconv>

#include "engine/random/random.h"
#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "framework/records/required.h"
#include "network/request/base_request.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"
#include "network/request/outbox.h"
#include "network/request/request_header.h"

namespace network {
namespace {

using framework::ConnectionManager;

constexpr char kPlace[] = "x-location", kTime[] = "x-location-time", kAsked[] = "x-qmr-asked";

void TakeServerTime(const framework::Connector& reply) {
  const std::string text = reply.Header("X-SERVER-TIME");
  framework::TimeManager* clock = framework::TimeManager::instance();
  std::int64_t time = 0;
  if (clock != nullptr && std::from_chars(text.data(), text.data() + text.size(), time).ec == std::errc()) {
    clock->SetUnixTimeMillisecond(time);
  }
}

// By the clock that tells the player what can be done now. While the device slept, that one stood still, but
// not its receiver's.
std::string TimeOfAsking() {
  const framework::TimeManager* clock = framework::TimeManager::instance();
  const std::int64_t time = clock != nullptr ? clock->GetUnixTimeMillisecond() : 0;
  return std::to_string(std::max(time, framework::CallOr(hooks.location, Hooks::Location()).time));
}

KeptChange ChangeOf(const Order& order, const Wait::Notice& notice) {
  const framework::Headers location = RequestHeader::CreateLocationHeader();
  KeptChange change;
  change.id = order.options.id;
  change.thing = order.thing();
  change.path = order.path;
  change.signIn = hooks.account->signIn();
  change.method = static_cast<std::int32_t>(order.method);
  change.body = order.body.json;
  change.toSign = order.body.toSign;
  change.place = location.at(kPlace);
  change.time = location.at(kTime);
  change.asked = TimeOfAsking();
  change.done = notice.done;
  change.refused = notice.refused;
  change.subject = notice.subject;
  change.placeName = order.options.placeName;
  change.draft = order.options.draft;
  change.countsByItself = order.repeat == Repeat::KeptDeed;
  if (order.form.empty()) return change;
  const framework::FormDataFile& picture = order.form.front();
  change.field = picture.fieldName;
  change.fileName = picture.fileName;
  change.mimeType = picture.mimeType;
  change.picture = picture.data;
  return change;
}

// An earlier change may have given it another name since.
void Follow(Order& order, const KeptChange& change) {
  order.method = change.verb();
  order.path = change.path;
  order.body.json = change.body;
  order.body.toSign = change.toSign;
  order.options.id = change.id;
  if (!change.field.empty()) order.form = {{change.field, change.picture, change.fileName, change.mimeType}};
}

bool IsPoorReply(const std::exception& error) {
  return dynamic_cast<const framework::AbsentPart*>(&error) != nullptr ||
         dynamic_cast<const framework::JsonError*>(&error) != nullptr;
}

}  // namespace

// ---- All that are under way

std::vector<std::shared_ptr<Exchange>> Exchange::All() {
  std::erase_if(m_All, [](const auto& each) { return each.expired(); });
  std::vector<std::shared_ptr<Exchange>> all;
  for (const auto& each : m_All) all.push_back(each.lock());
  return all;
}

bool Exchange::IsAnyWaitedFor() {
  return std::ranges::any_of(All(), [](const auto& each) { return each->m_IsOpen && each->isWaitedFor(); });
}

bool Exchange::TakeUp(const std::shared_ptr<BaseRequest>& request, Order& order,
                      const std::shared_ptr<Wait>& wait) {
  for (const auto& left : All()) {
    if (!left->m_IsOpen || !left->isLeft() || !left->m_Order.AsksTheSameAs(order)) continue;
    const auto& kept = left->m_Order.change;
    const bool isNew =
        kept && (!Outbox::instance()->IsLastWord(*kept) || kept->IsWantedAgain(TimeOfAsking()));
    if (isNew) continue;
    left->m_Request = request;
    left->m_Order.read = std::move(order.read);
    left->m_Order.options.onFailure = std::move(order.options.onFailure);
    left->m_Wait = wait;
    left->m_ErrorCount = 0;
    ConnectionManager::instance()->RetryNow();
    return true;
  }
  return false;
}

// ---- The beginning

void Exchange::Begin(std::shared_ptr<BaseRequest> request, Order order) {
  const auto wait = Wait::Scope::Current();
  if (wait && order.isChange()) wait->hasWritten = true;
  const bool isResumed = order.change != nullptr;
  if (!isResumed && TakeUp(request, order, wait)) return;
  if (order.repeat != Repeat::Harmless && order.options.id.empty()) order.options.id = engine::RandomGuid();
  const auto exchange = std::make_shared<Exchange>(std::move(request), std::move(order), wait);
  exchange->m_IsRepeated = isResumed;
  if (exchange->m_Order.isKept()) exchange->Keep();
  m_All.push_back(exchange);
  exchange->Attempt();
}

void Exchange::Keep() {
  auto& outbox = *Outbox::instance();
  if (!m_Order.change) {
    m_Order.change = outbox.Keep(ChangeOf(m_Order, m_Wait ? m_Wait->notice : Wait::Notice()));
    for (const auto& earlier : All()) {
      if (earlier->m_Wait && earlier->m_Order.change && m_Order.change->Overtakes(*earlier->m_Order.change))
        earlier->m_Wait->hasWritten = false;
    }
  }
  m_Order.change->sender = weak_from_this();
  // What was said before goes first.
  if (!outbox.IsItsTurn(*m_Order.change)) ConnectionManager::instance()->RetryNow();
}

// ---- Attempts

void Exchange::Attempt() {
  m_IsOpen = true;
  auto& connections = *ConnectionManager::instance();
  const auto self = shared_from_this();
  if (m_Order.change && !Outbox::instance()->IsItsTurn(*m_Order.change))
    return connections.ScheduleRetry([self] { self->Attempt(); }, 0);
  framework::Headers own;
  if (m_Order.change) {
    Follow(m_Order, *m_Order.change);
    own = {
        {kPlace, m_Order.change->place}, {kTime, m_Order.change->time}, {kAsked, m_Order.change->askedAt()}};
    if (!m_Order.change->signIn.empty()) own["x-qmr-sign-in"] = m_Order.change->signIn;
  } else if (m_Order.isSigned) {
    own = RequestHeader::CreateLocationHeader();
  }
  const std::string url = m_Order.url();
  if (m_Order.isSigned)
    own = RequestHeader::SignedHeader(url, m_Order.body.toSign, m_Order.options.id, std::move(own));
  if (!m_Order.form.empty()) own["Content-Type"] = "multipart/form-data";
  connections.Send(
      {
          .method = m_Order.method,
          .url = url,
          // Others are not to learn who plays.
          .headers = m_Order.headers && !NetworkConfig::IsOurs(url) ? RequestHeader::CreateCommonHeader
                                                                    : m_Order.headers,
          .sendHeaders = std::move(own),
          .body = m_Order.body.json,
          .formData = m_Order.form,
          .cached = m_Order.cached,
          .onFinish = [self](Connector* connector) { self->OnFinish(connector); },
          .onError = [self](Connector* connector) { self->OnError(connector); },
          .cookie = m_Order.options.cookie,
          .session = m_Order.session,
      },
      m_Order.options.parallel);
}

// ---- Answers

void Exchange::OnFinish(Connector* connector) {
  m_IsOpen = false;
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
  if (m_Order.isSigned) ++m_Recognised;
  try {
    m_Order.read(connector);
  } catch (const std::exception& e) {
    spdlog::warn("{}: {}", m_Order.url(), e.what());
    engine::Analytics& reports = *engine::Services::Current().analytics;
    reports.ReportException("[NetworkClientError]:" + m_Order.url() + ":" + connector.errorText());
    reports.ReportException(e.what());
    // What the server has done stays done, whatever the game makes of its answer.
    if (!m_Order.isChange() || IsPoorReply(e)) {
      connector.RejectCachedFile();  // else the next request would get the same
      return Fail(BaseRequest::Error::Client, std::string("[クライアント]プログラムエラー:") + e.what(),
                  &connector);
    }
  }
  Settle();
  if (m_IsRepeated && m_Order.isChange()) onOldReply.Raise();
}

void Exchange::Settle() {
  if (m_Order.change) Outbox::instance()->Forget(std::exchange(m_Order.change, nullptr));
}

void Exchange::OnError(Connector* connector) {
  m_IsOpen = false;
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

}  // namespace network
