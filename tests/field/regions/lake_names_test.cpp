#include "field/regions/lake_names.h"

#include <gmock/gmock.h>

#include "field/labels/paint_percent_manager.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "save/account.h"
#include "tests/field/watcher.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/request/offline.h"
#include "tests/state/game/add_game.h"
#include "tiles/convert.h"

namespace field {

namespace {

// Tiles know several places on a large lake.
TEST(LakeNames, StandOnceInThePicture) {
  Map map;
  OfflineClient client;
  client.user.playerId = "me";
  FakeSource source;
  state::Game& game = AddGame(client.save, {source, source, nullptr});
  const engine::GeoPoint middle = tiles::Convert::PixelCoord2Location({909.5 * 256, 403.5 * 256}, 10);
  map.centre = engine::Object::Create("centre").Add<MapLocationObserver>();
  map.centre->OnInitializeGPSManager(middle);
  map.levels = engine::Object::Create("levels").Add<ZoomLevelObserver>(map);
  map.tiles = engine::Object::Create("tiles").Add<MapManager>(map, game.tables);
  map.tiles->SetLayer(tiles::TileLayer::Raster, [](auto&&...) {}, [](auto&&...) {});
  auto& labels = engine::Object::Create("labels").Add<PaintPercentManager>(map);
  map.regionNames = labels;
  engine::Object::Create("lakes").Add<LakeNames>(map, client.save.account);
  AddWatcher();
  engine::Camera::All().back()->isMain = true;
  client.Frames(1);

  const engine::GeoPoint beside = middle + engine::GeoPoint{0, .001}, away = middle + engine::GeoPoint{1, 0};
  const glm::ivec3 tiles[] = {{909, 403, 10}, {910, 403, 10}};
  map.tiles->onBlockTile.Raise({.blocks = {},
                                .places = {{"park", 1, "P", middle}, {"near", LakeNames::kLake, "A", beside}},
                                .spots = {}},
                               tiles[0]);
  map.tiles->onBlockTile.Raise(
      {.blocks = {},
       .places = {{"near", LakeNames::kLake, "A", middle}, {"far", LakeNames::kLake, "B", away}},
       .spots = {}},
      tiles[1]);
  client.Frames(1);
  const auto& shown = labels.live();
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown.Find("near")->location(), middle);
  map.tiles->onBlockTileDestroyed.Raise(tiles[1]);
  client.Frames(1);
  EXPECT_EQ(shown.size(), 1u);
  map.tiles->onBlockTileDestroyed.Raise(tiles[0]);
  client.Frames(1);
  EXPECT_EQ(shown.size(), 0u);
}

}  // namespace

}  // namespace field
