#include <gmock/gmock.h>

#include <algorithm>
#include <set>

#include "server/painting.h"
#include "server/post.h"
#include "server/regions.h"
#include "server/routes/routes.h"
#include "server/treasure.h"
#include "tests/server/walking_player.h"

namespace server {
namespace {

constexpr town::Place kHere{35.6812, 139.7671};

// Tests with all blocks of a quarter. The player stands on the first one.
struct UnseenPaints : testing::Test {
  UnseenPaints() {
    call.playerId = "me";
    call.place = kHere;
    call.loaded.emplace().prepaid_paints = 10'000;
    const std::string here = town.BlocksTouched(kHere, 1)[0];
    quarter = QuarterOf(here);
    ids = town.BlocksTouched(kHere, 1500);
    std::erase_if(ids, [&](const std::string& id) { return QuarterOf(id).id != quarter.id; });
    std::iter_swap(ids.begin(), std::ranges::find(ids, here));
  }
  town::RegionFacts QuarterOf(const std::string& id) {
    return town::RegionsAround(town.FindBlock(id)->quarter)[0];
  }

  Store store{""};
  town::Town town;
  const Tables tables{MASTERDATA_FOLDER};
  Call call{store, town, tables, 1'700'000'000};
  town::RegionFacts quarter;
  std::vector<std::string> ids;
};

TEST_F(UnseenPaints, BoxesAndTheWholeAreaComeAsPresents) {
  ASSERT_EQ(ids.size(), town::TotalsOfJapan().BlocksIn(quarter));
  const auto boxes = std::ranges::count_if(
      ids, [&](const std::string& id) { return BoxOn(tables, id, *town.FindBlock(id)) != 0; });
  ASSERT_GT(boxes, 0);
  call.player().experience = tables.ranks.back().rankExp;  // the highest rank: no new rank brings points
  const int64_t points = PointsOf(call);
  EXPECT_EQ(Pass(call, ids, call.now).size(), ids.size());
  EXPECT_TRUE(call.events.empty()) << "nothing is in the bag yet";

  call.english = true;
  const std::vector<json> presents = Presents(call);
  EXPECT_GT(presents.size(), 1);
  const auto bonus =
      std::ranges::find(presents, 1000001, [](const json& p) { return p["reasonType"].get<int>(); });
  ASSERT_NE(bonus, presents.end());
  const json area = json::parse((*bonus)["reasonFreeMsg"].get<std::string>());
  EXPECT_EQ(area["blockId"], quarter.id);
  EXPECT_THAT(area["blockName"].get<std::string>(), testing::Not(testing::HasSubstr("Japan")))
      << "the game runs all names together";
  EXPECT_EQ(PointsOf(call), points);
  call.body = {{"ids", json::array({(*bonus)["id"]})}};
  const auto receive =
      std::ranges::find(kInboxRoutes, std::string("/my/presentBoxes/receive2"), &Route::path);
  for (int repeats = 0; repeats < 2; ++repeats) receive->handle(call);
  EXPECT_EQ(PointsOf(call), points + 50);
}

TEST_F(UnseenPaints, WhatManyBoxesHeldIsOnePresentOfEachKind) {
  Pass(call, town.BlocksTouched(kHere, 1000), call.now);
  std::vector<int> gifts;  // ids of items; 0 for walk stones
  for (const json& present : Presents(call)) {
    if (present["walkingPoints"] != 0) continue;  // skips the present for a completed area
    gifts.push_back(present["item"].is_null() ? 0 : present["item"]["id"].get<int>());
  }
  EXPECT_GT(gifts.size(), 3);
  EXPECT_EQ(std::set(gifts.begin(), gifts.end()).size(), gifts.size());
}

// From a ride, a box brings a tenth of its walk stones. Less than a whole one isn't sent yet.
TEST_F(UnseenPaints, ABoxCountsAsSentIfAPresentHasCome) {
  std::set<bool> results;
  for (const std::string& id : town.BlocksTouched(kHere, 1000)) {
    if (BoxOn(tables, id, *town.FindBlock(id)) == 0) continue;
    const size_t before = Presents(call).size();
    Painting ride(call, Painting::kNothing);
    ride.Apply(id, Touch::Paint);
    ride.Finish();
    const bool isSent = Presents(call).size() > before;
    EXPECT_EQ(ride.sentBoxes(), isSent);
    results.insert(isSent);
  }
  EXPECT_EQ(results.size(), 2) << "both happen";
}

TEST_F(UnseenPaints, AVisitIsDueOnceADayAndWhenAFieldHasGrown) {
  const int64_t hour = 3600, grown = tables.Constant("NEXT_HARVEST_TIME");
  const struct {
    int64_t state, visited, harvested;  // `visited` and `harvested`: seconds ago
    bool isDue;
    int64_t asked = 0;  // seconds since the visit took place
  } cases[] = {{BlockState::kBlank, 0, 0, true},
               {BlockState::kPainted, hour, 0, false},
               {BlockState::kPainted, hour, 0, false, 2 * hour},
               {BlockState::kPainted, kDay, 0, true},
               {BlockState::kPainted, 2 * kDay, hour, false},
               {BlockState::kPainted, hour, grown, true}};
  for (const auto& c : cases) {
    store.Run("INSERT OR REPLACE INTO blocks VALUES('me', ?, ?, 1, ?, ?)", ids[0], c.state,
              call.now - c.visited, c.harvested != 0 ? call.now - c.harvested : 0);
    EXPECT_EQ(IsVisitDue(call, ids[0], call.now - c.asked), c.isDue) << &c - cases;
  }
}

TEST_F(UnseenPaints, AnAreaThatWowCompletesIsCelebratedAtOnce) {
  Pass(call, {ids.begin() + 1, ids.end()}, call.now);
  call.body = {{"useWowType", "Wow"}};
  const auto wow = std::ranges::find(kBlockRoutes, std::string("/my/states/happy"), &Route::path);
  const json bonuses = json::parse(wow->handle(call).text)["blockBonuses"];
  ASSERT_EQ(bonuses.size(), 1);
  EXPECT_EQ(bonuses[0]["block"]["id"], quarter.id);
}

// The player is told immediately that an area is complete, while its points wait among the presents.
TEST_F(UnseenPaints, AnAreaThatAWalkCompletesIsToldAtOnce) {
  Pass(call, {ids.begin() + 1, ids.end()}, call.now);
  Painting walk(call, Painting::kNothing);
  walk.Apply(ids[0], Touch::Walk, call.now);
  const json bonuses = walk.Finish()["blockBonuses"];
  ASSERT_EQ(bonuses.size(), 1);
  EXPECT_EQ(bonuses[0]["block"]["id"], quarter.id);
  EXPECT_TRUE(bonuses[0]["reward"].is_null());
}

// The state may come from a version in which the country had other regions.
TEST_F(UnseenPaints, WhatWasPaintedCountsInTheRegionsOfToday) {
  Pass(call, {ids.begin(), ids.begin() + 10}, call.now);
  const auto painted = [&] {
    std::vector<int64_t> counts;
    for (const auto& region : town::RegionsAround(quarter.number))
      counts.push_back(PaintedIn(call, region.id));
    return counts;
  };
  EXPECT_THAT(painted(), testing::Each(10));
  store.Run("UPDATE regions SET region = 's' || region");
  store.Run("INSERT INTO blocks VALUES('me', '1-1-1', 2, 0, 0, 0)");  // a painted block, now in the sea
  CountRegions(store, town);
  EXPECT_THAT(painted(), testing::Each(10));
  EXPECT_EQ(PaintedIn(call, "s" + quarter.id), 0);
}

}  // namespace
}  // namespace server
