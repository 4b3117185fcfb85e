#include <algorithm>
#include <sstream>

#include "server/reserved.h"
#include "server/routes/routes.h"

namespace server {

namespace {

using Row = rows::AchievementUnlock;

int64_t MetresBefore(const Player& player, int64_t time) {
  const auto known = player.starts.find(time);
  return known == player.starts.end() ? player.distance : known->second;
}

int64_t ValueOf(Call& call, const Row& row) {
  using enum rows::AchievementType;
  const Player& player = call.player();
  switch (Counter(row.type)) {
    case PlayerRank:
      return call.tables.RankAt(player.experience).rank;
    case BlockAreaTotal:
      return player.area;
    case MoveDistanceTotal:  // for an event, only the distance during the event counts
      return MetresBefore(player, row.end) - (row.start == 0 ? 0 : MetresBefore(player, row.start));
    case SpotAttributeCount:
      return SpotsVisited(call, std::atoi(row.target.c_str()));
    default:
      break;
  }
  const auto count = player.counters.find(Counter(row.type));
  return count == player.counters.end() ? 0 : count->second;
}

// Returns when the reward was taken. The reward of an event is available again each time that the event takes
// place.
std::optional<json> Received(Call& call, const Row& row) {
  const auto time = call.Find(kinds::kAchievement, std::to_string(row.id));
  return time && *time >= row.start ? time : std::nullopt;
}

bool Achieved(Call& call, const Row& row) { return ValueOf(call, row) >= row.unlockValue; }

// Returns when the goal was achieved; none if that is unknown. A goal of an event can be achieved again each
// time.
std::optional<int64_t> AchievedAt(Call& call, const Row& row) {
  const auto& achieved = call.player().achieved;
  const auto found = achieved.find(row.id);
  return found != achieved.end() && found->second >= row.start ? std::optional(found->second) : std::nullopt;
}

// Whether the player can already do what the goal counts. Nobody has to take a ride for a goal.
bool IsInReach(Call& call, const Row& row) {
  using enum rows::AchievementType;
  const rows::PlayerRank& rank = call.tables.RankAt(call.player().experience);
  switch (Counter(row.type)) {
    case StampRallyCount:
      return rank.stampRally;
    case WowCount:
      return rank.wow;
    case AutoPaintTotal:
      return rank.convenientFunction;
    case PaintReservedCount:
      return rank.convenientFunction && CountReserved(call, 1) > 0;
    case PostNoteCount:
      return rank.note;
    default:
      return true;
  }
}

// Whether the goal is visible. The goals of a series open one after another, when the rewards are taken.
// Achieved goals of an event stay for some weeks afterwards.
bool Open(Call& call, const Row& row) {
  if (ValueOf(call, row) == 0 && !IsInReach(call, row)) return false;
  if (row.start && call.now < row.start) return false;
  if (row.end && call.now >= row.end && !Achieved(call, row)) return false;
  std::istringstream needed(row.requiredAchievementUnlockIds);
  for (std::string id; std::getline(needed, id, ',');) {
    const auto before = std::ranges::find(call.tables.achievements, std::atoi(id.c_str()), &Row::id);
    if (before == call.tables.achievements.end() || !Received(call, *before)) return false;
  }
  return true;
}

json Status(Call& call, const Row& row) {
  const auto reward = Received(call, row);
  return {{"id", std::to_string(row.id)},
          {"achievementUnlockId", row.id},
          {"achievement",
           {{"type", row.type},
            {"target", row.target},
            {"value", std::to_string(ValueOf(call, row))},
            {"updated", AchievedAt(call, row).value_or(call.now)}}},
          {"revealed", call.now},
          {"rewardReceived", reward ? *reward : json(nullptr)},
          {"receivedEarlier", !reward && call.Find(kinds::kAchievement, std::to_string(row.id))}};
}

json Statuses(Call& call) {
  json values = json::array();
  for (const Row& row : call.tables.achievements) {
    if (Open(call, row)) values.push_back(Status(call, row));
  }
  return values;
}

bool IsWaiting(Call& call, const Row& row) {
  return Achieved(call, row) && !Received(call, row) && Open(call, row);
}

// Takes the rewards that were available before the request. Taking them opens the next goals of a series,
// whose rewards must wait, because the player hasn't seen these goals yet.
template <class Wanted>
json Receive(Call& call, Wanted wanted) {
  constexpr int kWalkStone = 1;
  std::vector<Row> waiting;
  std::ranges::copy_if(call.tables.achievements, std::back_inserter(waiting),
                       [&](const Row& row) { return wanted(row) && IsWaiting(call, row); });
  int64_t stones = 0;
  for (const Row& row : waiting) {
    if (row.reward1Type == kWalkStone) stones += row.reward1Count;
    if (row.reward2Type == kWalkStone) stones += row.reward2Count;
    if (row.reward3Type == kWalkStone) stones += row.reward3Count;
    call.Put(kinds::kAchievement, std::to_string(row.id), call.now);
  }
  call.player().free_stones += stones;
  return {{"walkStone", StoneRecord(call, stones)},
          {"unlockStatuses", Statuses(call)},
          {"badge", BadgeRecord(call)}};
}

}  // namespace

void NoteAchieved(Call& call) {
  for (const Row& row : call.tables.achievements) {
    const bool isOn = row.start <= call.now && (row.end == 0 || call.now < row.end);
    if (isOn && !AchievedAt(call, row) && Achieved(call, row)) call.player().achieved[row.id] = call.now;
  }
}

int UnreceivedAchievements(Call& call, bool onlyLimited) {
  return int(std::ranges::count_if(call.tables.achievements, [&](const Row& row) {
    return (!onlyLimited || row.end != 0) && IsWaiting(call, row);
  }));
}

const std::vector<Route> kAchievementRoutes = {
    {"GET", "/my/unlockStatuses", [](Call& call) -> Reply { return json{{"values", Statuses(call)}}; }},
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
