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

// Ends a call with an error reply. Nothing that the call did until then stays.
struct Refusal {
  int status;
  ErrorCode code;
  town::Text message;
};

// One request of the game API on its way through its handler.
class Call {
 public:
  Store& store;
  town::Town& town;
  const Tables& tables;
  int64_t now;          // Unix seconds
  town::Place place{};  // where the player says to be
  std::string playerId{};
  std::string session{};            // the last one that the client knows of
  std::string signIn{};             // from which a change comes that the client has kept
  std::vector<std::string> path{};  // what stood for the stars of the route
  std::vector<std::pair<std::string, std::string>> query{}, form{};
  json body{};
  std::string host{};
  bool english = false;         // what the player reads
  json events = json::array();  // game events that travel with the reply
  int64_t asked = 0;            // when the player wanted it, as the client says
  std::string requestId{};      // the client's own, the same with each attempt
  std::optional<Player> loaded{};

  // Read at the first use, written back when the call succeeds.
  Player& player();
  void SavePlayer();

  // The machine's clock may be wrong for a while, now or when a time was stored: that is read as it makes
  // sense now, and stays as it is.
  // What seems to have happened later than now was long ago.
  int64_t Past(int64_t time) const { return time <= now ? time : 0; }
  // From when on things last that the player gets: else they would be over as soon as a clock that is behind
  // is put right.
  int64_t LatestTime();
  // When the player asked for the change: without a connection, some wait on the device.
  int64_t MadeAt() const;

  const std::string& Say(const town::Text& text) const { return english ? text.en : text.ja; }

  std::string Param(std::string_view name) const;  // empty when absent
  std::vector<std::string> Params(std::string_view name) const;

  // The paging pair of the query, applied to a list: values and totalCount.
  json Page(const std::vector<json>& all) const;

  // The player's records of one kind, by their ids.
  std::optional<json> Find(RecordKind kind, std::string_view id);
  std::vector<json> All(RecordKind kind);
  void Put(RecordKind kind, std::string_view id, const json& record);
  void Remove(RecordKind kind, std::string_view id);
};

// A list that a player has sent. An entry that can't be is left out: it must not hold up the others, for the
// game would send all of them again and again.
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

// Where there is none of something, replies say null.
inline json OrNull(int64_t value) { return value != 0 ? json(value) : json(nullptr); }

// The `data` part of a reply as JSON text.
struct Reply {
  Reply(const json& data) : text(data.dump()) {}
  Reply(std::string data) : text(std::move(data)) {}
  std::string text;
};

// `path` is what follows the API's address, "*" one segment of it. An open route needs no session.
struct Route {
  const char* method;
  const char* path;
  Reply (*handle)(Call&);
  bool open = false;
};

}  // namespace server
