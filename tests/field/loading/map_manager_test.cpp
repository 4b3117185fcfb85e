#include "field/loading/map_manager.h"

#include "engine/render/texture.h"
#include "field/blocks/block_resource_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "masterdata/store/database.h"
#include "tests/field/camera/field_camera_test.h"
#include "tests/masterdata/store/fake_source.h"
#include "tiles/open_water.h"

namespace field {

namespace {

using testing::IsEmpty;
using testing::SizeIs;

// A map layer whose tiles are delivered by the test.
struct Delivery {
  void Join(MapManager& map, tiles::TileLayer layer) {
    map.SetLayer(
        layer, [this](const glm::ivec3& tile, auto answer) { ordered.emplace_back(tile, std::move(answer)); },
        [this](const glm::ivec3& tile) { EXPECT_EQ(std::erase(shown, tile), 1u); });
  }
  void Deliver() {
    for (const auto& [tile, answer] : std::exchange(ordered, {})) {
      answer([this, tile = tile] { shown.push_back(tile); });
    }
  }
  std::vector<std::pair<glm::ivec3, std::function<void(MapManager::Show)>>> ordered;
  std::vector<glm::ivec3> shown;
};

class MapLoop : public FieldCameraTest {
 protected:
  MapLoop() {
    engine::Object::Create("resources").Add<BlockResourceManager>();
    blocks.Join(tiles, tiles::TileLayer::CityBlocks);
    pictures.Join(tiles, tiles::TileLayer::Raster);
  }
  // Moves the view and waits, since tiles that the camera only passes aren't loaded.
  void GoTo(const glm::vec3& position) {
    rig.target().SetRootAmount(position, false);
    Frame(60);
  }

  FakeSource source;
  masterdata::Database tables{{source, source, nullptr}};
  ZoomLevelObserver& levels = *(map.levels = engine::Object::Create("levels").Add<ZoomLevelObserver>(map));
  MapManager& tiles = engine::Object::Create("tiles").Add<MapManager>(map, tables);
  Delivery blocks, pictures;
};

TEST_F(MapLoop, ShowsOnlyWhatIsStillWanted) {
  GoTo({0, 0, 0});
  const auto first = std::exchange(blocks.ordered, {});
  ASSERT_THAT(first, SizeIs(4)) << "the tiles around";
  GoTo({0, 0, 2000});
  ASSERT_THAT(blocks.ordered, SizeIs(4));
  for (const auto& [tile, answer] : first) answer([] { ADD_FAILURE() << "came too late"; });
  const auto twice = blocks.ordered;
  blocks.Deliver();
  EXPECT_THAT(blocks.shown, SizeIs(4));
  for (const auto& [tile, answer] : twice) answer([] { ADD_FAILURE() << "is there already"; });

  GoTo({0, 0, 1000});  // moves by one row of tiles
  blocks.Deliver();
  EXPECT_THAT(blocks.shown, SizeIs(4));
}

// The player may zoom out while pictures are loading. They are requested again on the way back.
TEST_F(MapLoop, LayersComeBackWithTheirZoom) {
  GoTo({0, 0, 0});
  blocks.Deliver();
  pictures.ordered.clear();
  const auto zoom = [&](int row) {
    rig.zoom().SetZoomLevelIndex(row);
    Frame(150);
  };
  zoom(3);
  EXPECT_THAT(blocks.shown, IsEmpty());
  pictures.Deliver();
  EXPECT_THAT(pictures.shown, testing::Not(IsEmpty()));
  zoom(9);
  blocks.Deliver();
  pictures.Deliver();
  EXPECT_THAT(blocks.shown, SizeIs(4));
  EXPECT_THAT(pictures.shown, SizeIs(12)) << "four at each of three zooms";
}

// Coarse pictures have no bridges, and stay below the finer ones.
TEST_F(MapLoop, WaterIsWhatTheFinestPictureShows) {
  map.tiles = tiles;
  auto& drawn = engine::Object::Create("drawn").Add<TileBlockManager>(map);
  const auto picture = [](std::initializer_list<std::uint32_t> colours) {
    auto texture = std::make_shared<engine::Texture>(2, 2);
    auto* pixel = texture->pixels.data();
    for (const std::uint32_t colour : colours) {
      for (const int part : {16, 8, 0, 24}) *pixel++ = static_cast<std::uint8_t>(colour >> part);
    }
    return texture;
  };
  constexpr std::uint32_t kWater = tiles::kOpenWater, kStreet = 0xFAF9F6;
  const glm::ivec3 coarse(100, 50, 15), fine(200, 100, 16);  // fine: the north-west quarter
  const auto at = [&](const glm::ivec3& tile, glm::vec2 share) {
    const TileRect rect = tiles.RectOf(tile);
    const glm::vec2 place = rect.min + rect.width * share;
    return drawn.IsWater({place.x, 0, place.y});
  };
  EXPECT_FALSE(at(fine, {.2f, .2f})) << "nothing is loaded yet";
  drawn.Create(coarse, picture({kWater, kWater, kWater, kStreet}));
  EXPECT_TRUE(at(fine, {.2f, .2f}));
  drawn.Create(fine, picture({kWater, kWater, kStreet, tiles::kShore}));
  EXPECT_FALSE(at(fine, {.2f, .2f})) << "in the south-west";
  EXPECT_TRUE(at(fine, {.2f, .8f}));
  EXPECT_TRUE(at(fine, {.8f, .2f})) << "shallow";
  EXPECT_TRUE(at(coarse, {.2f, .2f}));
  EXPECT_FALSE(at(coarse, {.8f, .2f}));
}

TEST_F(MapLoop, LevelsFollowTheDistance) {
  using enum ZoomLevelObserver::VisualLevel;
  const std::pair<float, ZoomLevelObserver::VisualLevel> cases[] = {{18.01f, BlocksObject3d},
                                                                    {18, BlocksObject2d},
                                                                    {15.01f, BlocksObject2d},
                                                                    {15, Sections},
                                                                    {14, Municipalities},
                                                                    {10, Prefectures},
                                                                    {8, Countries}};
  for (const auto& [level, shown] : cases) EXPECT_EQ(levels.ConvertVisualLevel(level), shown) << level;
  levels.SetVisualFilter(ZoomLevelObserver::BlocksObject3d, false);
  EXPECT_EQ(levels.ConvertVisualLevel(20), BlocksObject2d);
  levels.SetVisualFilter(ZoomLevelObserver::BlocksObject3d, true);

  levels.SetEnabled(true);
  rig.zoom().SetZoomLevelIndex(7);  // the camera is 600 units away
  Frame(150);
  EXPECT_NEAR(tiles.displayMapLevel(), 18 - std::log2(3.f), .01f);
  EXPECT_EQ(levels.visualLevel(), BlocksObject2d);
  EXPECT_TRUE(main.IsMode(MainCamera::Flight));
  EXPECT_FALSE(main.IsMode(MainCamera::Percent));
}

// While the player zooms out from the street to the whole country, the visible area grows in small steps.
// This includes the moment in which the camera stops and the map begins to shrink.
TEST_F(MapLoop, NothingJumpsOnTheWayOut) {
  levels.SetEnabled(true);
  rig.target().SetRootAmount({300, 0, 200}, false);
  rig.zoom().SetZoomLevelIndex(8);
  Frame(150);
  const auto shown = [&] {  // the places on the map at two points of the screen
    const auto at = [&](float y) {
      const glm::ivec2 size = engine::Screen::size();
      const auto ground = engine::GroundPoint(main.cacheCamera().ScreenRay({size.x * .5f, size.y * y}));
      return tiles.LocationAt(ground.value());
    };
    return std::pair(at(.5f), at(.25f));
  };
  auto before = shown();
  double height = before.first.latitude - before.second.latitude;
  rig.zoom().SetZoomLevelIndex(1);
  for (int frame = 0; frame < 200; ++frame) {
    Frame();
    const auto now = shown();
    const double next = now.first.latitude - now.second.latitude;
    ASSERT_LT(std::abs(now.first.latitude - before.first.latitude), height * .1) << "in frame " << frame;
    if (frame > 12) {  // the view grows faster in the first frames
      ASSERT_LT(next / height, 1.5) << "in frame " << frame;
    }
    ASSERT_GT(next / height, .9) << "in frame " << frame;
    before = now;
    height = next;
  }
  EXPECT_EQ(levels.visualLevel(), ZoomLevelObserver::VisualLevel::Countries);
}

// The player may zoom out from anywhere, in a window of any shape. After zooming in again, the view is back
// where it was.
TEST_F(MapLoop, TheFarthestPictureHoldsTheWholeCountry) {
  levels.SetEnabled(true);
  const glm::vec3 naha = tiles::Convert::CalculateWorldPosition(kTokyo, {26.212, 127.681});
  for (const glm::ivec2 size : {glm::ivec2(540, 960), {400, 700}, {1600, 1000}}) {
    engine::Screen::SetSize(size);
    for (const glm::vec3& home : {glm::vec3(0), naha}) {
      rig.zoom().SetZoomLevelIndex(3);
      Frame(150);
      rig.target().SetRootAmount(home, false);
      rig.zoom().SetZoomLevelIndex(1);
      Frame(150);
      for (const engine::GeoPoint& cape :
           {engine::GeoPoint{24.45, 122.93}, {45.52, 141.94}, {45.5, 148.75}}) {
        const glm::vec2 at = glm::vec2(OnScreen(tiles.PlaceOf(cape))) / glm::vec2(size);
        EXPECT_TRUE(glm::all(glm::greaterThan(at, glm::vec2(0)))) << at.x << ' ' << at.y;
        EXPECT_TRUE(glm::all(glm::lessThan(at, glm::vec2(1)))) << at.x << ' ' << at.y;
      }
      rig.zoom().SetZoomLevelIndex(3);
      Frame(150);
      EXPECT_LT(glm::distance(rig.target().rootRelativePosition(), home), 1000);
    }
  }
}

}  // namespace

}  // namespace field
