#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "framework/connection/connector.h"
#include "framework/objects/singleton.h"

namespace framework {

enum class Parallels {
  Immediate = -2,  // starts in the next frame
  None = -1,       // one at a time, in order
  P0 = 0,          // P0 and P1 run up to four at a time each
  P1 = 1,
  Force = 2,  // one at a time; all lanes but Immediate wait for it
};

// Sends the HTTP requests of the game in turn and passes on their answers, on the main thread within its own
// update. Also runs retries when they are due. One object of the first scene owns it.
//
// A request belongs to the session in which it was made. Once that session is closed, the request is never
// sent and its callbacks never run.
class ConnectionManager : public SingletonBehaviour<ConnectionManager> {
 public:
  static constexpr std::size_t kMostAtOnce = 4;
  static constexpr int kAnswersAFrame = 10;  // most immediate requests to complete in one frame

  // Makes the headers when the request starts. Without a factory, or if it returns nothing, no header is sent
  // at all.
  using HeaderFactory = std::function<std::optional<Headers>(const std::string& cookie)>;
  using Callback = Connector::Callback;

  enum class Session : std::uint32_t { None };  // None: no session is open

  struct Request {
    Method method = Method::Get;
    std::string url = "";
    HeaderFactory headers = nullptr;
    Headers sendHeaders = {};  // added to the made headers; replace those of the same name
    std::string body = "";
    FormData formData = {};           // sent instead of the body
    bool cached = false;              // served from and stored in the file cache
    std::filesystem::path path = {};  // file for the reply; empty: kept in memory
    Callback onFinish = nullptr;
    Callback onError = nullptr;
    std::string cookie = "";
    float timeout = 30;                   // seconds
    std::optional<Session> session = {};  // empty: the current session
  };

  // Queues a request. A completed transfer ends in onFinish, even with an HTTP error status.
  //   manager.Send({.url = url, .headers = CreateApiHeader, .onFinish = ..., .onError = ...}, Parallels::P0);
  void Send(Request request, Parallels parallel = Parallels::None);
  // Runs onRetry once after `backoff` seconds, unless the session is closed before.
  void ScheduleRetry(std::function<void()> onRetry, float backoff);
  bool HasRetries() const { return !retryScheduler_.empty(); }
  void RetryNow();  // runs all retries in the next frame

  // Whether the connection seems to be cut: several transfers in a row brought no answer, or only server
  // errors (5xx). The first proper answer after that starts all waiting retries.
  bool isCut() const { return unanswered_ >= kUnansweredWhenCut; }

  void Open();   // starts a session, unless one is open
  void Close();  // drops all requests and retries without running their callbacks
  bool isOpen() const { return session_ != Session::None; }
  static Session session() { return instance() != nullptr ? instance()->session_ : Session::None; }

  // Listeners receive true when a request is queued while requests of the None or Force lane are waiting, and
  // false when a request ends and none of them is waiting. Without a manager, these functions do nothing.
  using ConnectionEvent = engine::Event<bool>;
  static ConnectionEvent::Id AddListenerOfConnection(ConnectionEvent::Listener call);
  static void RemoveListenerOfConnection(ConnectionEvent::Id id);
  std::size_t CurrentRequestCount() const;
  // Whether a request of the None or Force lane is running or waiting: the player may be waiting for it.
  bool IsAsking() const;
  // The same for the Immediate and P0 lanes, which load what the map shows.
  bool IsLoading() const;

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override { Open(); }
  void OnDestroySingleton() override { Close(); }

 private:
  struct Lane {
    std::deque<Request> waiting;
    std::vector<std::unique_ptr<Connector>> connectors;
    bool isBusy() const;
  };
  struct Retry {
    double invokeAt;
    std::function<void()> onRetry;
  };

  // The connection seems to be cut after this many transfers without an answer. Not 1, because a single
  // failure may be the fault of the request itself.
  static constexpr int kUnansweredWhenCut = 2;

  Lane& LaneOf(Parallels parallel) { return lanes_.at(static_cast<std::size_t>(parallel) + 2); }
  void RunImmediate();
  bool Run(Parallels parallel, bool mayStart);
  void RunRetries();
  void StartNext(Lane& lane, Connector& connector);
  void Judge(const Connector& connector);
  void Start(const std::shared_ptr<const Request>& request, Connector& connector);
  void EndCheck();

  Session session_ = Session::None, lastSession_ = Session::None;
  std::array<Lane, 5> lanes_;  // one for each value of Parallels, in that order
  std::vector<Retry> retryScheduler_;
  int unanswered_ = 0;  // transfers since the last answer
  ConnectionEvent onConnection_;
};

}  // namespace framework
