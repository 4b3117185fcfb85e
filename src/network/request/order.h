#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/connection/connection_manager.h"
#include "framework/records/json.h"
#include "framework/records/signing.h"
#include "network/request/error_info.h"
#include "network/request/wait.h"

namespace network {

struct KeptChange;

using framework::Method;
using framework::Parallels;

// Why the server may get a request again when its answer was lost.
enum class Repeat {
  Harmless,  // a second time changes nothing
  ById,      // every attempt carries the same id, and the server applies it once
  // As ById, and the request outlives the game (Outbox):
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
  // Brings a reply with a status of success to whoever asked. A reader that throws AbsentPart or JsonError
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

}  // namespace network
