#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "network/request/api_request.h"
#include "network/request/network_error.h"

// Shared parts of the services. A service object is created for one call, and keeps itself alive until that
// call has its outcome:
//   std::make_shared<Block::StatesTap>()->Put(tap, onSuccess, onFailure);
// An operation with an `onFailure` calls it only for the refusals that it lists. All other failures end in a
// retry or a dialog.
namespace network::services {

template <class T>
using OnData = std::function<void(const T& data)>;
template <class T>
using OnValues = std::function<void(const std::vector<T>& values)>;
template <class T>
using OnPage = std::function<void(const std::vector<T>& values, std::int32_t totalCount)>;
using OnCode = std::function<void(const std::string& code)>;
using OnDone = std::function<void()>;

// A refusal by the server that an operation reports to its caller.
struct Refusal {
  const char* code;
  int status = 0;      // HTTP status; 0: any
  bool shown = false;  // whether the player sees the server's message
};
template <class Reason>
using Reasons = std::vector<std::pair<Refusal, Reason>>;

// Whether the error is this refusal. If so, also shows the server's message when `shown` is set.
bool Refused(const ErrorInfo& error, const Refusal& refusal);

template <class Reason>
auto Refusals(std::function<void(Reason)> onFailure, Reasons<Reason> reasons) {
  return [=](const ErrorInfo& error) {
    for (const auto& [refusal, reason] : reasons) {
      if (!Refused(error, refusal)) continue;
      framework::Call(onFailure, reason);
      return true;
    }
    return false;
  };
}
// Passes the server's error code to the caller, or nothing if `onFailure` has no parameter.
template <class OnFailure>
  requires std::is_same_v<OnFailure, OnCode> || std::is_same_v<OnFailure, OnDone>
auto Refusals(OnFailure onFailure, std::vector<Refusal> refusals) {
  return [=](const ErrorInfo& error) {
    for (const Refusal& refusal : refusals) {
      if (!Refused(error, refusal)) continue;
      if constexpr (std::is_same_v<OnFailure, OnCode>) {
        framework::Call(onFailure, error.code);
      } else {
        framework::Call(onFailure);
      }
      return true;
    }
    return false;
  };
}

// Names of things that stored changes affect: an item, or the purse from which walk stones are spent.
inline constexpr char kPurse[] = "purse";
inline std::string ItemThing(std::int32_t itemId) { return fmt::format("item {}", itemId); }

// Handles all failures of a request that is sent only once: the caller is told, the player isn't.
inline std::function<bool(const ErrorInfo&)> AnyFailure(OnDone onFailure) {
  return [onFailure = std::move(onFailure)](const ErrorInfo&) {
    framework::Call(onFailure);
    return true;
  };
}

// Returns a query such as "key[]=a&key[]=b".
template <class Id>
std::string ListQuery(std::string_view key, const std::vector<Id>& ids) {
  std::string query;
  for (const Id& id : ids) query += fmt::format("{}{}[]={}", query.empty() ? "" : "&", key, id);
  return query;
}

}  // namespace network::services
