#include "field/regions/lake_names.h"

#include <gmock/gmock.h>

#include "field/labels/paint_percent_manager.h"
#include "field/loading/map_manager.h"
#include "field/world/map_location_observer.h"
#include "tests/field/watcher.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/request/offline.h"
#include "tests/state/game/add_game.h"
#include "tiles/convert.h"

namespace field {

namespace {

// Tiles know several places on a large lake.
TEST(LakeNames, StandOnceInThePicture) {
  OfflineClient client;
  client.user.playerId = "me";
  FakeSource source;
  state::Game& game = AddGame(client.save, {source, source, nullptr});
  const engine::GeoPoint middle = tiles::Convert::PixelCoord2Location({909.5 * 256, 403.5 * 256}, 10);
  engine::Object::Create("centre").Add<MapLocationObserver>().OnInitializeGPSManager(middle);
  MapManager& map = engine::Object::Create("map").Add<MapManager>(game.tables);
  map.SetLayer(
      tiles::TileLayer::Raster, [](auto&&...) {}, [](auto&&...) {});
  auto& labels = engine::Object::Create("labels").Add<PaintPercentManager>();
  engine::Object::Create("lakes").Add<LakeNames>(client.save.account);
  AddWatcher();
  engine::Camera::All().back()->isMain = true;
  client.Frames(1);

  const engine::GeoPoint beside = middle + engine::GeoPoint{0, .001}, away = middle + engine::GeoPoint{1, 0};
  const glm::ivec3 tiles[] = {{909, 403, 10}, {910, 403, 10}};
  map.onBlockTile.Raise({.blocks = {},
                         .places = {{"park", 1, "P", middle}, {"near", LakeNames::kLake, "A", beside}},
                         .spots = {}},
                        tiles[0]);
  map.onBlockTile.Raise(
      {.blocks = {},
       .places = {{"near", LakeNames::kLake, "A", middle}, {"far", LakeNames::kLake, "B", away}},
       .spots = {}},
      tiles[1]);
  client.Frames(1);
  const auto& shown = labels.activeUniqIdBlockDictionary();
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown.Find("near")->location(), middle);
  map.onBlockTileDestroyed.Raise(tiles[1]);
  client.Frames(1);
  EXPECT_EQ(shown.size(), 1u);
  map.onBlockTileDestroyed.Raise(tiles[0]);
  client.Frames(1);
  EXPECT_EQ(shown.size(), 0u);
}

}  // namespace

}  // namespace field
