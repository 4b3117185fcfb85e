#include "framework/connection/connection_manager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/engine.h"
#include "framework/http/client.h"
#include "framework/objects/call.h"

namespace Fwk::Network {
namespace {

using RequestMethod = ConnectionManager::Request::Method;

// The two lists of methods agree but for the form, which travels as a post.
Connector::Method ConnectorMethod(RequestMethod method) {
  return method == RequestMethod::FormData ? Connector::Method::Post : static_cast<Connector::Method>(method);
}

}  // namespace

Headers ConnectionManager::Request::GetHeaders() const {
  std::optional<Headers> made = headers ? headers(cookie) : std::nullopt;
  if (!made) return {};
  for (const auto& [name, value] : sendHeaders) (*made)[name] = value;
  return std::move(*made);
}

void ConnectionManager::Enqueue(RequestMethod method, Request request, Parallels parallel) {
  Enqueue(method, std::move(request), QueueOf(parallel));
}

void ConnectionManager::Enqueue(RequestMethod method, Request request, Queue& queue) {
  if (!isOpen() || request.session.value_or(m_Session) != m_Session) return;
  request.method = method;
  if (method != RequestMethod::File) request.timeout = m_TimeoutTime;
  queue.push_back(std::make_shared<const Request>(std::move(request)));
  if (CurrentRequestCount() > 0) m_OnConnection.Raise(true);
}

ConnectionManager::Queue& ConnectionManager::QueueOf(Parallels parallel) {
  switch (parallel) {
    case Parallels::Immediate:
      return m_RequestQueueImmediate;
    case Parallels::None:
      return m_RequestQueue;
    case Parallels::P0:
      return m_RequestQueueParallel[0];
    case Parallels::P1:
      return m_RequestQueueParallel[1];
    case Parallels::Max:
      break;
  }
  throw std::invalid_argument("not a request queue");
}

void ConnectionManager::OnUpdate() {
  Mhttp::Client::Update();
  if (!isOpen()) return;
  UpdateImmediate();
  if (m_ConnectorForce.Update() || StartNext(m_RequestQueueForce, m_ConnectorForce)) {
    PollLanesAndMain();
    return;
  }
  for (std::size_t lane = 0; lane < m_ConnectorParallel.size(); ++lane) {
    for (Connector& connector : m_ConnectorParallel[lane]) {
      if (!connector.Update()) StartNext(m_RequestQueueParallel[lane], connector);
    }
  }
  if (!m_Connector.Update()) StartNext(m_RequestQueue, m_Connector);
  UpdateRetries();
}

void ConnectionManager::UpdateImmediate() {
  for (std::size_t i = m_ConnectorImmediate.size(); i-- > 0;) {
    m_ConnectorImmediate[i]->Update();
    if (m_ConnectorImmediate[i]->connecting()) continue;
    m_ConnectorImmediatePool.push_back(std::move(m_ConnectorImmediate[i]));
    m_ConnectorImmediate.erase(m_ConnectorImmediate.begin() + static_cast<std::ptrdiff_t>(i));
  }
  while (!m_RequestQueueImmediate.empty()) {
    if (m_ConnectorImmediatePool.empty()) m_ConnectorImmediatePool.push_back(std::make_unique<Connector>());
    m_ConnectorImmediate.push_back(std::move(m_ConnectorImmediatePool.back()));
    m_ConnectorImmediatePool.pop_back();
    StartNext(m_RequestQueueImmediate, *m_ConnectorImmediate.back());
  }
}

void ConnectionManager::PollLanesAndMain() {
  for (auto& lane : m_ConnectorParallel) {
    for (Connector& connector : lane) connector.Update();
  }
  m_Connector.Update();
}

// From the last to the first, so that what a retry schedules waits for the next frame.
void ConnectionManager::UpdateRetries() {
  const double now = engine::Engine::Current().clock().realtime;
  for (std::size_t i = m_RetryScheduler.size(); i-- > 0;) {
    if (i >= m_RetryScheduler.size() || m_RetryScheduler[i].invokeAt > now) continue;
    const Retry due = std::move(m_RetryScheduler[i]);
    m_RetryScheduler.erase(m_RetryScheduler.begin() + static_cast<std::ptrdiff_t>(i));
    engine::Try("retry", [&] { Core::Call(due.onRetry); });
  }
}

bool ConnectionManager::StartNext(Queue& queue, Connector& connector) {
  if (queue.empty()) return false;
  const std::shared_ptr<const Request> request = std::move(queue.front());
  queue.pop_front();
  // Headers and forms are made only now, and may fail.
  if (!engine::Try("request " + request->url, [&] { RequestConnect(request, connector); })) Fail(*request);
  return true;
}

void ConnectionManager::RequestConnect(const std::shared_ptr<const Request>& request, Connector& connector) {
  std::optional<std::string> body;
  if (request->formData != nullptr) body = request->formData->ToByte();
  if (!request->bodyString.empty()) body = request->bodyString;
  connector.ConnectWebRequest(
      {
          .method = ConnectorMethod(request->method),
          .url = request->url,
          .headers = request->GetHeaders(),
          .body = std::move(body),
          .path = request->path,
          .timeout = request->method == RequestMethod::CacheableGet ? m_TimeoutTime : request->timeout,
      },
      [this, request](Connector* c) {
        Core::Call(request->onFinish, c);
        EndCheck();
      },
      [this, request](Connector* c) {
        Core::Call(request->onError, c);
        EndCheck();
      });
}

// Tells a request that it will never start.
void ConnectionManager::Fail(const Request& request) {
  engine::Try("request callback", [&] { Core::Call(request.onError, nullptr); });
  EndCheck();
}

void ConnectionManager::EndCheck() {
  if (CurrentRequestCount() == 0) m_OnConnection.Raise(false);
}

void ConnectionManager::ScheduleRetry(std::function<void()> onRetry, float backoff) {
  if (isOpen())
    m_RetryScheduler.push_back({engine::Engine::Current().clock().realtime + backoff, std::move(onRetry)});
}

template <class F>
void ConnectionManager::ForEachConnector(F visit) {
  visit(m_Connector);
  visit(m_ConnectorForce);
  for (auto& lane : m_ConnectorParallel) std::for_each(lane.begin(), lane.end(), visit);
  for (std::size_t i = 0; i < m_ConnectorImmediate.size(); ++i) visit(*m_ConnectorImmediate[i]);
}

void ConnectionManager::Open() {
  if (isOpen()) return;
  m_Session = m_LastSession = static_cast<Session>(static_cast<std::uint32_t>(m_LastSession) + 1);
}

void ConnectionManager::Close() {
  m_Session = Session::None;
  ForEachConnector([](Connector& connector) { connector.Cancel(); });
  for (Queue* queue : {&m_RequestQueue, &m_RequestQueueForce, &m_RequestQueueImmediate,
                       &m_RequestQueueParallel[0], &m_RequestQueueParallel[1]}) {
    queue->clear();
  }
  m_RetryScheduler.clear();
  EndCheck();
}

ConnectionManager::ConnectionEvent::Id ConnectionManager::AddListenerOfConnection(
    ConnectionEvent::Listener call) {
  ConnectionManager* manager = instance();
  return manager != nullptr ? manager->m_OnConnection.Add(std::move(call)) : 0;
}

void ConnectionManager::RemoveListenerOfConnection(ConnectionEvent::Id id) {
  if (ConnectionManager* manager = instance()) manager->m_OnConnection.Remove(id);
}

}  // namespace Fwk::Network
