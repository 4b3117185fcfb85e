#pragma once

#include <cstdint>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "server/error_code.h"
#include "server/player.h"
#include "server/record_kinds.h"
#include "server/store.h"
#include "server/tables.h"
#include "server/town/town.h"

namespace server {

using nlohmann::json;

// In bytes; the longest ids that the game sends are hashes of 64. Some are stored before it's known who sends
// them.
inline constexpr size_t kLongestId = 100;

// Ends a call with an error reply. All changes of the call are rolled back.
struct Refusal {
  int status;
  ErrorCode code;
  town::Text message;
};

// One request of the game API, with everything that its handler needs.
class Call {
 public:
  Store& store;
  town::Town& town;
  const Tables& tables;
  int64_t now;          // Unix seconds
  town::Place place{};  // the player's reported position
  std::string playerId{};
  std::string session{};            // the last session that the client knows
  std::string signIn{};             // the sign-in in which a delayed change was made
  std::vector<std::string> path{};  // the segments that match the stars of the route
  std::vector<std::pair<std::string, std::string>> query{}, form{};
  json body{};
  std::string host{};
  bool english = false;         // the player's language
  json events = json::array();  // game events for the reply
  int64_t asked = 0;            // when the player made the change, according to the client
  std::string requestId{};      // created by the client, the same for each attempt
  std::optional<Player> loaded{};
  json stored{};  // the player's data as they were read

  // Returns the player's data, which are read at the first use and written back if the call succeeds.
  Player& player();
  bool HasChangedPlayer() const { return loaded && PlayerToStore() != stored; }
  void SavePlayer();
  json PlayerToStore() const;  // with the members that only a newer version of the game knows

  // The machine's clock may be wrong now, or may have been wrong when a time was stored. These functions
  // interpret such times without changing what is stored. Past: an event with a time in the future counts as
  // long ago.
  int64_t Past(int64_t time) const { return time <= now ? time : 0; }
  // Returns the latest time that the clock has ever shown. New efficacies start at this time: if the clock is
  // behind now and is corrected later, they would otherwise end immediately.
  int64_t LatestTime();
  // Returns when the player made the change, which may be long before the request if there was no connection.
  int64_t MadeAt() const;

  const std::string& Say(const town::Text& text) const { return english ? text.en : text.ja; }

  std::string Param(std::string_view name) const;  // of the query; empty if missing
  std::vector<std::string> Params(std::string_view name) const;

  // Applies the paging parameters of the query to a list, and returns values and totalCount.
  json Page(const std::vector<json>& all) const;

  // Access to the player's records by kind and id.
  std::optional<json> Find(RecordKind kind, std::string_view id);
  std::vector<json> All(RecordKind kind);
  void Put(RecordKind kind, std::string_view id, const json& record);
  void Remove(RecordKind kind, std::string_view id);
};

// Reads a list from a request, and leaves out invalid entries. Refusing the whole list would block the
// others, since the game would repeat it forever.
template <class Read>
auto ReadEach(const json& list, Read read) {
  std::vector<decltype(read(list))> values;
  for (const json& entry : list.get_ref<const json::array_t&>()) {
    try {
      values.push_back(read(entry));
    } catch (const json::exception&) {
    } catch (const Refusal&) {
    }
  }
  return values;
}
inline std::vector<std::string> ReadIds(const json& list) {
  return ReadEach(list, [](const json& id) { return id.get<std::string>(); });
}

// Returns null for 0, as replies express a missing value.
inline json OrNull(int64_t value) { return value != 0 ? json(value) : json(nullptr); }

// The `data` part of a reply, as JSON text.
struct Reply {
  Reply(const json& data) : text(data.dump()) {}
  Reply(std::string data) : text(std::move(data)) {}
  std::string text;
};

// `path` is relative to the API's address; "*" matches one segment.
struct Route {
  // A request whose answer was lost takes effect once, because it gets the stored answer when it is repeated.
  // That may happen long afterwards, so answers are kept for long. With ForgetsAnswers, only those of the
  // last day of play are; this is for frequent requests that the game repeats at its next start at the
  // latest. For GET, none is stored: what such a request gives, each repetition would give again.
  enum Kind {
    Normal,
    ForgetsAnswers,
    Open,  // needs no session
  };
  const char* method;
  const char* path;
  Reply (*handle)(Call&);
  Kind kind = Normal;
};

}  // namespace server
