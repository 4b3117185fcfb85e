#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "server/routes/routes.h"
#include "server/town/chance.h"

namespace server {

namespace {

constexpr int64_t kDay = 86400;
enum State { kBlank = 0, kVisited = 1, kPainted = 2 };
enum FixtureType { kField = 1, kOrnament = 2 };  // a field to harvest; a look that a tap changes
enum class Touch { Walk, Tap, Remote };

struct BlockState {
  int64_t state = kBlank, fixture = 0, visited = 0, harvested = 0;  // times; 0 never
};

BlockState Load(Call& call, const std::string& id) {
  auto row =
      call.store.Query("SELECT state, fixture, visited, harvested FROM blocks WHERE player = ? AND block = ?",
                       call.player_id, id);
  if (!row.Next()) return {};
  return {row.Number(0), row.Number(1), row.Number(2), row.Number(3)};
}

void Save(Call& call, const std::string& id, const BlockState& s) {
  call.store.Run("INSERT OR REPLACE INTO blocks VALUES(?, ?, ?, ?, ?, ?)", call.player_id, id, s.state,
                 s.fixture, s.visited, s.harvested);
}

// Walking points that painting the block from afar takes.
int64_t Price(const town::BlockFacts& block) { return std::clamp<int64_t>(int64_t(block.area / 400), 5, 60); }

json OrNull(int64_t value) { return value ? json(value) : json(nullptr); }

int64_t Percent(int64_t painted, int64_t blocks) { return std::min<int64_t>(100, painted * 100 / blocks); }

int64_t PaintedIn(Call& call, const std::string& region) {
  auto row =
      call.store.Query("SELECT painted FROM regions WHERE player = ? AND region = ?", call.player_id, region);
  return row.Next() ? row.Number(0) : 0;
}

// What one request does to its blocks, and the reply that tells of it.
class Changes {
 public:
  explicit Changes(Call& call) : call_(call) {}

  bool Touched(const std::string& id, Touch touch) {
    const auto block = call_.town.FindBlock(id);
    if (!block) throw Refusal{400, 1022, "このブロックは変更できません。"};
    BlockState state = Load(call_, id);
    json result{{"blockId", id}, {"usedQmp", 0}, {"criterionBoxReward", nullptr}, {"harvestReward", nullptr}};
    const bool paint = state.state != kPainted;
    if (paint) {
      if (touch == Touch::Remote) {
        if (!SpendPoints(call_, Price(*block)))
          throw Refusal{400, 1007, "ウォーキングポイントが足りません。"};
        result["usedQmp"] = Price(*block);
      }
      Paint(id, *block, state, result);
    } else if (touch == Touch::Remote) {
      throw Refusal{400, 1022, "このブロックはもう塗られています。"};
    } else if (touch == Touch::Tap) {
      Tap(state, result);
    }
    if (touch != Touch::Remote) {
      const bool grown = call_.now >= state.harvested + call_.tables.Constant("NEXT_HARVEST_TIME", 10800);
      if (grown) state.harvested = 0;
      state.visited = call_.now;
    }
    Save(call_, id, state);
    result["stateNumber"] = state.state;
    result["fixtureId"] = state.fixture;
    result["lastVisitTime"] = OrNull(state.visited);
    result["lastHarvestTime"] = OrNull(state.harvested);
    blocks_.push_back(std::move(result));
    return paint;
  }

  json Record(json wow = nullptr, int64_t spent = 0) {
    const int64_t earned = AddExperience(call_, paint_experience_ + harvest_experience_) + harvested_stones_;
    const Player& player = call_.player();
    const std::string total = std::to_string(paint_experience_ + harvest_experience_);
    return {{"playerId", call_.player_id},
            {"blocks", blocks_},
            {"playerUpdates",
             {{"qmp", PointsRecord(call_)},
              {"rankExp", std::to_string(player.experience)},
              {"maxBlockArea", std::to_string(player.largest_block)},
              {"totalBlockArea", std::to_string(player.area)},
              {"wow", {{"updated", player.last_wow}}},
              {"harvest", HarvestRecord(call_)}}},
            {"fieldEfficacies", EfficacyRecords(call_)},
            {"blockBonuses", bonuses_},
            {"badge", BadgeRecord(call_)},
            {"useWowResult", std::move(wow)},
            {"addedRankExps",
             {{"total", total},
              {"harvest", std::to_string(harvest_experience_)},
              {"paint", std::to_string(paint_experience_)}}},
            {"addedRankExp", total},
            {"walkStone", StoneRecord(call_, earned, spent)}};
  }

 private:
  void Paint(const std::string& id, const town::BlockFacts& block, BlockState& state, json& result) {
    const uint64_t draw = town::Mix(int64_t(std::hash<std::string>()(id)), 0, 1);
    const bool green = block.use == town::Use::Park || block.use == town::Use::Shrine;
    const int type = green || draw % 8 == 0 ? kField : draw % 8 == 1 ? kOrnament : 0;
    state.state = kPainted;
    state.fixture = call_.tables.Fixture(type, draw);

    json percents = json::array();
    for (const town::RegionFacts& region : call_.town.RegionsOf(block)) {
      const int64_t painted = PaintedIn(call_, region.id);
      call_.store.Run("INSERT OR REPLACE INTO regions VALUES(?, ?, ?)", call_.player_id, region.id,
                      painted + 1);
      const int64_t before = Percent(painted, region.blocks), after = Percent(painted + 1, region.blocks);
      percents.push_back({{"blockId", region.id},
                          {"blockLevel", region.level},
                          {"blockName", region.name},
                          {"beforePercent", before},
                          {"afterPercent", after}});
      if (before < 100 && after == 100) Complete(region);
    }
    result["blockPercents"] = percents;

    Player& player = call_.player();
    const int64_t area = std::llround(block.area);
    player.area += area;
    player.largest_block = std::max(player.largest_block, area);
    ++player.counters[kPaints];
    paint_experience_ += std::max<int64_t>(1, area / 100);
  }

  void Complete(const town::RegionFacts& region) {
    constexpr int kBonus = 50;
    AddPoints(call_, kBonus);
    ++call_.player().counters[kFullRegions];
    bonuses_.push_back({{"block", {{"id", region.id}, {"name", region.name}, {"lv", region.level}}},
                        {"reward", {{"type", 0}, {"count", kBonus}, {"premiumRatio", 1}}}});
  }

  void Tap(BlockState& state, json& result) {
    switch (call_.tables.FixtureType(int(state.fixture))) {
      case kOrnament:
        state.fixture = call_.tables.Fixture(kOrnament, town::Mix(call_.now, state.fixture, 2));
        break;
      case kField:
        if (state.harvested == 0 && state.visited + kDay > call_.now) Harvest(state, result);
        break;
      default:
        break;
    }
  }

  // Each field yields by the chances of the table, up to its limit a day.
  void Harvest(BlockState& state, json& result) {
    constexpr int kExperience = 10;
    constexpr int64_t kJapan = 9 * 3600;
    Player& player = call_.player();
    if ((player.last_harvest + kJapan) / kDay != (call_.now + kJapan) / kDay) player.harvested_stones = 0;
    int64_t stones = 0;
    for (const auto& row : call_.tables.harvests.harvestearningrecord()) {
      if (call_.now < row.starttime() || call_.now >= row.endtime()) continue;
      double draw = town::Chance(call_.now, state.fixture, player.counters[kPaints] + blocks_.size()).Next();
      const std::pair<double, int> drops[] = {{row.droprate1(), row.dropstones1()},
                                              {row.droprate2(), row.dropstones2()},
                                              {row.droprate3(), row.dropstones3()},
                                              {row.droprate4(), row.dropstones4()},
                                              {row.droprate5(), row.dropstones5()}};
      for (const auto& [rate, count] : drops) {
        if (draw >= 0 && draw < rate) stones = count;
        draw -= rate;
      }
      stones = std::clamp<int64_t>(row.maxstones() - player.harvested_stones, 0, stones);
      break;
    }
    state.harvested = call_.now;
    player.last_harvest = call_.now;
    player.harvested_stones += stones;
    player.free_stones += stones;
    player.counters[kStonesEarned] += stones;
    harvested_stones_ += stones;
    harvest_experience_ += kExperience;
    result["harvestReward"] = {{"walkStones", stones}, {"rankExp", kExperience}};
  }

  Call& call_;
  json blocks_ = json::array(), bonuses_ = json::array();
  int64_t paint_experience_ = 0, harvest_experience_ = 0, harvested_stones_ = 0;
};

// The range paint is free once in a while; in between it costs walk stones.
struct Wow {
  json record;
  int64_t spent;
};

Wow UseWow(Call& call, const json& type) {
  const bool stones = type == "WalkStone" || type == 1;
  Player& player = call.player();
  const bool ready = player.last_wow + call.tables.Constant("WOW_RECOVER_TIME", 43200) <= call.now;
  int64_t spent = 0;
  if (stones || !ready) {
    const auto* product = call.tables.ItemProduct("wow");
    spent = product ? product->purchaseprice() : 10;
    if (!SpendStones(call, spent)) throw Refusal{400, 1008, "ウォークストーンが足りません。"};
  } else {
    player.last_wow = call.now;
  }
  ++player.counters[kWows];
  return {{{"requested", int(stones)}, {"actual", int(spent > 0)}, {"usedWalkStone", spent}}, spent};
}

Reply ReadStates(Call& call) {
  std::string text = R"({"values":[)";
  for (const std::string& id : call.Params("blockIds[]")) {
    const auto block = call.town.FindBlock(id);
    if (!block) continue;
    const BlockState s = Load(call, id);
    const auto number = [](int64_t value) { return value ? std::to_string(value) : std::string("null"); };
    fmt::format_to(
        std::back_inserter(text),
        R"({}{{"blockId":"{}","stateNumber":{},"fixtureId":{},"lastVisitTime":{},"lastHarvestTime":{},)"
        R"("criterionBox":null,"remoteQmp":{}}})",
        text.back() == '[' ? "" : ",", id, s.state, number(s.fixture), number(s.visited), number(s.harvested),
        Price(*block));
  }
  return text + "]}";
}

Reply ChangeAll(Call& call, Touch touch) {
  Wow wow{nullptr, 0};
  if (call.body.contains("useWowType") && !call.body["useWowType"].is_null()) {
    wow = UseWow(call, call.body["useWowType"]);
  }
  Changes changes(call);
  for (const std::string& id : call.body.at("blockIds").get<std::vector<std::string>>())
    changes.Touched(id, touch);
  return changes.Record(wow.record, wow.spent);
}

Reply Happy(Call& call) {
  const Wow wow = UseWow(call, call.body.at("useWowType"));
  const double radius =
      call.tables.RankAt(call.player().experience).playercircle() * call.tables.Constant("WOW_RANGE_RATE", 5);
  const std::vector<std::string> painted = PaintAround(call, call.place, radius);
  return json{{"reservedBlockIds", painted},
              {"lastProcessedTimestamp", call.now * 1000},
              {"useWowResult", wow.record},
              {"playerUpdates",
               {{"qmp", PointsRecord(call)},
                {"rankExp", std::to_string(call.player().experience)},
                {"maxBlockArea", std::to_string(call.player().largest_block)},
                {"totalBlockArea", std::to_string(call.player().area)},
                {"wow", {{"updated", call.player().last_wow}}},
                {"harvest", HarvestRecord(call)}}},
              {"walkStone", StoneRecord(call, 0, wow.spent)}};
}

// Paints a place somewhere on the main islands.
Reply Random(Call& call) {
  const auto* product = call.tables.ItemProduct("random_state_all");
  const int64_t price = product ? product->purchaseprice() : 100;
  if (!SpendStones(call, price)) throw Refusal{400, 1008, "ウォークストーンが足りません。"};
  town::Chance chance(call.now, int64_t(std::hash<std::string>()(call.player_id)),
                      call.player().counters[kPaints]);
  const double along = chance.Next();
  const town::Place place{33.5 + along * 4 + chance.Between(-0.5, 0.5),
                          132 + along * 8 + chance.Between(-0.5, 0.5)};
  Changes changes(call);
  std::string name;
  for (const std::string& id : call.town.BlocksTouched(place, 120)) {
    if (Load(call, id).state == kPainted) continue;
    changes.Touched(id, Touch::Walk);
    name = call.town.RegionsOf(*call.town.FindBlock(id))[0].name;
  }
  if (name.empty()) throw Refusal{400, 1401, "もう一度お試しください。"};
  json record = changes.Record(nullptr, price);
  record["random"] = {{"name", name},
                      {"iconId", 0},
                      {"center", {{"lat", place.lat}, {"lng", place.lng}}},
                      {"note", nullptr},
                      {"recentNotes", RecentNotes(call)}};
  return record;
}

Reply BackgroundVisit(Call& call) {
  json painted = json::array();
  uint64_t last = 0;
  for (const json& point : call.body.at("visitPoints")) {
    const town::Place place{point.at("lat"), point.at("lng")};
    for (std::string& id :
         PaintAround(call, place, std::clamp(point.at("radius").get<double>(), 0.0, 500.0))) {
      painted.push_back(std::move(id));
    }
    last = point.at("timestamp");
  }
  call.player().counters[kBackgroundPaints] += int64_t(painted.size());
  return json{{"reservedBlockIds", painted}, {"lastProcessedTimestamp", last}};
}

Reply Percents(Call& call) {
  json percents = json::array();
  for (const std::string& id : call.body.at("blockIds").get<std::vector<std::string>>()) {
    const auto region = call.town.FindRegion(id);
    percents.push_back({{"blockId", id},
                        {"percent", region ? json(Percent(PaintedIn(call, id), std::max(1, region->blocks)))
                                           : json(nullptr)}});
  }
  return json{{"blockPercents", percents}};
}

}  // namespace

std::vector<std::string> PaintAround(Call& call, town::Place place, double radius) {
  Changes changes(call);
  std::vector<std::string> painted;
  for (const std::string& id : call.town.BlocksTouched(place, radius)) {
    if (changes.Touched(id, Touch::Walk)) painted.push_back(id);
  }
  changes.Record();  // credits the experience
  return painted;
}

const std::vector<Route> kBlockRoutes = {
    {"GET", "/my/states", ReadStates},
    {"PUT", "/my/states/visit", [](Call& call) { return ChangeAll(call, Touch::Walk); }},
    {"PUT", "/my/states/tap", [](Call& call) { return ChangeAll(call, Touch::Tap); }},
    {"PUT", "/my/states/remote", [](Call& call) { return ChangeAll(call, Touch::Remote); }},
    {"PUT", "/my/states/happy", Happy},
    {"PUT", "/my/states/random", Random},
    {"PUT", "/my/states/bgVisit", BackgroundVisit},
    {"GET", "/my/states/reservedCount",
     [](Call&) -> Reply {
       return json{{"count", 0}, {"limit", 100}, {"running", false}};
     }},
    {"PUT", "/my/blockPercents", Percents},
};

}  // namespace server
