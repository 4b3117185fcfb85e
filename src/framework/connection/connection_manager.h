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
#include "framework/http/form_data.h"
#include "framework/objects/singleton.h"

namespace Fwk::Network {

// Every HTTP request of the game waits here for its turn and gets its answer here, on the main thread, within
// the manager's update. One object of the first scene owns it. It offers
//   - the main queue: one request at a time, in order;
//   - the force queue: one request at a time that holds back all but the immediate ones;
//   - the immediate queue: every request starts in the next frame;
//   - two lanes of four transfers each;
// and runs retries when they are due.
//
// A request belongs to the session in which it was made. Once that is closed, it is never sent and answers
// nobody.
class ConnectionManager : public Core::SingletonBehaviour<ConnectionManager> {
 public:
  enum class Parallels { Immediate = -2, None = -1, P0 = 0, P1 = 1, Max = 2 };
  static constexpr std::size_t PARALLEL_LOAD_MAX = 4;

  // Makes the headers when the request starts. Without it, or without a result, no header is sent at all.
  using HeaderFactory = std::function<std::optional<Headers>(const std::string& cookie)>;
  using Callback = Connector::Callback;

  enum class Session : std::uint32_t { None };  // None: made while there was no session

  struct Request {
    enum class Method { Get, Post, Put, Delete, Texture, FormData, AssetBundle, File, CacheableGet, Max };

    std::string url = "";
    HeaderFactory headers = nullptr;
    Headers sendHeaders = {};     // laid over the made ones
    std::string bodyString = "";  // of Post and Put
    std::shared_ptr<const Network::FormData> formData = nullptr;
    std::filesystem::path path = {};  // where a File goes
    Callback onFinish = nullptr;
    Callback onError = nullptr;
    std::string cookie = "";
    float timeout = 0;  // seconds; only a File sets its own
    Method method = Method::Get;
    std::optional<Session> session = {};  // the present one

    Headers GetHeaders() const;
  };

  // All return at once. A completed transfer ends in onFinish, whatever its HTTP status.
  //   manager.Get({.url = url, .headers = CreateApiHeader, .onFinish = ..., .onError = ...}, Parallels::P0);
  void Get(Request r, Parallels p = Parallels::None) { Enqueue(Request::Method::Get, std::move(r), p); }
  void Post(Request r, Parallels p = Parallels::None) { Enqueue(Request::Method::Post, std::move(r), p); }
  void Put(Request r, Parallels p = Parallels::None) { Enqueue(Request::Method::Put, std::move(r), p); }
  void Delete(Request r, Parallels p = Parallels::None) { Enqueue(Request::Method::Delete, std::move(r), p); }
  void Texture(Request r, Parallels p = Parallels::None) {
    Enqueue(Request::Method::Texture, std::move(r), p);
  }
  void File(Request r, Parallels p = Parallels::None) { Enqueue(Request::Method::File, std::move(r), p); }
  void FormData(Request r, Parallels p = Parallels::None) {
    Enqueue(Request::Method::FormData, std::move(r), p);
  }
  void CacheableGet(Request r, Parallels p = Parallels::None) {
    Enqueue(Request::Method::CacheableGet, std::move(r), p);
  }
  // On the force queue.
  void ForcePost(Request r) { Enqueue(Request::Method::Post, std::move(r), m_RequestQueueForce); }

  // Runs onRetry once in `backoff` seconds, if the session lasts so long.
  void ScheduleRetry(std::function<void()> onRetry, float backoff);

  void Open();   // a new session, unless there is one
  void Close();  // drops all requests and retries without a word
  bool isOpen() const { return m_Session != Session::None; }
  static Session session() { return instance() != nullptr ? instance()->m_Session : Session::None; }

  // Hears true when a request is queued while main or force requests wait, and false when one ends and none
  // does. Nothing happens without a manager.
  using ConnectionEvent = engine::Event<bool>;
  static ConnectionEvent::Id AddListenerOfConnection(ConnectionEvent::Listener call);
  static void RemoveListenerOfConnection(ConnectionEvent::Id id);
  std::size_t CurrentRequestCount() const { return m_RequestQueue.size() + m_RequestQueueForce.size(); }

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override { Open(); }
  void OnDestroySingleton() override { Close(); }

 private:
  using Queue = std::deque<std::shared_ptr<const Request>>;
  struct Retry {
    double invokeAt;
    std::function<void()> onRetry;
  };

  void Enqueue(Request::Method method, Request request, Parallels parallel);
  void Enqueue(Request::Method method, Request request, Queue& queue);
  Queue& QueueOf(Parallels parallel);
  void UpdateImmediate();
  void PollLanesAndMain();
  void UpdateRetries();
  bool StartNext(Queue& queue, Connector& connector);
  void RequestConnect(const std::shared_ptr<const Request>& request, Connector& connector);
  void Fail(const Request& request);
  void EndCheck();
  template <class F>
  void ForEachConnector(F visit);

  Session m_Session = Session::None, m_LastSession = Session::None;
  float m_TimeoutTime = 30;
  ConnectionEvent m_OnConnection;
  Queue m_RequestQueue, m_RequestQueueForce, m_RequestQueueImmediate;
  std::array<Queue, 2> m_RequestQueueParallel;
  Connector m_Connector, m_ConnectorForce;
  std::array<std::array<Connector, PARALLEL_LOAD_MAX>, 2> m_ConnectorParallel;
  std::vector<std::unique_ptr<Connector>> m_ConnectorImmediate, m_ConnectorImmediatePool;
  std::vector<Retry> m_RetryScheduler;
};

}  // namespace Fwk::Network
