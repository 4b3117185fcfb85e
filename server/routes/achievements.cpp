#include "server/routes/routes.h"

namespace server {

namespace {

using Row = masterData::achievementUnlockRecord;

int64_t ValueOf(Call& call, int type) {
  constexpr int kRank = 0, kArea = 10, kDistance = 11;
  const Player& player = call.player();
  switch (type) {
    case kRank:
      return call.tables.RankAt(player.experience).rank();
    case kArea:
      return player.area;
    case kDistance:
      return player.distance;
    default:
      break;
  }
  const auto count = player.counters.find(type);
  return count == player.counters.end() ? 0 : count->second;
}

bool Achieved(Call& call, const Row& row) { return ValueOf(call, row.type()) >= row.unlockvalue(); }

json Status(Call& call, const Row& row) {
  const auto reward = call.Find("achievement", std::to_string(row.id()));
  return {{"id", std::to_string(row.id())},
          {"achievementUnlockId", row.id()},
          {"achievement",
           {{"type", row.type()},
            {"target", row.target()},
            {"value", std::to_string(ValueOf(call, row.type()))},
            {"updated", call.now}}},
          {"revealed", Achieved(call, row) ? json(call.now) : json(nullptr)},
          {"rewardReceived", reward ? *reward : json(nullptr)}};
}

json Statuses(Call& call) {
  json values = json::array();
  for (const Row& row : call.tables.achievements.achievementunlockrecord())
    values.push_back(Status(call, row));
  return values;
}

template <class Wanted>
json Receive(Call& call, Wanted wanted) {
  constexpr int kWalkStone = 1;
  int64_t stones = 0;
  json received = json::array();
  for (const Row& row : call.tables.achievements.achievementunlockrecord()) {
    const std::string id = std::to_string(row.id());
    if (!wanted(row) || !Achieved(call, row) || call.Find("achievement", id)) continue;
    if (row.reward1type() == kWalkStone) stones += row.reward1count();
    if (row.reward2type() == kWalkStone) stones += row.reward2count();
    if (row.reward3type() == kWalkStone) stones += row.reward3count();
    call.Put("achievement", id, call.now);
    received.push_back(Status(call, row));
  }
  call.player().free_stones += stones;
  return {
      {"walkStone", StoneRecord(call, stones)}, {"unlockStatuses", received}, {"badge", BadgeRecord(call)}};
}

}  // namespace

int UnreceivedAchievements(Call& call) {
  int count = 0;
  for (const Row& row : call.tables.achievements.achievementunlockrecord()) {
    count += Achieved(call, row) && !call.Find("achievement", std::to_string(row.id()));
  }
  return count;
}

const std::vector<Route> kAchievementRoutes = {
    {"GET", "/my/unlockStatuses",
     [](Call& call) -> Reply {
       return json{{"values", Statuses(call)}};
     }},
    {"POST", "/my/unlockStatuses/*/receive",
     [](Call& call) -> Reply {
       return Receive(call, [&](const Row& row) { return std::to_string(row.id()) == call.path[0]; });
     }},
    {"POST", "/my/unlockStatuses/receiveAll",
     [](Call& call) -> Reply {
       return Receive(call, [category = call.body.at("category").get<int>()](const Row& row) {
         return row.category() == category;
       });
     }},
};

}  // namespace server
