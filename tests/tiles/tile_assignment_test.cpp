#include "tiles/tile_assignment.h"

#include <gmock/gmock.h>

#include <map>
#include <set>

#include "tiles/convert.h"

namespace {

using namespace tiles;
using engine::GeoPoint;
using enum TileLayer;

// Keeps the tile of each cell, as the loaders do.
struct Cells final : LoaderCells {
  void Setup(int cell, TileLayer layer, const glm::ivec3& tile) override {
    EXPECT_TRUE(held.emplace(std::pair(layer, cell), tile).second) << "set up over another tile";
    requested.insert(CalcTileID(tile));
  }
  bool Teardown(int cell, TileLayer layer, const glm::ivec3&) override {
    const auto tile = held.find({layer, cell});
    if (tile == held.end()) return false;
    dropped.insert(CalcTileID(tile->second));
    held.erase(tile);
    return layer == Raster;
  }
  std::set<std::string> Tiles(TileLayer layer) const {
    std::set<std::string> tiles;
    for (const auto& [place, tile] : held) {
      if (place.first == layer) tiles.insert(CalcTileID(tile));
    }
    return tiles;
  }
  std::map<std::pair<TileLayer, int>, glm::ivec3> held;
  std::set<std::string> requested, dropped;
};

// Returns a point in a tile of zoom 15. `east` and `south` are shares of the tile's size, from its north-west
// corner.
GeoPoint In(int x, int y, double east, double south) {
  return Convert::PixelCoord2Location({(x + east) * 256, (y + south) * 256}, 15);
}

struct TileAssignmentTest : testing::Test {
  bool Update(const GeoPoint& location, float level, bool reset = false) {
    cells.requested.clear();
    cells.dropped.clear();
    return assignment.Update(location, level, reset);
  }
  using Ids = std::set<std::string>;
  Cells cells;
  TileAssignment assignment{cells};
};

TEST_F(TileAssignmentTest, HasEachLayerBeforeItIsShown) {
  const std::vector<TileLayer> all{CityBlocks, MyTiles, Sections, Municipalities, Prefectures, Countries};
  const std::vector<TileLayer> far{Municipalities, Prefectures, Countries};
  const struct {
    int level;
    std::vector<TileLayer> layers;
    std::set<int> rasterZooms;
  } cases[] = {
      {22, all, {13, 15, 17}},
      {18, all, {13, 15, 17}},
      {17, all, {15, 17}},
      {15, all, {13, 15}},
      {14, {CityBlocks, Sections, Municipalities, Prefectures, Countries}, {13, 15}},
      {11, far, {9, 11}},
      {10, far, {9, 11}},
      {8, {Prefectures, Countries}, {7, 9}},
      {3, {Countries}, {3}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.level);
    assignment.SetGoal(static_cast<float>(c.level));
    Update({}, 3);  // far away, where no finer layer stays loaded
    Update(In(28884, 12603, .3, .3), c.level);
    std::vector<TileLayer> shown;
    for (const VectorLayer& layer : kVectorLayers) {
      const Ids tiles = cells.Tiles(layer.layer);
      if (!tiles.empty()) shown.push_back(layer.layer);
      EXPECT_TRUE(tiles.empty() || tiles.size() == 4);
    }
    EXPECT_EQ(shown, c.layers);
    const int first = c.level >= 18 ? 0 : LoaderCells::kNarrow;
    std::set<int> zooms;
    for (const auto& [place, tile] : cells.held) {
      if (place.first != Raster || (place.second < first)) continue;
      EXPECT_EQ(place.second >= LoaderCells::kNarrow, c.level < 18);
      zooms.insert(tile.z);
    }
    for (int zoom : c.rasterZooms) EXPECT_TRUE(zooms.contains(zoom)) << zoom;
  }
}

// The player may zoom out from the street very quickly. Regions that come late would leave the land bare.
TEST_F(TileAssignmentTest, OnTheWayOutNoRegionsAreMissing) {
  constexpr float kStreet = 18.5f;
  const GeoPoint here = In(28884, 12603, .3, .3);
  for (const glm::vec2 window : {glm::vec2(29, 51), {82, 51}}) {
    for (float level = kStreet; level > 8; level -= .7f) {
      assignment.SetReach(window * std::exp2(kStreet - level));
      Update(here, level);
      const auto ofRegions = [](const std::string& tile) {
        return tile.starts_with("10-") || tile.starts_with("8-") || tile.starts_with("6-");
      };
      EXPECT_EQ(std::ranges::any_of(cells.requested, ofRegions), level == kStreet) << level;
    }
    Update(here, 3);
  }
}

// The player may resize the window to any shape.
TEST_F(TileAssignmentTest, FillsThePicture) {
  const struct {
    const char* window;
    glm::vec2 reach;  // a tile of the city's blocks is 1000 wide
    std::size_t tiles;
  } cases[] = {
      {"upright, near", {40, 73}, 4},
      {"upright", {327, 582}, 4},
      {"wide", {1035, 582}, 6},
      {"as wide as a wall", {4000, 582}, 16},  // the number of tiles is limited
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.window);
    assignment.SetReach(c.reach);
    for (const double east : {.1, .3, .6}) {
      const GeoPoint here = In(28884, 12603, east, .3);
      Update(here, 15);
      const Ids shown = cells.Tiles(CityBlocks);
      EXPECT_TRUE(east != .3 || shown.size() == c.tiles) << shown.size();
      for (const glm::vec2 corner : {c.reach, -c.reach, {c.reach.x, -c.reach.y}, {-c.reach.x, c.reach.y}}) {
        if (std::abs(corner.x) > 3000) continue;
        const glm::ivec3 tile = TileAt(Convert::WorldPositionToLocation(here, corner), 15);
        EXPECT_TRUE(shown.contains(CalcTileID(tile))) << corner.x << " " << corner.y;
      }
    }
  }
}

// The sides of a wide window must not show coarser images.
TEST_F(TileAssignmentTest, TheFinestImagesReachTheEdges) {
  for (const glm::vec2 reach : {glm::vec2(164, 291), {466, 291}, {291, 466}}) {
    assignment.SetReach(reach);
    for (const double east : {.1, .3, .6, .9}) {
      const GeoPoint here = In(28884, 12603, east, east);
      Update(here, 16);
      const Ids shown = cells.Tiles(Raster);
      for (const glm::vec2 corner : {reach, -reach, {reach.x, -reach.y}, {-reach.x, reach.y}}) {
        const glm::ivec3 tile = TileAt(Convert::WorldPositionToLocation(here, corner), 17);
        EXPECT_TRUE(shown.contains(CalcTileID(tile))) << corner.x << " " << corner.y;
      }
    }
  }
}

TEST_F(TileAssignmentTest, LoadsTheNearestTilesAndKeepsThoseThatStayNear) {
  Update(In(100, 200, .3, .6), 18);
  EXPECT_EQ(cells.Tiles(CityBlocks), (Ids{"15-99-200", "15-100-200", "15-99-201", "15-100-201"}));
  EXPECT_EQ(cells.Tiles(Sections), (Ids{"13-24-49", "13-25-49", "13-24-50", "13-25-50"}));

  Update(In(100, 200, .45, .6), 18);
  EXPECT_EQ(cells.requested, (Ids{"17-402-801", "17-402-802"})) << "only the finest images move on";
}

TEST_F(TileAssignmentTest, CrossingTheMiddleOfATileExchangesOneColumn) {
  Update(In(100, 200, .49, .6), 18);
  Update(In(100, 200, .51, .6), 18);
  EXPECT_EQ(cells.Tiles(CityBlocks), (Ids{"15-100-200", "15-101-200", "15-100-201", "15-101-201"}));
  EXPECT_TRUE(cells.requested.contains("15-101-200"));
  EXPECT_FALSE(cells.requested.contains("15-100-200"));
  EXPECT_TRUE(cells.dropped.contains("15-99-200"));
}

TEST_F(TileAssignmentTest, AHiddenLayerComesBackWithTheSameTiles) {
  const GeoPoint here = In(100, 200, .3, .6);
  Update(here, 15);
  const Ids city = cells.Tiles(CityBlocks);
  Update(here, 10);
  EXPECT_TRUE(cells.Tiles(CityBlocks).empty());
  Update(here, 15);
  EXPECT_EQ(cells.Tiles(CityBlocks), city);
}

// Between the quarters and the blocks, nothing is loaded again, and nothing late.
TEST_F(TileAssignmentTest, BlocksAreThereBeforeTheCamera) {
  const GeoPoint here = In(100, 200, .3, .6);
  const auto move = [&](float level, float goal) {
    assignment.SetGoal(goal);
    assignment.SetReach(glm::vec2(400, 700) * std::exp2(15 - level));
    Update(here, level);
  };
  move(12, 12);
  EXPECT_TRUE(cells.Tiles(CityBlocks).empty()) << "the camera stays away";
  move(12, 14.5f);
  const Ids city = cells.Tiles(CityBlocks);
  EXPECT_FALSE(city.empty());
  move(14, 14.5f);
  EXPECT_EQ(cells.Tiles(CityBlocks), city);
  move(13, 12);
  move(12, 12);
  EXPECT_EQ(cells.Tiles(CityBlocks), city) << "the camera may come back";
  move(13.6f, 13.6f);
  EXPECT_GT(cells.Tiles(CityBlocks).size(), city.size())
      << "blocks fill the picture in which the camera rests";
  EXPECT_TRUE(cells.Tiles(Raster).contains("15-100-200")) << "the drawn map shows blocks, too";
}

// A new player sees the whole country first, and comes down to the street within seconds.
TEST_F(TileAssignmentTest, OnTheWayInNoRegionsAreMissing) {
  const GeoPoint here = In(100, 200, .3, .6);
  for (const auto layer : {Prefectures, Municipalities}) {
    const float before = std::ranges::find(kVectorLayers, layer, &VectorLayer::layer)->levelMin - 1;
    assignment.SetGoal(before);
    Update(here, before);
    EXPECT_TRUE(cells.Tiles(layer).empty()) << "the camera stays away";
    assignment.SetGoal(18.5f);
    Update(here, before);
    EXPECT_FALSE(cells.Tiles(layer).empty());
  }
}

TEST_F(TileAssignmentTest, RasterImagesFollowTheRange) {
  const GeoPoint here = In(100, 200, .3, .6);
  assignment.Initialize(here);
  EXPECT_EQ(cells.Tiles(Raster).size(), 12u);
  Update(here, 18);
  EXPECT_EQ(cells.Tiles(Raster).size(), 12u);
  EXPECT_TRUE(Update(here, 17)) << "the narrow images are destroyed";
  EXPECT_EQ(cells.Tiles(Raster).size(), 32u);
  EXPECT_FALSE(Update(here, 17));
  EXPECT_TRUE(cells.requested.empty());
  EXPECT_TRUE(Update(here, 17, true));
  EXPECT_EQ(cells.requested.size(), 32u);
  EXPECT_TRUE(Update(here, 18));
  EXPECT_EQ(cells.Tiles(Raster).size(), 12u);
}

TEST_F(TileAssignmentTest, WrapsAroundTheMap) {
  Update(In(0, 0, .1, .1), 18);
  EXPECT_EQ(cells.Tiles(CityBlocks), (Ids{"15-0-0", "15-32767-0", "15-0-32767", "15-32767-32767"}));
}

TEST(LoadPoint, StaysBehindWhileTheCameraRushes) {
  LoadPoint point;
  EXPECT_EQ(point.Follow({10, 50, 0}), glm::vec3(2, 0, 0));
  EXPECT_EQ(point.Follow({500, 0, 0}), glm::vec3(2, 0, 0));
  // Once the camera rests, the load point jumps to 90 units behind it, and approaches it from there.
  EXPECT_NEAR(point.Follow({500, 0, 0}).x, 428, 1e-3);
  point.Shift({-400, 0, 7});
  for (int frame = 0; frame < 60; ++frame) point.Follow({100, 0, 7});
  EXPECT_NEAR(point.Follow({100, 0, 7}).x, 100, 1e-2);
}

}  // namespace
