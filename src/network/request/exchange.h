#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "framework/connection/connection_manager.h"
#include "framework/records/json.h"
#include "framework/records/signing.h"
#include "network/request/error_info.h"
#include "network/request/wait.h"

namespace network {

class BaseRequest;
struct KeptChange;

using framework::Method;
using framework::Parallels;

// Why the server may get a request again when its answer was lost.
enum class Repeat {
  Harmless,  // a second time changes nothing
  ById,      // every attempt carries the same id, and the server applies it once
  // The same, and it outlives the game (Outbox):
  KeptWord,  // what the player has written or chosen: the last word about a thing stands
  KeptDeed,  // what he has paid for or done: each counts by itself
};

struct SendOptions {
  // Hears of every failure but those of the whole session, first of all, and may hear of the same one again.
  // True: it is dealt with.
  std::function<bool(const ErrorInfo&)> onFailure = nullptr;
  Parallels parallel = Parallels::None;
  std::string id = "";                     // of a request by id; else it gets a new one
  std::string thing = "";                  // that is changed, where the address alone doesn't tell
  std::string draft = "", placeName = "";  // see KeptChange
  int limit = 0, offset = 0;               // the page; 0: all of it
  std::string cookie = "";
};

// A record on its way to the server: its JSON, and the text that stands for it in the signature. Any
// described record converts to it.
struct RequestBody {
  RequestBody() = default;  // none
  template <class Record>
  RequestBody(const Record& record)
      : json(framework::Json<Record>::Serialize(record)), toSign(framework::StringToSign(record)) {}
  std::string json, toSign;
};

// What is asked of a server.
struct Order {
  Method method;
  Repeat repeat;
  // Brings a reply with a status of success to whoever has asked. One that throws AbsentPart or JsonError
  // couldn't make sense of it, and gets another; so does whoever only reads, whatever is thrown there.
  std::function<void(framework::Connector&)> read;
  SendOptions options = {};
  RequestBody body = {};
  framework::FormData form = {};
  bool isSigned = false;
  bool cached = false;                           // through the file cache
  std::shared_ptr<KeptChange> change = nullptr;  // where it is kept, also by an earlier run of the game

  // -- Filled in by the request
  std::string service = "", path = "";  // the address, in two parts
  framework::ConnectionManager::HeaderFactory headers = nullptr;
  framework::ConnectionManager::Session session = {};

  std::string url() const { return service + path; }
  const std::string& thing() const { return options.thing.empty() ? path : options.thing; }
  bool isChange() const { return method != Method::Get; }
  bool isKept() const { return repeat == Repeat::KeptWord || repeat == Repeat::KeptDeed; }
  bool AsksTheSameAs(const Order& other) const {
    return method == other.method && url() == other.url() && thing() == other.thing() &&
           body.toSign == other.body.toSign;
  }
};

// One order on its way: sent, and repeated until it has its outcome.
//
//   Begin ──▶ Attempt ──▶ an answer ──▶ read, and over
//                ▲     └▶ a failure ──▶ claimed by the service, or refused: over
//                └────── later ◀─────── else
//
// Whether a player waits for it (Wait) decides two things: a change that the server refuses then ends with a
// dialog, and the attempts come quickly. Else nobody hears of it but by a notice on the map.
class Exchange : public std::enable_shared_from_this<Exchange> {
 public:
  // Where the player asks again for something before it has succeeded, and doesn't wait for the first time
  // any longer, it isn't sent a second time, and the new order gets the answer.
  static void Begin(std::shared_ptr<BaseRequest> request, Order order);

  static bool IsAnyWaitedFor();

  // A change has been answered that was sent more than once. The server may have made that answer long ago:
  // others have since told of what came after.
  static inline engine::Event<> onOldReply;

  Exchange(std::shared_ptr<BaseRequest> request, Order order, std::shared_ptr<Wait> wait)
      : m_Request(std::move(request)), m_Order(std::move(order)), m_Wait(std::move(wait)) {}

 private:
  using Connector = framework::Connector;

  static std::vector<std::shared_ptr<Exchange>> All();  // in the order in which they began
  static bool TakeUp(const std::shared_ptr<BaseRequest>& request, Order& order,
                     const std::shared_ptr<Wait>& wait);

  void Keep();
  void Attempt();
  void OnFinish(Connector* connector);
  void OnError(Connector* connector);
  void OnAnswer(Connector& connector);
  void Settle();

  // -- What becomes of a failure: failure_policy.cpp
  void Fail(int status, std::string debugText, Connector* connector);
  void OnFailure(ErrorInfo errorInfo);
  bool CheckServerRequiredError(ErrorInfo& errorInfo);
  bool IsRefusal(const ErrorInfo& errorInfo);
  void RetryLater(const ErrorInfo& errorInfo);
  void Refuse(const ErrorInfo& errorInfo);
  void GiveUp(ErrorInfo errorInfo);
  std::function<void()> Retry();
  // Tells the service of a failure, perhaps for the second time.
  std::function<void()> Tell(const ErrorInfo& errorInfo);

  bool isWaitedFor() const { return m_Wait != nullptr && !m_Wait->isLeft; }
  bool isLeft() const { return m_Wait != nullptr && m_Wait->isLeft; }

  static inline std::vector<std::weak_ptr<Exchange>> m_All;
  static inline int m_Recognised = 0;  // answers to those who have signed

  std::shared_ptr<BaseRequest> m_Request;  // what reads the answer may be a part of it
  Order m_Order;
  std::shared_ptr<Wait> m_Wait;  // none: the game has asked by itself
  int m_ErrorCount = 0;
  int m_ServerErrors = 0;             // of which the service itself has answered
  std::optional<int> m_Unrecognised;  // answers to others, when the server first didn't know who asks
  bool m_IsRepeated = false;          // the server may have answered long ago
  bool m_IsOpen = false;              // an answer may still come
};

}  // namespace network
