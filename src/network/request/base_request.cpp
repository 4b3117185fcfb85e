#include "network/request/base_request.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/random/random.h"
#include "engine/render/picture.h"
#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "framework/records/required.h"
#include "network/request/envelope.h"
#include "network/request/network_config.h"
#include "network/request/network_error.h"
#include "network/request/request_header.h"

namespace network {
namespace {

using framework::ConnectionManager;
using framework::Connector;
using framework::Required;

void TakeServerTime(const Connector& reply) {
  const std::string text = reply.Header("X-SERVER-TIME");
  framework::TimeManager* clock = framework::TimeManager::instance();
  std::int64_t time = 0;
  if (clock != nullptr && std::from_chars(text.data(), text.data() + text.size(), time).ec == std::errc()) {
    clock->SetUnixTimeMillisecond(time);
  }
}

// Whatever the server left out stays as it was.
void ReadErrorReply(ErrorInfo& info, const std::string& body) {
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

BaseRequest::BaseRequest(std::string baseUri, std::string path)
    : headers(RequestHeader::CreateCommonHeader),
      m_BaseUri(std::move(baseUri)),
      m_Path(std::move(path)),
      m_Session(ConnectionManager::session()) {}

std::string BaseRequest::url() const {
  std::string url = m_BaseUri + m_Path;
  if (!m_Resource.empty()) url += "/" + m_Resource;
  if (!m_QueryParameter.empty()) url += "/?" + m_QueryParameter;
  return url;
}

void BaseRequest::Clear() {
  m_Resource.clear();
  m_Query.clear();
}

void BaseRequest::SetPaging(int limit, int offset) {
  m_QueryParameter = m_Query;
  if (limit < 1) return;
  if (!m_Query.empty()) m_QueryParameter += "&";
  m_QueryParameter += fmt::format("_limit={}&_offset={}", limit, offset);
}

void BaseRequest::CacheableGet(std::function<void(const std::string&)> read, SendOptions options) {
  Send({.method = Method::Get,
        .repeat = Repeat::Harmless,
        .read = [read = std::move(read)](Connector& connector) { read(connector.body()); },
        .options = std::move(options),
        .cached = true});
}

void BaseRequest::CacheableGetTexture(std::function<void(std::shared_ptr<engine::Texture>)> onSuccess,
                                      SendOptions options) {
  Send({.method = Method::Get,
        .repeat = Repeat::Harmless,
        .read =
            [onSuccess = std::move(onSuccess)](Connector& connector) {
              const std::string& bytes = connector.body();
              auto texture = engine::DecodePicture(
                  {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()}, connector.url());
              if (texture == nullptr) throw std::runtime_error("no picture");
              framework::Call(onSuccess, std::move(texture));
            },
        .options = std::move(options),
        .cached = true});
}

void BaseRequest::Send(Call call) {
  if (call.repeat != Repeat::Harmless && call.id.empty())
    call.id = call.options.id.empty() ? engine::RandomGuid() : call.options.id;
  SetPaging(call.options.limit, call.options.offset);
  call.url = url();
  if (call.wait == nullptr) call.wait = Wait::Scope::Current();
  if (call.wait && call.method != Method::Get) call.wait->hasWritten = true;
  if (TakeUp(call)) return;
  if (call.repeat == Repeat::Kept && call.file.empty()) Keep(call);
  const auto made = std::make_shared<Call>(std::move(call));
  m_Calls.push_back(made);
  if (Earlier(*made)) ConnectionManager::instance()->RetryNow();
  Attempt(made);
}

std::vector<BaseRequest::CallRef> BaseRequest::Calls() {
  std::erase_if(m_Calls, [](const auto& each) { return each.expired(); });
  std::vector<CallRef> calls;
  for (const auto& each : m_Calls) calls.push_back(each.lock());
  return calls;
}

bool BaseRequest::IsAnyWaitedFor() {
  return std::ranges::any_of(Calls(),
                             [](const CallRef& call) { return call->isOpen && call->IsWaitedFor(); });
}

bool BaseRequest::TakeUp(Call& call) {
  for (const CallRef& left : Calls()) {
    if (!left->isOpen || !left->wait || !left->wait->isLeft || !left->AsksTheSameAs(call)) continue;
    if (HasLater(*left)) continue;  // the player has had another word since
    left->read = [self = shared_from_this(), read = std::move(call.read)](Connector& reply) { read(reply); };
    call.options.thing = left->options.thing;
    left->options = std::move(call.options);
    left->errorCount = 0;
    left->wait = std::move(call.wait);
    ConnectionManager::instance()->RetryNow();
    return true;
  }
  return false;
}

void BaseRequest::Attempt(const CallRef& call) {
  call->isOpen = true;
  const auto self = shared_from_this();
  if (const CallRef earlier = Earlier(*call)) {
    earlier->afterwards.push_back([self, call] { self->Attempt(call); });
    return;
  }
  framework::Headers own;
  if (call->isSigned) {
    const auto& location = call->location;
    own = RequestHeader::SignedHeader(call->url, call->body.toSign, call->id,
                                      location.empty() ? RequestHeader::CreateLocationHeader() : location);
  }
  if (!call->form.empty()) own["Content-Type"] = "multipart/form-data";
  engine::Ref<ConnectionManager>(ConnectionManager::instance())
      ->Send({
                 .method = call->method,
                 .url = call->url,
                 // Others are not to learn who plays.
                 .headers = headers && !NetworkConfig::IsOurs(call->url) ? RequestHeader::CreateCommonHeader
                                                                         : headers,
                 .sendHeaders = std::move(own),
                 .body = call->body.json,
                 .formData = call->form,
                 .cached = call->cached,
                 .onFinish = [self, call](Connector* connector) { self->OnFinish(call, connector); },
                 .onError = [self, call](Connector* connector) { self->OnError(call, connector); },
                 .cookie = call->options.cookie,
                 .session = m_Session,
             },
             call->options.parallel);
}

void BaseRequest::OnFinish(const CallRef& call, Connector* connector) {
  call->isOpen = false;
  try {
    const int status = connector->status();
    TakeServerTime(*connector);
    switch (status / 100) {
      case 2:
        call->read(*connector);
        Forget(*call, connector->body());
        if (call->isRepeated && call->method != Method::Get) onOldReply.Raise();
        break;
      case 4:
        Fail(call, status, "[サーバー]400番台エラー", connector);
        break;
      case 5:
        Fail(call, status, "[サーバー]500番台エラー", connector);
        break;
      default:
        Fail(call, status, "[サーバー]不明エラー", connector);
    }
  } catch (const std::exception& e) {
    spdlog::warn("{}: {}", call->url, e.what());
    connector->RejectCachedFile();  // else the next request would get the same
    engine::Analytics& reports = *engine::Services::Current().analytics;
    reports.ReportException("[NetworkClientError]:" + call->url + ":" + connector->errorText());
    reports.ReportException(e.what());
    Fail(call, Error::Client, std::string("[クライアント]プログラムエラー:") + e.what(), connector);
  }
}

void BaseRequest::OnError(const CallRef& call, Connector* connector) {
  call->isOpen = false;
  const Connector::Error error = connector != nullptr ? connector->error() : Connector::Error::Fatal;
  const std::string text = connector != nullptr ? connector->errorText() : "never started";
  if (error == Connector::Error::Timeout) {
    Fail(call, Error::Timeout, "[クライアント]通信タイムアウトエラー", connector);
  } else if (error == Connector::Error::Network) {
    Fail(call, Error::Network, "[クライアント]通信エラー:" + text, connector);
  } else {
    Fail(call, Error::Fatal, "[クライアント]謎エラー:" + text, connector);
  }
}

void BaseRequest::Fail(const CallRef& call, int status, std::string debugText, Connector* connector) {
  ErrorInfo info(call->url, call->method, status);
  info.debugText = std::move(debugText);
  info.currentErrorCount = call->errorCount;
  if (status < Error::Status) {
    if (call->isSigned) {
      ReadErrorReply(info, connector->body());
    } else {
      info.debugMessage = connector->body();
    }
  }
  OnFailure(call, std::move(info));
}

}  // namespace network
