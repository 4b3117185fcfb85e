#include "tiles/tile_cache.h"

#include <gmock/gmock.h>

#include <memory>

namespace {

using namespace tiles;

using Image = std::shared_ptr<const int>;

struct TileCacheTest : testing::Test {
  void Store(int tile, bool counted) { cache.Cache({tile, 0, 15}, std::make_shared<int>(tile), counted); }
  std::vector<int> Held() const {
    std::vector<int> held;
    for (int tile = 0; tile < 20; ++tile) {
      if (const Image image = cache.Find(glm::ivec3(tile, 0, 15))) held.push_back(*image);
    }
    return held;
  }
  TileCache<Image> cache{4};
};

TEST_F(TileCacheTest, UncountedKeepsTheLastStored) {
  for (int tile : {1, 2, 3, 4, 5}) Store(tile, false);
  EXPECT_EQ(Held(), (std::vector{2, 3, 4, 5}));
  Store(2, false);  // stored again, but stays the oldest
  Store(6, false);
  EXPECT_EQ(Held(), (std::vector{3, 4, 5, 6}));
}

TEST_F(TileCacheTest, CountedGrowsWhileInUseAndShrinksAfterwards) {
  for (int tile : {1, 2, 3, 4, 5}) Store(tile, true);
  EXPECT_EQ(Held().size(), 5u);
  Store(1, true);  // tile 1 now has two users
  for (const char* id : {"15-1-0", "15-3-0", "15-4-0", "15-19-0"}) cache.GiveBack(id);
  Store(6, true);
  EXPECT_EQ(Held(), (std::vector{1, 2, 5, 6}));
}

TEST_F(TileCacheTest, APresentEntryKeepsItsObject) {
  Store(1, true);
  cache.Cache({1, 0, 15}, std::make_shared<int>(7), true);
  EXPECT_EQ(Held(), (std::vector{1}));
  cache.GiveBack("15-1-0");
  cache.RemoveUnused();
  EXPECT_EQ(Held(), (std::vector{1}));
  cache.Release("15-1-0");
  EXPECT_TRUE(Held().empty());
}

TEST_F(TileCacheTest, AnEvictedObjectLivesOnWithItsUser) {
  Store(1, false);
  const Image used = cache.Find("15-1-0");
  cache.RemoveUnused();
  EXPECT_EQ(cache.Find("15-1-0"), nullptr);
  EXPECT_EQ(*used, 1);
}

}  // namespace
