#include "server/regions.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "server/painting.h"
#include "server/post.h"

namespace server {
namespace {

// Tests with Toshima, an island that is a single town without quarters.
struct Regions : testing::Test {
  Regions() {
    call.playerId = "me";
    call.loaded.emplace().experience = tables.ranks.back().rankExp;  // the highest rank: no further presents
    ids = town.BlocksTouched({34.52, 139.28}, 2500);
  }
  std::vector<json> AreaBonuses() {
    std::vector<json> bonuses = Presents(call);
    std::erase_if(bonuses, [](const json& present) { return present["walkingPoints"] == 0; });
    return bonuses;
  }
  json Paint(const std::string& id) {
    Painting painting(call);
    painting.Apply(id, Touch::Walk);
    return painting.Finish();
  }

  Store store{""};
  town::Town town;
  const Tables tables{MASTERDATA_FOLDER};
  Call call{store, town, tables, 1'700'000'000};
  std::vector<std::string> ids;
};

TEST_F(Regions, AreWholeWithTheirLastBlockAndToldOnce) {
  ASSERT_EQ(ids.size(), 412);
  for (const std::string& id : ids) {
    const json reply = Paint(id);
    const bool isLast = id == ids.back();
    for (const json& percent : reply["blocks"][0]["blockPercents"]) {
      if (percent["blockLevel"].get<int>() > 3) continue;
      const auto painted = int64_t(&id - ids.data()) + 1;
      EXPECT_EQ(percent["afterPercent"], painted * 100 / 412);
    }
    ASSERT_EQ(reply["blockBonuses"].size(), isLast) << "its only quarter is the town itself";
    if (isLast) EXPECT_EQ(reply["blockBonuses"][0]["block"]["id"], "m13362");
  }
  EXPECT_EQ(call.player().counters[Counter::BlockPercent100Count], 1);
  Painting(call, Painting::kNothing).CompleteRegions();
  EXPECT_TRUE(AreaBonuses().empty());
}

// The map marks the last blocks of a quarter, including those without a painted neighbour.
TEST_F(Regions, LastBlocksArePaintedFromAfarWhereverTheyLie) {
  const std::string lonely = ids[0];
  const std::vector<std::string> beside = town.BlocksBeside(lonely);
  std::erase_if(ids,
                [&](const std::string& id) { return id == lonely || std::ranges::count(beside, id) > 0; });
  constexpr size_t kEnough = 330;  // 80 percent of the 412 blocks
  for (size_t i = 0; i < kEnough; ++i) {
    if (i + 1 == kEnough) EXPECT_THROW(Painting(call).Apply(lonely, Touch::Remote), Refusal);
    Paint(ids[i]);
  }
  const int64_t before = PointsOf(call);
  EXPECT_TRUE(Painting(call).Apply(lonely, Touch::Remote));
  EXPECT_EQ(PointsOf(call), before - PriceOf(*town.FindBlock(lonely)));
}

// A new version of the map may lack the blocks that were still unpainted.
TEST_F(Regions, ThatAreWholeOnANewMapAreToldOnceAtTheNextLogin) {
  for (const std::string& id : ids)
    store.Run("INSERT INTO blocks VALUES('me', ?, ?, 0, 0, 0)", id, BlockState::kPainted);
  CountRegions(store, town);
  for (int logins = 0; logins < 2; ++logins) {
    Painting(call, Painting::kNothing).CompleteRegions();
    ASSERT_EQ(AreaBonuses().size(), 1);
    EXPECT_THAT(AreaBonuses()[0]["reasonFreeMsg"].get<std::string>(), testing::HasSubstr("m13362"));
  }
}

// The map shows the shapes of smaller regions that are partly painted. From the greatest distance, it shows
// marks.
TEST_F(Regions, TellWhatIsPaintedInThem) {
  const struct {
    size_t painted;
    double share, ofPrefecture;
  } cases[] = {{1, .0025, .0001}, {200, .4855, .0009}};
  for (size_t done = 0; const auto& [painted, share, ofPrefecture] : cases) {
    while (done < painted) Paint(ids[done++]);
    const json told = TellPercents(call, {"q-715", "m13362", "p13", "japan", "p14", "nowhere"});
    EXPECT_FALSE(told[0].contains("parts"));
    EXPECT_EQ(told[1]["parts"], json::array({{{"blockId", "q-715"}, {"share", share}}}));
    EXPECT_EQ(told[2]["parts"], json::array({{{"blockId", "m13362"}, {"share", share}}}));
    EXPECT_EQ(told[3]["parts"], json::array({{{"blockId", "p13"}, {"share", ofPrefecture}}}));
    ASSERT_EQ(told[3]["places"].size(), 1);
    EXPECT_EQ(told[3]["places"][0]["painted"], painted);
    EXPECT_NEAR(told[3]["places"][0]["lat"].get<double>(), 34.52, .02);
    for (const json& none : {told[4], told[5]}) EXPECT_FALSE(none.contains("parts"));
    EXPECT_EQ(told[5]["percent"], nullptr);
  }
}

TEST_F(Regions, FarOutAtSeaBlocksCountForNone) {
  const std::string id = town.BlocksTouched({30.484, 140.303}, 300).at(0);  // on the island of Torishima
  const json block = Paint(id)["blocks"][0];
  EXPECT_EQ(block["stateNumber"], int64_t(BlockState::kPainted));
  EXPECT_TRUE(block["blockPercents"].empty());
  CountRegions(store, town);
  EXPECT_EQ(PaintedIn(call, "japan"), 0);
}

}  // namespace
}  // namespace server
