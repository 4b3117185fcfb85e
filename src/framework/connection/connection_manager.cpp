/*
 * Queues requests in five lanes and hands them to connectors, frame by frame. Send only appends to
 * a lane; OnUpdate drives the running connectors, starts what waits and then runs the retries that
 * are due. The result of a transfer passes through Judge, which tells a cut connection from a
 * working one, then the request's callback and last EndCheck. Callbacks may call Send,
 * ScheduleRetry or Close in the middle of an update, so the loops have to allow for changed
 * queues.
 */
#include "framework/connection/connection_manager.h"

#include <algorithm>

#include "engine/scene/engine.h"
#include "engine/scene/now.h"
#include "framework/objects/call.h"

namespace framework {
namespace {

Headers MakeHeaders(const ConnectionManager::Request& request) {
  std::optional<Headers> made = request.headers ? request.headers(request.cookie) : std::nullopt;
  if (!made) return {};
  for (const auto& [name, value] : request.sendHeaders) (*made)[name] = value;
  return std::move(*made);
}

}  // namespace

void ConnectionManager::Send(Request request, Parallels parallel) {
  // A request without a session counts as one of the current session. One that is turned down here
  // gets no callback.
  if (!isOpen() || request.session.value_or(session_) != session_) return;
  LaneOf(parallel).waiting.push_back(std::move(request));
  if (CurrentRequestCount() > 0) onConnection_.Raise(true);
}

std::size_t ConnectionManager::CurrentRequestCount() const {
  auto& self = const_cast<ConnectionManager&>(*this);
  return self.LaneOf(Parallels::None).waiting.size() + self.LaneOf(Parallels::Force).waiting.size();
}

bool ConnectionManager::Lane::isBusy() const {
  return !waiting.empty() ||
         std::ranges::any_of(connectors, [](const auto& connector) { return connector->connecting(); });
}

bool ConnectionManager::IsAsking() const {
  auto& self = const_cast<ConnectionManager&>(*this);
  return self.LaneOf(Parallels::None).isBusy() || self.LaneOf(Parallels::Force).isBusy();
}

bool ConnectionManager::IsLoading() const {
  auto& self = const_cast<ConnectionManager&>(*this);
  return self.LaneOf(Parallels::Immediate).isBusy() || self.LaneOf(Parallels::P0).isBusy();
}

void ConnectionManager::OnUpdate() {
  if (!isOpen()) return;
  RunImmediate();
  // Force runs first and tells whether it is busy. While it is, the other lanes still drive their
  // running transfers but start none, and retries wait as well.
  const bool held = Run(Parallels::Force, true);
  for (const Parallels parallel : {Parallels::P0, Parallels::P1, Parallels::None}) Run(parallel, !held);
  if (!held) RunRetries();
}

void ConnectionManager::RunImmediate() {
  Lane& lane = LaneOf(Parallels::Immediate);
  int answers = 0;
  for (std::size_t i = 0; i < lane.connectors.size() && answers < kAnswersAFrame; ++i) {
    Connector& connector = *lane.connectors[i];
    // Update also returns true in the frame in which the transfer ends, so the sum counts just the
    // ended ones. Of 12 finished transfers, 10 call back now and 2 in the next frame.
    answers += connector.Update() && !connector.connecting();
  }
  std::erase_if(lane.connectors, [](const auto& connector) { return !connector->connecting(); });
  while (!lane.waiting.empty()) {
    lane.connectors.push_back(std::make_unique<Connector>());
    // A connector whose request couldn't start isn't connecting and is erased in the next update.
    StartNext(lane, *lane.connectors.back());
  }
}

// Updates the connectors of a lane, and starts waiting requests if `mayStart`. Returns whether the lane is
// busy. A connector starts its next request in the frame after its last one ended.
bool ConnectionManager::Run(Parallels parallel, bool mayStart) {
  Lane& lane = LaneOf(parallel);
  const bool isWide = parallel == Parallels::P0 || parallel == Parallels::P1;
  while (lane.connectors.size() < (isWide ? kMostAtOnce : 1)) {
    lane.connectors.push_back(std::make_unique<Connector>());
  }
  bool busy = false;
  for (const auto& connector : lane.connectors) {
    if (connector->Update()) {
      busy = true;
    } else if (mayStart && !lane.waiting.empty()) {
      StartNext(lane, *connector);
      busy = true;
    }
  }
  return busy;
}

// Runs the retries that are due, from the last to the first, so that a retry added by a callback waits for
// the next frame.
void ConnectionManager::RunRetries() {
  for (std::size_t i = retryScheduler_.size(); i-- > 0;) {
    // The size is checked again because a callback may have called Close, which empties the list.
    if (i >= retryScheduler_.size() || retryScheduler_[i].invokeAt > engine::RealTime()) continue;
    const Retry due = std::move(retryScheduler_[i]);
    // Erased before the call, as the callback may change the list.
    retryScheduler_.erase(retryScheduler_.begin() + static_cast<std::ptrdiff_t>(i));
    engine::Try("retry", [&] { Call(due.onRetry); });
  }
}

void ConnectionManager::StartNext(Lane& lane, Connector& connector) {
  const auto request = std::make_shared<const Request>(std::move(lane.waiting.front()));
  lane.waiting.pop_front();
  // Start creates the headers of the request, which may throw.
  if (engine::Try("request " + request->url, [&] { Start(request, connector); })) return;
  // No transfer exists here, so onError gets null instead of a connector.
  engine::Try("request callback", [&] { Call(request->onError, nullptr); });
  EndCheck();
}

void ConnectionManager::Start(const std::shared_ptr<const Request>& request, Connector& connector) {
  Connector::Request sent;
  sent.method = request->method;
  sent.url = request->url;
  sent.headers = MakeHeaders(*request);
  if (!request->body.empty()) sent.body = request->body;
  sent.form = request->formData;
  sent.file = request->path;
  sent.cached = request->cached;
  sent.timeout = request->timeout;
  const auto then = [this, request](Callback Request::* callback) {
    return [this, request, callback](Connector* c) {
      // Judged before the callback, so that it sees the current isCut. EndCheck comes last: a
      // follow-up request that the callback queues in the None or Force lane keeps the listeners
      // from being told false.
      Judge(*c);
      Call((*request).*callback, c);
      EndCheck();
    };
  };
  connector.Start(std::move(sent), then(&Request::onFinish), then(&Request::onError));
}

void ConnectionManager::Judge(const Connector& connector) {
  constexpr int kServerInTrouble = 500;
  if (!connector.isOnline()) return;
  // Any status from 1 to 499 proves that the server answers, even 404. Two results in a row such
  // as 503 or a timeout make isCut true, and a following 200 then releases the retries.
  const bool isAnswer = connector.status() > 0 && connector.status() < kServerInTrouble;
  const bool wasCut = isCut();
  unanswered_ = isAnswer ? 0 : unanswered_ + 1;
  if (wasCut && isAnswer) RetryNow();
}

void ConnectionManager::EndCheck() {
  if (CurrentRequestCount() == 0) onConnection_.Raise(false);
}

void ConnectionManager::ScheduleRetry(std::function<void()> onRetry, float backoff) {
  if (isOpen()) retryScheduler_.push_back({engine::RealTime() + backoff, std::move(onRetry)});
}

void ConnectionManager::RetryNow() {
  for (Retry& retry : retryScheduler_) retry.invokeAt = 0;
}

void ConnectionManager::Open() {
  if (isOpen()) return;
  // Counting on from the last number makes requests of an earlier session fail the comparison in
  // Send.
  session_ = lastSession_ = static_cast<Session>(static_cast<std::uint32_t>(lastSession_) + 1);
}

void ConnectionManager::Close() {
  // Set first, so that Send and ScheduleRetry refuse whatever comes in during the clean-up.
  session_ = Session::None;
  for (Lane& lane : lanes_) {
    lane.waiting.clear();
    // Cancelled but kept: Close may be called from a callback while Run goes through this list.
    for (const auto& connector : lane.connectors) connector->Cancel();
  }
  retryScheduler_.clear();
  unanswered_ = 0;
  EndCheck();
}

ConnectionManager::ConnectionEvent::Id ConnectionManager::AddListenerOfConnection(
    ConnectionEvent::Listener call) {
  ConnectionManager* manager = instance();
  return manager != nullptr ? manager->onConnection_.Add(std::move(call)) : 0;
}

void ConnectionManager::RemoveListenerOfConnection(ConnectionEvent::Id id) {
  if (ConnectionManager* manager = instance()) manager->onConnection_.Remove(id);
}

}  // namespace framework
