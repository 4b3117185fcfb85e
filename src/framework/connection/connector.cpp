#include "framework/connection/connector.h"

#include <spdlog/spdlog.h>

#include "engine/scene/engine.h"
#include "engine/scene/event.h"
#include "framework/connection/texture_handler.h"
#include "framework/objects/call.h"

namespace Fwk::Network {
namespace {

double Now() { return engine::Engine::Current().clock().realtime; }

constexpr double kRoomCheckTime = 2;  // seconds

struct {
  std::filesystem::path folder;
  double time = -kRoomCheckTime * 2;
} fullDisk;

struct MethodForm {
  const char* verb;
  std::unique_ptr<DownloadHandler> (*handler)(const Connector::Transfer&, WebRequestBridge&);
};

template <class Handler>
std::unique_ptr<DownloadHandler> Receive(const Connector::Transfer&, WebRequestBridge& bridge) {
  return std::make_unique<Handler>(bridge);
}
std::unique_ptr<DownloadHandler> ReceiveFile(const Connector::Transfer& transfer, WebRequestBridge&) {
  return std::make_unique<DownloadHandlerFile>(transfer.path);
}

MethodForm FormOfMethod(Connector::Method method) {
  using Method = Connector::Method;
  constexpr auto kBuffer = &Receive<DownloadHandlerMaybeCompressedBuffer>;
  constexpr auto kCacheable = &Receive<CacheableDownloadHandler>;
  switch (method) {
    case Method::Get:
      return {"GET", kBuffer};
    case Method::Post:
      return {"POST", kBuffer};
    case Method::Put:
      return {"PUT", kBuffer};
    case Method::Delete:
      return {"DELETE", kBuffer};
    case Method::Texture:
      return {"GET", &Receive<DownloadHandlerTexture>};
    case Method::File:
      return {"GET", &ReceiveFile};
    case Method::AssetBundle:
    case Method::CacheableGet:
      return {"GET", kCacheable};
    case Method::Max:
      break;
  }
  throw std::invalid_argument("not a transfer method");
}

}  // namespace

void Connector::ConnectWebRequest(Transfer transfer, Callback onFinish, Callback onError) {
  m_Method = transfer.method;
  m_Error = Error::None;
  m_TimeoutTime = transfer.timeout;
  m_OnFinish = std::move(onFinish);
  m_OnError = std::move(onError);

  const MethodForm form = FormOfMethod(transfer.method);
  m_WebRequest = std::make_unique<WebRequestBridge>(transfer.url);
  m_WebRequest->SetMethod(form.verb);
  m_WebRequest->downloadHandler = form.handler(transfer, *m_WebRequest);
  for (auto& [name, value] : transfer.headers) m_WebRequest->SetRequestHeader(name, std::move(value));
  if (transfer.body) m_WebRequest->SetUploadData(std::move(*transfer.body));
  Send();
}

void Connector::Send() {
  m_StartTime = Now();
  waitsForRoom_ = false;
  try {
    m_WebRequest->SendWebRequest();
  } catch (const std::exception& e) {
    spdlog::error("{}: {}", m_WebRequest->url(), e.what());  // ends by its time-out
  }
}

std::optional<std::filesystem::path> Connector::FullDisk() {
  if (Now() - fullDisk.time >= 2 * kRoomCheckTime) return std::nullopt;
  return fullDisk.folder;
}

bool Connector::Update() {
  if (!connecting()) return false;
  if (waitsForRoom_) {
    if (Now() - m_StartTime >= kRoomCheckTime) Send();
  } else if (m_WebRequest->isDone() && m_WebRequest->responseCode() == Mhttp::Plugin::kDiskFull) {
    waitsForRoom_ = true;
    m_StartTime = Now();
    fullDisk = {m_WebRequest->filepath().parent_path(), Now()};
  } else if (m_WebRequest->finished()) {
    Finish(m_WebRequest->isNetworkError() ? Error::Network : Error::None);
  } else if (m_TimeoutTime > 0 && Now() - m_StartTime >= m_TimeoutTime) {
    Finish(Error::Timeout);
  }
  return true;
}

void Connector::Cancel() {
  cancelled_ = true;
  if (!connecting() || finishing_) return;  // a callback that ends everything still reads its own reply
  m_WebRequest->Abort();
  m_WebRequest = nullptr;
  std::exchange(m_OnFinish, nullptr);
  std::exchange(m_OnError, nullptr);
}

void Connector::Finish(Error error) {
  finishing_ = true;
  cancelled_ = false;
  const Callback onFinish = std::exchange(m_OnFinish, nullptr), onError = std::exchange(m_OnError, nullptr);
  m_Error = error;
  const bool answered =
      engine::Try("request callback", [&] { Core::Call(error == Error::None ? onFinish : onError, this); });
  if (!answered && !cancelled_) {
    m_Error = Error::Fatal;
    engine::Try("request callback", [&] { Core::Call(onError, this); });
  }
  m_WebRequest = nullptr;
  finishing_ = false;
}

}  // namespace Fwk::Network
