#include "server/player.h"

#include <algorithm>

#include "engine/unicode/utf8.h"
#include "server/call.h"
#include "server/post.h"
#include "server/routes/routes.h"
#include "server/sign_ins.h"

namespace server {

namespace {

std::string Count(int64_t value) { return std::to_string(value); }

int64_t Interval(const Call& call) { return std::max(1, call.tables.Constant("QMP_RECOVER_INTERVAL")); }

// Returns when walking points last recovered. They recover once in every interval.
int64_t LastRecovery(Call& call) {
  return call.now - (call.now - call.Past(call.player().points_at)) % Interval(call);
}

}  // namespace

std::string TypableName(std::string_view name) {
  constexpr std::string_view kJoiner = "\u200D", kAsText = "\uFE0E", kAsPicture = "\uFE0F";
  constexpr size_t kEmoji = 4;  // bytes
  std::string typable;
  while (!name.empty()) {
    const auto lead = static_cast<unsigned char>(name[0]);
    const size_t size = lead >= 0xF0 ? kEmoji : lead >= 0xE0 ? 3 : lead >= 0xC0 ? 2 : 1;
    const std::string_view letter = name.substr(0, size);
    if (size < kEmoji && letter != kJoiner && letter != kAsText && letter != kAsPicture) typable += letter;
    name.remove_prefix(letter.size());
  }
  return std::string(engine::Trim(typable));
}

std::string NameOf(const nlohmann::json& body) {
  constexpr size_t kLongest = 40;  // bytes in a player's name
  const std::string name = TypableName(body.at("name").get_ref<const std::string&>());
  if (name.empty() || name.size() > kLongest)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_INVALID_PLAYER_NAME,
                  {"この名前は使えません。", "This name can't be used."}};
  return name;
}

int64_t PointsOf(Call& call) {
  const Player& player = call.player();
  const int64_t most = call.tables.RankAt(player.experience).maxQmp;
  const int64_t steps = (call.now - call.Past(player.points_at)) / Interval(call);
  return std::max(player.points,
                  std::min(most, player.points + steps * call.tables.Constant("QMP_RECOVER_AMOUNT")));
}

void AddPoints(Call& call, int64_t points) {
  Player& player = call.player();
  player.points = PointsOf(call) + points;
  player.points_at = LastRecovery(call);
}

bool SpendPoints(Call& call, int64_t points) {
  if (PointsOf(call) < points) return false;
  AddPoints(call, -points);
  return true;
}

void SpendStones(Call& call, int64_t stones) {
  Overwrite(call, "purse");
  Player& player = call.player();
  if (player.free_stones + player.paid_stones < stones)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_NOT_ENOUGH_POINTS,
                  {"あゆみ石が足りません。", "You don't have enough walk stones."}};
  const int64_t fromFree = std::min(player.free_stones, stones);
  player.free_stones -= fromFree;
  player.paid_stones -= stones - fromFree;
}

int64_t AddExperience(Call& call, int64_t experience) {
  if (experience == 0) return 0;
  Player& player = call.player();
  const int64_t before = player.experience;
  AddPoints(call, 0);  // recovers points up to the maximum of the old rank
  player.experience += experience;
  int64_t stones = 0;
  for (const auto& rank : call.tables.ranks) {
    if (rank.rankExp <= before || rank.rankExp > player.experience) continue;
    stones += rank.walkStone;
    AddPoints(call, rank.qmp);
    CongratulateOnRank(call, rank.rank);
  }
  player.free_stones += stones;
  player.counters[Counter::WalkStoneTotal] += stones;
  return stones;
}

void StartEfficacy(Call& call, int id, int64_t times) {
  const auto* row = call.tables.Efficacy(id);
  if (row == nullptr) return;
  const int64_t duration = row->efficacyDuration * 60 * times;
  if (call.asked != 0 && call.asked + duration / 2 <= call.now)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_OUT_OF_SALE_TERM,
                  {"時間がたったので、始めませんでした。", "It is too late to start this."}};
  std::vector<Efficacy>& all = call.player().efficacies;
  const auto same = std::ranges::find_if(all, [&](const Efficacy& e) {
    return e.runs(call.now) && call.tables.EfficacyKind(e.id) == call.tables.EfficacyKind(id);
  });
  if (same != all.end()) {
    same->duration += duration;
  } else {
    all.push_back({id, call.LatestTime(), duration, call.now});
  }
}

bool HasEfficacy(Call& call, rows::EfficacyKind kind, int64_t time) {
  const std::vector<Efficacy>& all = call.player().efficacies;
  return std::any_of(all.begin(), all.end(), [&](const Efficacy& e) {
    return e.runs(time) && call.tables.EfficacyKind(e.id) == kind;
  });
}

double CircleOf(Call& call) { return CircleAt(call, call.now); }

double CircleAt(Call& call, int64_t time) {
  const auto& rank = call.tables.RankAt(call.player().experience);
  double radius = rank.playerCircle, factor = 1;
  if (rank.convenientFunction) factor += call.tables.Constant("FINISH_COURSE_CIRCLE_RANGE_UP_COEFFICIENT");
  for (const Efficacy& e : call.player().efficacies) {
    if (!e.runs(time) || call.tables.EfficacyKind(e.id) != rows::EfficacyKind::CircleRangeUp) continue;
    const auto& row = *call.tables.Efficacy(e.id);
    radius += row.efficacyValue;
    factor *= 1 + row.efficacyCoefficient;
  }
  return radius * factor;
}

json EfficacyRecords(Call& call) {
  // Old efficacies are kept, because a watch's file may arrive months after the walk.
  std::erase_if(call.player().efficacies, [&](const Efficacy& e) { return e.end() < call.now - kForGood; });
  json records = json::array();
  for (const Efficacy& e : call.player().efficacies) {
    if (!e.runs(call.now)) continue;
    records.push_back(
        {{"fieldEfficacyDataId", e.id}, {"applied", e.begin(call.now)}, {"expire", e.duration}});
  }
  return records;
}

json StoneRecord(Call& call, int64_t earned, int64_t spent) {
  return {{"paidWalkStone", Count(call.player().paid_stones)},
          {"freeWalkStone", Count(call.player().free_stones)},
          {"earned", earned},
          {"spend", spent}};
}

json BadgeRecord(Call& call) {
  return {{"presentBox", WaitingLetters(call)},
          {"achievementUnlock", UnreceivedAchievements(call)},
          {"limitedAchievementUnlock", UnreceivedAchievements(call, true)}};
}

json PointsRecord(Call& call) { return {{"qmp", PointsOf(call)}, {"updated", LastRecovery(call)}}; }

int64_t HarvestOfToday(Call& call) {
  return call.Find(kinds::kHarvest, std::to_string(DayOf(call.now))).value_or(json(0)).get<int64_t>();
}

json HarvestRecord(Call& call) { return {{"updated", call.now}, {"earned", HarvestOfToday(call)}}; }

json PlayerRecord(Call& call) {
  const Player& player = call.player();
  const std::vector<json> earlier = call.All(kinds::kEarlier);  // the player's record from the earlier app
  return {
      {"id", call.playerId},
      {"name", player.name},
      {"rankExp", Count(player.experience)},
      {"gold", player.gold},
      {"qmp", PointsRecord(call)},
      {"maxInventoryCount", player.inventory},
      {"blockFantasticCount",
       player.counters.count(Counter::BlockPaintCount) ? player.counters.at(Counter::BlockPaintCount) : 0},
      {"skinId", player.skin},
      {"maxBlockArea", Count(player.largest_block)},
      {"totalBlockArea", Count(player.area)},
      {"totalMoveDistance", Count(player.distance)},
      {"wow", {{"updated", call.Past(player.last_wow)}}},
      {"orvelMigrated", earlier.empty() ? json(nullptr) : earlier[0]},
      {"noteRemain", {{"count", player.notes_left}}},
      {"appeals", player.appeals},
      {"harvest", HarvestRecord(call)}};
}

}  // namespace server
