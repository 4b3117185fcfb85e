#include <algorithm>

#include "engine/random/random.h"
#include "server/routes/routes.h"

namespace server {

namespace {

constexpr int64_t kKept = 90 * 86400;

std::vector<json> NewestFirst(Call& call, const char* kind, const char* time) {
  std::vector<json> records = call.All(kind);
  std::stable_sort(records.begin(), records.end(),
                   [&](const json& a, const json& b) { return a[time] > b[time]; });
  return records;
}

void TakeGift(Call& call, const json& gift) {
  const auto count = [&](const char* name) { return gift[name].is_number() ? gift[name].get<int64_t>() : 0; };
  call.player().free_stones += count("freeWalkStoneCount");
  call.player().notes_left += count("noteCount");
}

std::vector<std::string> Ids(Call& call) { return call.body.at("ids").get<std::vector<std::string>>(); }

Reply ReceivePresents(Call& call) {
  json received = json::array();
  for (const std::string& id : Ids(call)) {
    const auto present = call.Find("present", id);
    if (!present) continue;
    TakeGift(call, *present);
    call.Remove("present", id);
    received.push_back({{"presentBox", *present}, {"isReceived", true}, {"failureReason", 0}});
  }
  return json{{"presentBoxes", received},
              {"badge", BadgeRecord(call)},
              {"walkStone", StoneRecord(call)},
              {"player", {{"noteRemain", {{"count", call.player().notes_left}}}}}};
}

// Marks messages as read and, where asked to, takes what came with them.
json Open(Call& call, const std::vector<std::string>& ids, bool receive) {
  json received = json::array();
  for (const std::string& id : ids) {
    auto message = call.Find("message", id);
    if (!message) continue;
    if ((*message)["readAt"].is_null()) (*message)["readAt"] = call.now;
    if (receive && (*message)["receiveAt"].is_null()) {
      TakeGift(call, *message);
      (*message)["receiveAt"] = call.now;
      received.push_back(*message);
    }
    call.Put("message", id, *message);
  }
  return {{"messageBoxes", NewestFirst(call, "message", "created")},
          {"receivedMessageBoxes", received},
          {"badge", BadgeRecord(call)},
          {"walkStone", StoneRecord(call)},
          {"player", {{"noteRemain", {{"count", call.player().notes_left}}}}}};
}

Reply ReceiveAll(Call& call) {
  std::vector<std::string> ids;
  for (const json& message : call.All("message")) ids.push_back(message["id"]);
  return Open(call, ids, true);
}

}  // namespace

int UnreceivedMessages(Call& call) {
  int count = 0;
  for (const json& message : call.All("message")) count += message["receiveAt"].is_null();
  return count;
}

void Welcome(Call& call) {
  const std::string message = engine::RandomHex(8), present = engine::RandomHex(8);
  call.Put("message", message,
           {{"id", message},
            {"reasonType", 0},
            {"freeWalkStoneCount", 100},
            {"noteCount", nullptr},
            {"title", "ようこそ！"},
            {"description", "町を歩いて、ブロックを塗ってみましょう。"},
            {"expire", call.now + kKept},
            {"created", call.now},
            {"readAt", nullptr},
            {"receiveAt", nullptr}});
  call.Put("present", present,
           {{"id", present},
            {"item", nullptr},
            {"treasureBoxKeyCount", nullptr},
            {"freeWalkStoneCount", 50},
            {"noteCount", nullptr},
            {"reasonTextId", nullptr},
            {"reasonFreeMsg", "はじめての散歩に"},
            {"reasonType", 0},
            {"expire", call.now + kKept},
            {"isNew", true}});
}

const std::vector<Route> kInboxRoutes = {
    {"GET", "/my/presentBoxes",
     [](Call& call) -> Reply { return call.Page(NewestFirst(call, "present", "expire")); }},
    {"POST", "/my/presentBoxes/dropNew",
     [](Call& call) -> Reply {
       for (json& present : call.All("present")) {
         present["isNew"] = false;
         call.Put("present", present["id"].get<std::string>(), present);
       }
       return json::object();
     }},
    {"POST", "/my/presentBoxes/receive2", ReceivePresents},
    {"GET", "/my/messageBoxes",
     [](Call& call) -> Reply { return call.Page(NewestFirst(call, "message", "created")); }},
    {"POST", "/my/messageBoxes/receive", [](Call& call) -> Reply { return Open(call, Ids(call), true); }},
    {"POST", "/my/messageBoxes/receiveAll", ReceiveAll},
    {"POST", "/my/messageBoxes/read", [](Call& call) -> Reply { return Open(call, Ids(call), false); }},
};

}  // namespace server
