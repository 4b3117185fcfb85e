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

// What the services of the single resources share. A service is made for one call and lives by itself until
// that call has its outcome:
//   std::make_shared<Block::StatesTap>()->Put(tap, onSuccess, onFailure);
// An operation with an onFailure calls it for the refusals that it lists, and for nothing else: all other
// failures end in a retry or a dialog.
namespace network::services {

template <class T>
using OnData = std::function<void(const T& data)>;
template <class T>
using OnValues = std::function<void(const std::vector<T>& values)>;
template <class T>
using OnPage = std::function<void(const std::vector<T>& values, std::int32_t totalCount)>;
using OnCode = std::function<void(const std::string& code)>;
using OnDone = std::function<void()>;

// A refusal of the server that the caller of an operation hears of, with the reason in the caller's terms.
struct Refusal {
  const char* code;
  int status = 0;      // of HTTP; 0: any
  bool shown = false;  // the player reads the server's message
};
template <class Reason>
using Reasons = std::vector<std::pair<Refusal, Reason>>;

// Whether it is this refusal; then the player has been told as far as is wanted.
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
// The caller gets the code, or only the fact.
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

// What walk stones are spent from: a thing that kept changes change, as is an item.
inline constexpr char kPurse[] = "purse";
inline std::string ItemThing(std::int32_t itemId) { return fmt::format("item {}", itemId); }

// For a request that is sent only once: the caller hears of every failure, and the player of none.
inline std::function<bool(const ErrorInfo&)> AnyFailure(OnDone onFailure) {
  return [onFailure = std::move(onFailure)](const ErrorInfo&) {
    framework::Call(onFailure);
    return true;
  };
}

// "key[]=a&key[]=b"
template <class Id>
std::string ListQuery(std::string_view key, const std::vector<Id>& ids) {
  std::string query;
  for (const Id& id : ids) query += fmt::format("{}{}[]={}", query.empty() ? "" : "&", key, id);
  return query;
}

}  // namespace network::services
