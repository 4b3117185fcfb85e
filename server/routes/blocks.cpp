#include <fmt/format.h>

#include <algorithm>

#include "server/painting.h"
#include "server/place.h"
#include "server/regions.h"
#include "server/reserved.h"
#include "server/routes/routes.h"
#include "server/town/chance.h"
#include "server/treasure.h"
#include "server/way_gains.h"

namespace server {

namespace {

// What painting everything around the player would change. It is free once its recovery time is over, and
// costs walk stones until then.
struct RangePaint {
  std::vector<std::string> blocks;  // all in reach
  int64_t recovered = 0;            // since when it is free
  int64_t unpainted = 0, useful = 0;
};

// The circle counts as it was when the player asked.
RangePaint LookAround(Call& call) {
  const double radius = CircleAt(call, call.MadeAt()) * call.tables.Constant("WOW_RANGE_RATE");
  RangePaint paint{call.town.BlocksTouched(call.place, radius),
                   call.Past(call.player().last_wow) + call.tables.Constant("WOW_RECOVER_TIME")};
  for (const std::string& id : paint.blocks) {
    const BlockState state = LoadBlock(call, id);
    const bool isUnpainted = state.number != BlockState::kPainted;
    paint.unpainted += isUnpainted;
    // Fields yield less than a range paint costs.
    paint.useful += isUnpainted || (paint.recovered <= call.now && IsRipe(call, state));
  }
  return paint;
}

// Returns the states of many blocks. Because this is the most frequent call, it uses one SQL statement and
// writes the JSON text directly.
Reply ReadStates(Call& call) {
  std::string ids = "[";
  for (const std::string& id : call.Params("blockIds[]")) {
    if (call.town.FindBlock(id)) ids += (ids.size() > 1 ? ",\"" : "\"") + id + '"';
  }
  ids += ']';
  auto row = call.store.Query(
      "SELECT value, state, fixture, visited, harvested FROM json_each(?) LEFT JOIN blocks ON player = ? AND "
      "block = value",
      ids, call.playerId);
  fmt::memory_buffer text;
  const auto add = [&](std::string_view piece) { text.append(piece); };
  const auto addNumber = [&](std::string_view name, int64_t value) {
    add(name);
    add(value ? std::string_view(fmt::format_int(value).c_str()) : "null");
  };
  while (row.Next()) {
    const std::string id = row.Text(0);
    add(text.size() ? R"(,{"blockId":")" : R"({"blockId":")");
    add(id);
    add(R"(","stateNumber":)");
    add(fmt::format_int(row.Number(1)).c_str());
    addNumber(R"(,"fixtureId":)", row.Number(2));
    addNumber(R"(,"lastVisitTime":)", call.Past(row.Number(3)));
    addNumber(R"(,"lastHarvestTime":)", call.Past(row.Number(4)));
    const town::BlockFacts block = *call.town.FindBlock(id);
    const int box = row.Number(1) == BlockState::kPainted ? 0 : BoxOn(call.tables, id, block);
    add(R"(,"criterionBox":)");
    add(box != 0 ? fmt::format(R"({{"id":{}}})", box) : "null");
    addNumber(R"(,"remoteQmp":)", PriceOf(block));
    add("}");
  }
  return fmt::format(R"({{"values":[{}]}})", std::string_view(text.data(), text.size()));
}

Reply Change(Call& call, Touch touch) {
  Painting painting(call);
  for (const std::string& id : ReadIds(call.body.at("blockIds"))) painting.Apply(id, touch);
  return painting.Finish();
}

Reply Visit(Call& call) { return Change(call, TouchOf(call, ComesByRide(call), call.now)); }

// The game can't count this itself: its map may end before the reach does, and be out of date.
Reply OfferRange(Call& call) {
  const RangePaint paint = LookAround(call);
  return json{{"unpainted", paint.unpainted},
              {"useful", paint.useful},
              {"lat", call.place.lat},
              {"lng", call.place.lng},
              {"time", call.now}};
}

// Paints everything around the player. It isn't used up if it brings nothing.
Reply PaintRange(Call& call) {
  const int64_t used = call.MadeAt();
  // The player may have moved since the offer, and the circle may have changed.
  if (const json& offer = call.body["offer"]; !offer.is_null()) {
    call.place = ReadPlace(offer);
    call.asked = offer.at("time");
  }
  const RangePaint paint = LookAround(call);
  const json& type = call.body.at("useWowType");
  const bool stones = type == "WalkStone" || type == 1, isFree = paint.recovered <= call.now;
  if (paint.useful == 0 || (!isFree && !stones))
    throw Refusal{
        400,
        NetworkError::BAD_REQUEST,
        {"まだ使えないか、塗るところがありません。", "It isn't ready yet, or has nothing to paint."}};
  Player& player = call.player();
  int64_t spent = 0;
  if (isFree) {  // even if the player was going to pay
    player.last_wow = std::max(paint.recovered, used);
  } else {
    const auto* product = call.tables.ItemProduct("wow");
    spent = product ? product->purchasePrice : 10;
    SpendStones(call, spent);
  }
  ++player.counters[Counter::WowCount];
  Painting painting(call, {.boxes = false});
  for (const std::string& id : paint.blocks) painting.Apply(id, Touch::Reap);
  const json changes = painting.Finish(spent);
  return json{{"reservedBlockIds", paint.blocks},
              {"lastProcessedTimestamp", call.now * 1000},
              {"useWowResult",
               {{"requested", int(stones)},
                {"actual", int(spent > 0)},
                {"usedWalkStone", spent},
                {"painted", paint.unpainted}}},
              {"blockBonuses", changes["blockBonuses"]},
              {"playerUpdates", changes["playerUpdates"]},
              {"walkStone", changes["walkStone"]}};
}

// Paints a random place on the main islands.
Reply Random(Call& call) {
  const auto* product = call.tables.ItemProduct("random_state_all");
  const int64_t price = product ? product->purchasePrice : 100;
  SpendStones(call, price);
  town::Chance chance(call.now, int64_t(std::hash<std::string>()(call.playerId)),
                      call.player().counters[Counter::BlockPaintCount]);
  town::Place place;
  Painting painting(call);
  std::string name;
  for (int attempt = 0; attempt < 50 && name.empty(); ++attempt) {  // some places are in the sea
    const double along = chance.Next();
    place = {33.5 + along * 4 + chance.Between(-0.5, 0.5), 132 + along * 8 + chance.Between(-0.5, 0.5)};
    for (const std::string& id : call.town.BlocksTouched(place, 120)) {
      if (LoadBlock(call, id).number == BlockState::kPainted) continue;
      painting.Apply(id, Touch::Paint);
      name = call.Say(town::RegionsAround(call.town.FindBlock(id)->quarter)[0].name);
    }
  }
  if (name.empty())
    throw Refusal{
        400, NetworkError::CONFLICT_STATES_RANDOM, {"もう一度お試しください。", "Please try again."}};
  json record = painting.Finish(price);
  record["random"] = {{"name", name},
                      {"iconId", record["blocks"].back()["fixtureId"]},
                      {"center", {{"lat", place.lat}, {"lng", place.lng}}},
                      {"note", nullptr},
                      {"recentNotes", RecentNotes(call)}};
  return record;
}

// Receives the player's positions, from the running game or later from another device. Other players'
// requests have to wait meanwhile, so it processes only a part of a long walk, and the game sends the rest
// again.
Reply TakeWay(Call& call) {
  constexpr size_t kMostPoints = 1000;
  constexpr double kMostMetres = 20'000;
  struct Told {
    json timestamp;
    ToldPoint point;
  };
  json last = 0;  // time of the last received position, even of an invalid one
  const std::vector<Told> way = ReadEach(call.body.at("visitPoints"), [&](const json& told) {
    last = told.at("timestamp");
    const int64_t time = last.get<int64_t>() / 1000;
    if (time <= 0 || time > call.now + kForGood) throw Refusal{400, NetworkError::BAD_REQUEST, {}};
    const bool isOpen = told.value("foreground", false);
    double radius = std::clamp(told.at("radius").get<double>(), 0., 500.);
    // Only the server knows whether the player had bought a larger circle at that time: the walk may be a
    // recorded one, or the answer to the purchase may have been lost.
    if (HasEfficacy(call, rows::EfficacyKind::CircleRangeUp, time))
      radius = std::max(radius, CircleAt(call, time));
    return Told{last, {{time, ReadPlace(told), radius}, isOpen}};
  });
  std::vector<ToldPoint> points;
  double metres = 0;
  for (size_t i = 0; i < way.size(); ++i) {
    const auto ground = [&](size_t point) { return town::FromPlace(way[point].point.point.place); };
    if (i > 0) metres += glm::length(ground(i) - ground(i - 1));
    if (i == kMostPoints || metres > kMostMetres) {
      last = way[i - 1].timestamp;
      break;
    }
    points.push_back(way[i].point);
  }
  // The open game paints what it passes; only recorded ways leave blocks waiting.
  const bool isRecorded = !std::ranges::all_of(points, &ToldPoint::isOpen);
  const auto countWaiting = [&] { return isRecorded ? CountReserved(call) : 0; };
  const int64_t waiting = countWaiting();
  const Gain gain = TellWay(call, points, points.size() == way.size() && call.body.value("isAll", false));
  return json{{"reservedBlockIds", gain.painted},
              {"lastProcessedTimestamp", last},
              {"metres", gain.metres},
              {"boxes", gain.boxes},
              {"blockBonuses", gain.bonuses},
              {"waiting", countWaiting() - waiting}};
}

Reply TellReserved(Call& call) {
  int64_t most = 0;
  for (const auto& row : call.tables.stones) {
    if (row.param2 == "paint_reserved") most = std::max<int64_t>(most, std::atoll(row.param3.c_str()));
  }
  return json{{"count", CountReserved(call)}, {"limit", most}, {"running", false}};
}

Reply Percents(Call& call) {
  return json{{"blockPercents", TellPercents(call, ReadIds(call.body.at("blockIds")))}};
}

}  // namespace

const std::vector<Route> kBlockRoutes = {
    {"GET", "/my/states", ReadStates},
    {"PUT", "/my/states/visit", Visit, Route::ForgetsAnswers},
    {"PUT", "/my/states/tap", [](Call& call) { return Change(call, Touch::Tap); }, Route::ForgetsAnswers},
    {"PUT", "/my/states/remote", [](Call& call) { return Change(call, Touch::Remote); },
     Route::ForgetsAnswers},
    {"PUT", "/my/states/happy", PaintRange},
    {"GET", "/my/states/happy", OfferRange},
    {"PUT", "/my/states/random", Random},
    {"PUT", "/my/states/bgVisit", TakeWay, Route::ForgetsAnswers},
    {"GET", "/my/states/reservedCount", TellReserved},
    {"PUT", "/my/blockPercents", Percents},
};

}  // namespace server
