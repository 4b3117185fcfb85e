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

// Why a request may be sent again when its answer was lost.
enum class Repeat {
  Harmless,  // repeating the request changes nothing
  ById,      // every attempt carries the same id, and the server applies it once
  // The server applies the request once, and the Outbox keeps it even after the game has ended:
  KeptWord,  // a text or choice of the player; only the latest for a thing counts
  KeptDeed,  // a purchase or an action of the player; each one counts
};

struct SendOptions {
  // Called first for every failure, except those of the whole session, and maybe more than once for the same
  // one. Returns true if it has handled the failure.
  std::function<bool(const ErrorInfo&)> onFailure = nullptr;
  Parallels parallel = Parallels::None;
  std::string id = "";                     // for Repeat::ById; empty: a new id is created
  std::string thing = "";                  // what is changed, if the path alone doesn't identify it
  std::string draft = "", placeName = "";  // stored with the change: see KeptChange
  int limit = 0, offset = 0;               // page of a list; a limit of 0: the whole list
  std::string cookie = "";
};

// A record to be sent: its JSON, and the text that represents it in the signature. Any described record
// converts to it.
struct RequestBody {
  RequestBody() = default;  // no body
  template <class Record>
  RequestBody(const Record& record)
      : json(framework::Json<Record>::Serialize(record)), toSign(framework::StringToSign(record)) {}
  std::string json, toSign;
};

// Everything that defines a request.
struct Order {
  Method method;
  Repeat repeat;
  // Passes a successful reply to the caller. If it throws AbsentPart or JsonError, the reply was unusable and
  // the request is sent again. A request that only reads is sent again after any other exception too.
  std::function<void(framework::Connector&)> read;
  SendOptions options = {};
  RequestBody body = {};
  framework::FormData form = {};
  bool isSigned = false;
  bool cached = false;                           // served from and stored in the file cache
  std::shared_ptr<KeptChange> change = nullptr;  // the stored change, maybe from an earlier run of the game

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
