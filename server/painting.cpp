#include "server/painting.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "framework/maths/random_pickup.h"
#include "server/post.h"
#include "server/regions.h"
#include "server/town/chance.h"

namespace server {

namespace {

using FixtureType = rows::BlockFixtureType;

// Whether the block can be painted from afar, as the map offers it: it is beside a painted block, or one of
// the last blocks of its quarter.
bool IsInReachFromAfar(Call& call, const std::string& id, town::Quarter quarter) {
  const auto isPainted = [&](const std::string& other) {
    return LoadBlock(call, other).number == BlockState::kPainted;
  };
  return std::ranges::any_of(call.town.BlocksBeside(id), isPainted) ||
         PercentOf(call, town::RegionsAround(quarter)[0]) >= rows::kLastBlocksFrom;
}

// Returns the chances and the daily limit of harvests in the current period.
const rows::HarvestEarning* HarvestsOf(const Call& call) {
  const auto row = std::ranges::find_if(call.tables.harvests, [&](const rows::HarvestEarning& each) {
    return call.now >= each.startTime && call.now < each.endTime;
  });
  return row != call.tables.harvests.end() ? &*row : nullptr;
}

}  // namespace

BlockState LoadBlock(Call& call, const std::string& id) {
  auto row =
      call.store.Query("SELECT state, fixture, visited, harvested FROM blocks WHERE player = ? AND block = ?",
                       call.playerId, id);
  if (!row.Next()) return {};
  return {row.Number(0), row.Number(1), call.Past(row.Number(2)), call.Past(row.Number(3))};
}

bool IsVisitDue(Call& call, const std::string& id, int64_t time) {
  const BlockState state = LoadBlock(call, id);
  if (state.number != BlockState::kPainted) return true;
  return time >= (state.harvested != 0 ? state.harvested + call.tables.Constant("NEXT_HARVEST_TIME")
                                       : state.visited + call.tables.Constant("VISIT_EXPIRE_TIME"));
}

bool IsRipe(Call& call, const BlockState& state) {
  const auto* harvests = HarvestsOf(call);
  return call.tables.FixtureType(int(state.fixture)) == FixtureType::HarvestField &&
         call.now >= state.harvested + call.tables.Constant("NEXT_HARVEST_TIME") && harvests != nullptr &&
         HarvestOfToday(call) < harvests->maxStones;
}

int64_t ExperienceOf(const town::BlockFacts& block) {
  return std::max<int64_t>(1, std::llround(block.area) / 70);  // 100 for an average block
}

int64_t PriceOf(const town::BlockFacts& block) {
  return std::clamp<int64_t>(int64_t(block.area / 250), 5, 100);
}

Touch TouchOf(Call& call, bool isRide, int64_t time) {
  if (!isRide) return Touch::Walk;
  return HasEfficacy(call, rows::EfficacyKind::AutoPaint, time) ? Touch::Paint : Touch::Pass;
}

int64_t Earned(int64_t whole, bool isWalked) {
  constexpr int kPart = 10;
  return isWalked ? whole : (whole + kPart - 1) / kPart;
}

Painting::Painting(Call& call, Tells tells) : call_(call), tells_(tells) {}

bool Painting::Apply(const std::string& id, Touch touch, int64_t time) {
  const auto block = call_.town.FindBlock(id);
  if (!block) return false;
  BlockState state = LoadBlock(call_, id);
  json result{{"blockId", id}, {"usedQmp", 0}, {"criterionBoxReward", nullptr}, {"harvestReward", nullptr}};
  const bool wasPainted = state.number == BlockState::kPainted, paints = !wasPainted && touch != Touch::Pass;
  if (touch == Touch::Remote) {
    if (wasPainted)
      throw Refusal{400,
                    NetworkError::BAD_REQUEST_INVALID_BLOCK_STATE_CHANGE,
                    {"このブロックはもう塗られています。", "This block is painted already."}};
    if (!IsInReachFromAfar(call_, id, block->quarter))
      throw Refusal{
          400,
          NetworkError::BAD_REQUEST_INVALID_BLOCK_STATE_CHANGE,
          {"このブロックは、まだ遠くからは塗れません。", "This block can't be painted from afar yet."}};
    if (!SpendPoints(call_, PriceOf(*block)))
      throw Refusal{
          400, NetworkError::BAD_REQUEST_OUT_OF_QMP, {"WPが足りません。", "You don't have enough WP."}};
    result["usedQmp"] = PriceOf(*block);
  }
  if (paints) {
    const bool isWalked = touch == Touch::Walk;
    result["criterionBoxReward"] = OpenBox(call_, id, *block, isWalked, tells_.boxes ? nullptr : &unseen_);
    Paint(*block, town::Mix(int64_t(std::hash<std::string>()(id)), 0, 1), time, state, result);
    paintExperience_ += Earned(ExperienceOf(*block), isWalked);
    if (!isWalked) call_.store.Run("INSERT OR IGNORE INTO unwalked VALUES(?, ?)", call_.playerId, id);
  } else if (!wasPainted) {
    state.number = BlockState::kVisited;
    time = call_.now;  // it glows for a day, however late the ride is reported
  } else if (touch == Touch::Tap) {
    Tap(state, result);
  }
  if (touch == Touch::Walk) Reach(id);
  if (touch != Touch::Remote) {
    // If a harvested field has had time to grow again, this visit makes it ripe.
    if (time >= state.harvested + call_.tables.Constant("NEXT_HARVEST_TIME")) state.harvested = 0;
    state.visited = std::max(state.visited, time);
    if (touch == Touch::Reap && wasPainted) Harvest(state, result);
  }
  call_.store.Run("INSERT OR REPLACE INTO blocks VALUES(?, ?, ?, ?, ?, ?)", call_.playerId, id, state.number,
                  state.fixture, state.visited, state.harvested);
  result["stateNumber"] = state.number;
  result["fixtureId"] = OrNull(state.fixture);
  result["lastVisitTime"] = OrNull(state.visited);
  result["lastHarvestTime"] = OrNull(state.harvested);
  blocks_.push_back(std::move(result));
  return paints;
}

void Painting::Reach(const std::string& id) {
  const char* kReach = "DELETE FROM unwalked WHERE player = ? AND block = ? RETURNING 1";
  if (!call_.store.Query(kReach, call_.playerId, id).Next()) return;
  const int64_t whole = ExperienceOf(*call_.town.FindBlock(id));
  paintExperience_ += whole - Earned(whole, false);
}

json Painting::PlayerUpdates(Call& call) {
  const Player& player = call.player();
  return {{"qmp", PointsRecord(call)},
          {"rankExp", std::to_string(player.experience)},
          {"maxBlockArea", std::to_string(player.largest_block)},
          {"totalBlockArea", std::to_string(player.area)},
          {"wow", {{"updated", call.Past(player.last_wow)}}},
          {"harvest", HarvestRecord(call)}};
}

json Painting::Finish(int64_t spent) {
  const int64_t experience = paintExperience_ + harvestExperience_;
  const int64_t earned = AddExperience(call_, experience) + harvestedStones_;
  if (SendTreasure(call_, unseen_)) sentBoxes_ = unseen_.boxes;
  return {{"playerId", call_.playerId},
          {"blocks", blocks_},
          {"playerUpdates", PlayerUpdates(call_)},
          {"fieldEfficacies", EfficacyRecords(call_)},
          {"blockBonuses", bonuses_},
          {"badge", BadgeRecord(call_)},
          {"addedRankExps",
           {{"total", std::to_string(experience)},
            {"harvest", std::to_string(harvestExperience_)},
            {"paint", std::to_string(paintExperience_)}}},
          {"addedRankExp", std::to_string(experience)},
          {"walkStone", StoneRecord(call_, earned, spent)}};
}

void Painting::Paint(const town::BlockFacts& block, uint64_t draw, int64_t time, BlockState& state,
                     json& result) {
  const bool green = block.use == town::Use::Park || block.use == town::Use::Shrine;
  const auto type = green || draw % 8 == 0 ? FixtureType::HarvestField
                    : draw % 8 == 1        ? FixtureType::Tappable
                                           : FixtureType();
  state.number = BlockState::kPainted;
  state.fixture = call_.tables.Fixture(type, draw);

  json percents = json::array();
  for (const town::RegionFacts& region : town::RegionsAround(block.quarter)) {
    if (block.isFarOut) break;
    const int64_t painted = PaintedIn(call_, region.id) + 1;
    call_.store.Run("INSERT OR REPLACE INTO regions VALUES(?, ?, ?)", call_.playerId, region.id, painted);
    const int64_t before = Percent(painted - 1, region), after = Percent(painted, region);
    percents.push_back({{"blockId", region.id},
                        {"blockLevel", region.level},
                        {"blockName", call_.Say(region.name)},
                        {"beforePercent", before},
                        {"afterPercent", after}});
    if (IsNewlyWhole(call_, region)) Complete(region);
  }
  result["blockPercents"] = percents;

  Player& player = call_.player();
  const int64_t area = std::llround(block.area);
  player.area += area;
  player.largest_block = std::max(player.largest_block, area);
  ++player.counters[Counter::BlockPaintCount];
  if (HasEfficacy(call_, rows::EfficacyKind::AutoPaint, time)) ++player.counters[Counter::AutoPaintTotal];
}

void Painting::CompleteRegions() {
  std::vector<std::string> begun;
  auto row = call_.store.Query("SELECT region FROM regions WHERE player = ?", call_.playerId);
  while (row.Next()) begun.push_back(row.Text(0));
  for (const std::string& id : begun) {
    const auto region = town::FindRegion(id);
    if (region && IsNewlyWhole(call_, *region)) Complete(*region);
  }
}

void Painting::Complete(const town::RegionFacts& region) {
  constexpr int kBonus = 50;
  if (region.level == 2) ++call_.player().counters[Counter::BlockPercent100Count];
  if (WithSameBlocks(region).id != region.id) return;
  json reward;  // null if the reward waits among the presents
  if (tells_.areas) {
    AddPoints(call_, kBonus);
    reward = {{"type", 0}, {"count", kBonus}, {"premiumRatio", 1}};
  } else {
    SendAreaBonus(call_, region, kBonus);
  }
  bonuses_.push_back({{"block", {{"id", region.id}, {"name", call_.Say(region.name)}, {"lv", region.level}}},
                      {"reward", std::move(reward)}});
}

void Painting::Tap(BlockState& state, json& result) {
  switch (call_.tables.FixtureType(int(state.fixture))) {
    case FixtureType::Tappable:  // a tap changes the look of the block
      state.fixture = call_.tables.Fixture(FixtureType::Tappable, town::Mix(call_.now, state.fixture, 2));
      break;
    case FixtureType::HarvestField:
      if (state.harvested == 0 && state.visited + call_.tables.Constant("VISIT_EXPIRE_TIME") > call_.now)
        Harvest(state, result);
      break;
    default:
      break;
  }
}

void Painting::Harvest(BlockState& state, json& result) {
  if (!IsRipe(call_, state)) return;  // once the day's limit is reached, fields keep their harvest
  constexpr int kExperience = 10;
  Player& player = call_.player();
  const int64_t stones =
      Yield(town::Mix(call_.now, state.fixture, player.counters[Counter::BlockPaintCount] + blocks_.size()));
  state.harvested = call_.now;
  call_.Put(kinds::kHarvest, std::to_string(DayOf(call_.now)), HarvestOfToday(call_) + stones);
  player.free_stones += stones;
  player.counters[Counter::WalkStoneTotal] += stones;
  harvestedStones_ += stones;
  harvestExperience_ += kExperience;
  result["harvestReward"] = {{"walkStones", stones}, {"rankExp", kExperience}};
}

// Returns the walk stones that a field yields, according to the chances of the current period and its daily
// limit.
int64_t Painting::Yield(uint64_t draw) {
  const auto& row = *HarvestsOf(call_);
  const double rates[] = {row.dropRate1, row.dropRate2, row.dropRate3, row.dropRate4, row.dropRate5};
  const int stones[] = {row.dropStones1, row.dropStones2, row.dropStones3, row.dropStones4, row.dropStones5};
  const size_t drop = framework::RandomPickup::GetRandomIndex(rates, town::ShareOf(draw));
  return drop != std::size(stones)
             ? std::clamp<int64_t>(row.maxStones - HarvestOfToday(call_), 0, stones[drop])
             : 0;
}

}  // namespace server
