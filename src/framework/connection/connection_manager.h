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
  None = -1,       // one after the other, in order
  P0 = 0,          // two lanes, each for four at a time
  P1 = 1,
  Force = 2,  // one at a time, and holds back all but the immediate ones
};

// Every HTTP request of the game waits here for its turn and gets its answer here, on the main thread, within
// the manager's update. Runs retries when they are due, too. One object of the first scene owns it.
//
// A request belongs to the session in which it was made. Once that is closed, it is never sent and answers
// nobody.
class ConnectionManager : public SingletonBehaviour<ConnectionManager> {
 public:
  static constexpr std::size_t kMostAtOnce = 4;
  static constexpr int kAnswersAFrame = 10;  // of immediate requests, so that a burst spreads over several

  // Makes the headers when the request starts. Without it, or without a result, no header is sent at all.
  using HeaderFactory = std::function<std::optional<Headers>(const std::string& cookie)>;
  using Callback = Connector::Callback;

  enum class Session : std::uint32_t { None };  // None: made while there was no session

  struct Request {
    Method method = Method::Get;
    std::string url = "";
    HeaderFactory headers = nullptr;
    Headers sendHeaders = {};  // laid over the made ones
    std::string body = "";
    FormData formData = {};           // in place of the body
    bool cached = false;              // through the file cache
    std::filesystem::path path = {};  // where the reply goes; empty: into memory
    Callback onFinish = nullptr;
    Callback onError = nullptr;
    std::string cookie = "";
    float timeout = 30;                   // seconds
    std::optional<Session> session = {};  // the present one
  };

  // Returns at once. A completed transfer ends in onFinish, whatever its HTTP status.
  //   manager.Send({.url = url, .headers = CreateApiHeader, .onFinish = ..., .onError = ...}, Parallels::P0);
  void Send(Request request, Parallels parallel = Parallels::None);
  // Runs onRetry once in `backoff` seconds, if the session lasts so long.
  void ScheduleRetry(std::function<void()> onRetry, float backoff);
  bool HasRetries() const { return !retryScheduler_.empty(); }
  void RetryNow();  // all of them, in the next frame

  // Nothing gets through: several transfers in a row have brought no answer, or one of a server in trouble.
  // The first answer after that lets all retries go.
  bool isCut() const { return unanswered_ >= kUnansweredWhenCut; }

  void Open();   // a new session, unless there is one
  void Close();  // drops all requests and retries without a word
  bool isOpen() const { return session_ != Session::None; }
  static Session session() { return instance() != nullptr ? instance()->session_ : Session::None; }

  // Hears true when a request is queued while main or force requests wait, and false when one ends and none
  // does. Nothing happens without a manager.
  using ConnectionEvent = engine::Event<bool>;
  static ConnectionEvent::Id AddListenerOfConnection(ConnectionEvent::Listener call);
  static void RemoveListenerOfConnection(ConnectionEvent::Id id);
  std::size_t CurrentRequestCount() const;
  // Whether a main or force request is under way or waits for its turn: the player may be waiting for it.
  bool IsAsking() const;

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override { Open(); }
  void OnDestroySingleton() override { Close(); }

 private:
  struct Lane {
    std::deque<Request> waiting;
    std::vector<std::unique_ptr<Connector>> connectors;
  };
  struct Retry {
    double invokeAt;
    std::function<void()> onRetry;
  };

  // A single unanswered request may be at fault itself.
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
  std::array<Lane, 5> lanes_;  // in the order of Parallels
  std::vector<Retry> retryScheduler_;
  int unanswered_ = 0;  // transfers since the last answer
  ConnectionEvent onConnection_;
};

}  // namespace framework
