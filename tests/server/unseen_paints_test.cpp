#include <gmock/gmock.h>

#include <algorithm>

#include "server/painting.h"
#include "server/post.h"
#include "server/reserved.h"
#include "server/treasure.h"

namespace server {
namespace {

// All blocks of a quarter, passed while the game was closed.
TEST(UnseenPaints, BoxesComeAsPresentsAndTheWholeAreaIsCelebratedLater) {
  Store store("");
  town::Town town;
  const Tables tables(MASTERDATA_FOLDER);
  Call call{store, town, tables, 1'700'000'000};
  call.player_id = "me";
  call.loaded.emplace().prepaid_paints = 10'000;

  constexpr town::Place kHere{35.6812, 139.7671};
  const auto quarterOf = [&](const std::string& id) { return town.RegionsOf(*town.FindBlock(id))[0]; };
  const town::RegionFacts quarter = quarterOf(town.BlocksTouched(kHere, 1)[0]);
  std::vector<std::string> ids = town.BlocksTouched(kHere, 1500);
  std::erase_if(ids, [&](const std::string& id) { return quarterOf(id).id != quarter.id; });
  ASSERT_EQ(ids.size(), quarter.blocks);
  const auto boxes = std::ranges::count_if(
      ids, [&](const std::string& id) { return BoxOn(tables, id, *town.FindBlock(id)) != 0; });
  ASSERT_GT(boxes, 0);

  EXPECT_EQ(PassBlocks(call, ids, call.now).size(), ids.size());
  EXPECT_GE(Presents(call).size(), boxes);
  EXPECT_TRUE(call.events.empty()) << "nothing is in the bag yet";
  EXPECT_EQ(Painting(call).Finish()["blockBonuses"][0]["block"]["id"], quarter.id);
  EXPECT_TRUE(Painting(call).Finish()["blockBonuses"].empty()) << "once";
}

}  // namespace
}  // namespace server
