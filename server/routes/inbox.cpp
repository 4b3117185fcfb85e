#include <algorithm>

#include "server/bag.h"
#include "server/post.h"
#include "server/routes/routes.h"

namespace server {

namespace {

int64_t Count(const json& gift, const char* name) {
  return gift[name].is_number() ? gift[name].get<int64_t>() : 0;
}

std::vector<std::string> Ids(Call& call) { return ReadIds(call.body.at("ids")); }

// Gives the player the walk stones and notes of a letter.
int64_t Take(Call& call, const json& letter) {
  const int64_t stones = Count(letter, "freeWalkStoneCount");
  call.player().free_stones += stones;
  call.player().counters[Counter::WalkStoneTotal] += stones;
  call.player().notes_left += Count(letter, "noteCount");
  return stones;
}

json WithPurse(Call& call, int64_t earned, json record) {
  record["badge"] = BadgeRecord(call);
  record["walkStone"] = StoneRecord(call, earned);
  record["player"] = {{"noteRemain", {{"count", call.player().notes_left}}}};
  return record;
}

// ---- Presents

Reply ListPresents(Call& call) {
  ExchangeStuckPresents(call);
  std::vector<json> presents = Presents(call);
  if (call.Param("_sort") == "walk_stone") {
    std::stable_partition(presents.begin(), presents.end(),
                          [](const json& present) { return !present["freeWalkStoneCount"].is_null(); });
  }
  return call.Page(presents);
}

// Returns the game's code for the reason why a present can't be taken; 0 if it can.
int Obstacle(Call& call, const json& present) {
  constexpr int kExpired = 1, kBoxIsFull = 2, kHasTooMany = 3;
  if (present["expire"] < call.now) return kExpired;
  if (present["item"].is_null()) return 0;
  const auto* item = call.tables.Item(present["item"]["id"]);
  const int64_t count = present["item"]["count"];
  if (item == nullptr || CountInBag(call, item->id) + count > item->limitCount) return kHasTooMany;
  return count > RoomFor(call, *item) ? kBoxIsFull : 0;
}

Reply ReceivePresents(Call& call) {
  json received = json::array();
  int64_t earned = 0;
  for (const std::string& id : Ids(call)) {
    const auto present = call.Find(kinds::kPresent, id);
    if (!present) continue;
    const int obstacle = Obstacle(call, *present);
    if (obstacle == 0) {
      earned += Take(call, *present);
      AddPoints(call, present->value("walkingPoints", 0));
      if (const json& item = (*present)["item"]; !item.is_null()) GiveItem(call, item["id"], item["count"]);
      call.Remove(kinds::kPresent, id);
    }
    received.push_back({{"presentBox", InPlayersLanguage(call, *present)},
                        {"isReceived", obstacle == 0},
                        {"failureReason", obstacle}});
  }
  return WithPurse(call, earned, {{"presentBoxes", received}});
}

// ---- Messages

// Marks messages as read and, if requested, takes their attachments.
Reply Open(Call& call, const std::vector<std::string>& ids, bool receive) {
  json messages = json::array(), received = json::array();
  int64_t earned = 0;
  for (const std::string& id : ids) {
    auto message = call.Find(kinds::kMessage, id);
    if (!message) continue;
    if ((*message)["readAt"].is_null()) (*message)["readAt"] = call.now;
    const bool hasGift = Count(*message, "freeWalkStoneCount") + Count(*message, "noteCount") > 0;
    if (receive && hasGift && (*message)["receiveAt"].is_null()) {
      earned += Take(call, *message);
      (*message)["receiveAt"] = call.now;
      received.push_back(InPlayersLanguage(call, *message));
    }
    call.Put(kinds::kMessage, id, *message);
    messages.push_back(InPlayersLanguage(call, *message));
  }
  return WithPurse(call, earned, {{"messageBoxes", messages}, {"receivedMessageBoxes", received}});
}

Reply ReceiveAll(Call& call) {
  std::vector<std::string> ids;
  for (const json& message : Messages(call)) {
    const bool hasGift = Count(message, "freeWalkStoneCount") + Count(message, "noteCount") > 0;
    if (hasGift && message["receiveAt"].is_null()) ids.push_back(message["id"]);
  }
  return Open(call, ids, true);
}

}  // namespace

const std::vector<Route> kInboxRoutes = {
    {"GET", "/my/presentBoxes", ListPresents},
    {"POST", "/my/presentBoxes/dropNew",
     [](Call& call) -> Reply {
       for (json& present : call.All(kinds::kPresent)) {
         present["isNew"] = false;
         call.Put(kinds::kPresent, present["id"].get<std::string>(), present);
       }
       return json::object();
     }},
    {"POST", "/my/presentBoxes/receive2", ReceivePresents},
    {"GET", "/my/messageBoxes", [](Call& call) -> Reply { return call.Page(Messages(call)); }},
    {"POST", "/my/messageBoxes/receive", [](Call& call) -> Reply { return Open(call, Ids(call), true); }},
    {"POST", "/my/messageBoxes/receiveAll", ReceiveAll},
    {"POST", "/my/messageBoxes/read", [](Call& call) -> Reply { return Open(call, Ids(call), false); }},
};

}  // namespace server
