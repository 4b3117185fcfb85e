#include <sstream>

#include "server/routes/routes.h"

namespace server {

namespace {

using Row = rows::AchievementUnlock;

int64_t ValueOf(Call& call, int type) {
  constexpr int kRank = 0, kArea = 10, kDistance = 11;
  const Player& player = call.player();
  switch (type) {
    case kRank:
      return call.tables.RankAt(player.experience).rank;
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

// The rows of a series open one after the other, as their rewards are taken.
bool Open(Call& call, const Row& row) {
  if ((row.start && call.now < row.start) || (row.end && call.now >= row.end)) return false;
  std::istringstream needed(row.requiredAchievementUnlockIds);
  for (std::string id; std::getline(needed, id, ',');) {
    if (!call.Find("achievement", id)) return false;
  }
  return true;
}

bool Achieved(Call& call, const Row& row) { return ValueOf(call, row.type) >= row.unlockValue; }

json Status(Call& call, const Row& row) {
  const auto reward = call.Find("achievement", std::to_string(row.id));
  return {{"id", std::to_string(row.id)},
          {"achievementUnlockId", row.id},
          {"achievement",
           {{"type", row.type},
            {"target", row.target},
            {"value", std::to_string(ValueOf(call, row.type))},
            {"updated", call.now}}},
          {"revealed", call.now},
          {"rewardReceived", reward ? *reward : json(nullptr)}};
}

json Statuses(Call& call) {
  json values = json::array();
  for (const Row& row : call.tables.achievements) {
    if (Open(call, row)) values.push_back(Status(call, row));
  }
  return values;
}

template <class Wanted>
json Receive(Call& call, Wanted wanted) {
  constexpr int kWalkStone = 1;
  int64_t stones = 0;
  for (const Row& row : call.tables.achievements) {
    const std::string id = std::to_string(row.id);
    if (!wanted(row) || !Open(call, row) || !Achieved(call, row) || call.Find("achievement", id)) continue;
    if (row.reward1Type == kWalkStone) stones += row.reward1Count;
    if (row.reward2Type == kWalkStone) stones += row.reward2Count;
    if (row.reward3Type == kWalkStone) stones += row.reward3Count;
    call.Put("achievement", id, call.now);
  }
  call.player().free_stones += stones;
  return {{"walkStone", StoneRecord(call, stones)},
          {"unlockStatuses", Statuses(call)},
          {"badge", BadgeRecord(call)}};
}

}  // namespace

int UnreceivedAchievements(Call& call, bool onlyLimited) {
  int count = 0;
  for (const Row& row : call.tables.achievements) {
    if (onlyLimited && row.end == 0) continue;
    count += Achieved(call, row) && !call.Find("achievement", std::to_string(row.id)) && Open(call, row);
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
       return Receive(call, [&](const Row& row) { return std::to_string(row.id) == call.path[0]; });
     }},
    {"POST", "/my/unlockStatuses/receiveAll",
     [](Call& call) -> Reply {
       return Receive(call, [category = call.body.at("category").get<int>()](const Row& row) {
         return row.category == category;
       });
     }},
};

}  // namespace server
