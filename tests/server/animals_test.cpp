#include <gtest/gtest.h>

#include "server/town/country.h"
#include "tests/server/walking_player.h"

using namespace server;

// Plants may grow on every block, up to its edge.
TEST(Animals, StandOnTheStreetsAndStayForAWhile) {
  constexpr town::Place kTokyo{35.6812, 139.7671}, kOsaka{34.6937, 135.5023}, kSapporo{43.0687, 141.3508},
      kShore{34.4532, 133.905};
  WalkingPlayer aoi;
  for (const town::Place place : {kTokyo, kOsaka, kSapporo, kShore}) {
    aoi.call.place = place;
    std::size_t seen = 0;
    for (int hour = 0; hour < 24; ++hour) {
      const json animals = AnimalsNear(aoi.call);
      for (const json& animal : animals) {
        const town::Place at{animal["latitude"], animal["longitude"]};
        EXPECT_TRUE(town::Japan().IsLand(town::FromPlace(at))) << animal;
        EXPECT_TRUE(aoi.town.BlocksTouched(at, 2.5).empty()) << animal;
        EXPECT_FALSE(aoi.town.BlocksTouched(at, 20).empty()) << animal;
      }
      seen += animals.size();
      aoi.call.now += 60;
      EXPECT_EQ(AnimalsNear(aoi.call), animals);
      aoi.call.now += 3540;
    }
    EXPECT_GT(seen, 24u) << "more than one at a time";
  }
}
