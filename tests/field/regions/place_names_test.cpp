#include "field/regions/place_names.h"

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/scene/catalogue.h"
#include "field/camera/camera_controller.h"
#include "field/camera/field_camera.h"
#include "field/labels/taken_places.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "save/settings.h"
#include "state/game/session/block_paint.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/request/offline.h"
#include "tests/state/game/add_game.h"

namespace field {

namespace {

constexpr engine::GeoPoint kPlace{35, 135}, kBeside{35, 135.4}, kOpenSea{30, 140};

// A view from so far away that two towns only have room for one name.
struct Names {
  Names() {
    engine::Screen::SetSize({540, 960});
    client.engine.SetOrder(engine::kHookUpdate, UpdateOrder());
    client.engine.SetOrder(engine::kHookLateUpdate, LateUpdateOrder());
    client.user.playerId = "me";
    map.centre->OnInitializeGPSManager(kPlace);
    map.levels = Add<ZoomLevelObserver>(map);
    map.tiles = Add<MapManager>(map, game.tables);
    map.tiles->SetLayer(tiles::TileLayer::Raster, [](auto&&...) {}, [](auto&&...) {});
    map.takenPlaces = Add<TakenPlaces>();
    engine::Instantiate("cameras", nullptr, [this](engine::Object& object) {
      BuildFieldCamera(object, map, client.save.settings);
    });
    names = Add<PlaceNames>(map, game);
    map.levels->SetEnabled(true);
    map.levels->SetVisualLevel(ZoomLevelObserver::VisualLevel::Countries, true);
    map.rig->SetMapScale(5e-5f);
    map.rig->zoom().SetZoomLevelIndex(kFarthestZoom);
    client.Frames(60);
  }
  template <class T, class... Parts>
  static T& Add(Parts&... parts) {
    return engine::Object::Create("part").Add<T>(parts...);
  }
  void Tell(const char* id, int type, const engine::GeoPoint& place, float room = 0) {
    map.tiles->onBlockTile.Raise({.blocks = {}, .places = {{id, type, id, place, room}}, .spots = {}},
                                 {++tile_, 1, 6});
    client.Frames(24);
  }
  bool IsShown(const char* id) const {
    const PlaceName* name = names->Get(id);
    return name != nullptr && name->BoxAt({}).shown;
  }

  Map map;
  OfflineClient client;
  engine::Input input{client.engine};
  FakeSource source;
  state::Game& game = AddGame(client.save, {source, source, nullptr});
  engine::Ref<MapLocationObserver> centre = map.centre = Add<MapLocationObserver>();
  engine::Ref<PlaceNames> names;

 private:
  int tile_ = 0;
};

TEST(PlaceNames, TheLargestComesFirstUnlessAnotherOneIsPainted) {
  Names map;
  map.Tell("smaller", PlaceNames::kLargestTown + 1, kBeside);
  EXPECT_TRUE(map.IsShown("smaller"));
  map.Tell("largest", PlaceNames::kLargestTown, kPlace);
  EXPECT_TRUE(map.IsShown("largest"));
  EXPECT_FALSE(map.IsShown("smaller"));
  map.game.work.blockPaints().SetInside(state::BlockPaints::kCountry, "japan", {1, {}, {{kBeside, 1}}, 0});
  map.client.Frames(24);
  EXPECT_TRUE(map.IsShown("smaller"));
  EXPECT_FALSE(map.IsShown("largest"));
}

TEST(PlaceNames, ATownBesideTheButtonsHasItsNameOnTheOtherSide) {
  Names map;
  map.Tell("town", PlaceNames::kLargestTown, kPlace);
  const glm::vec2 dot(map.map.mainCamera->cacheCamera().WorldToScreen(map.map.tiles->PlaceOf(kPlace)));
  EXPECT_GT(map.names->Get("town")->BoxAt(dot).centre.x, dot.x);
  map.map.takenPlaces->Set(TakenPlaces::Controls, {{dot + glm::vec2(60, 0), {60, 60}}});
  map.client.Frames(40);
  EXPECT_TRUE(map.IsShown("town"));
  EXPECT_LT(map.names->Get("town")->BoxAt(dot).centre.x, dot.x);
}

TEST(PlaceNames, ATownUnderTheHeadHasItsNameBesideIt) {
  Names map;
  map.Tell("town", PlaceNames::kLargestTown, kPlace);
  const glm::vec2 dot(map.map.mainCamera->cacheCamera().WorldToScreen(map.map.tiles->PlaceOf(kPlace)));
  const LabelBox head{dot, {50, 50}};
  map.map.takenPlaces->Set(TakenPlaces::Icons, {head});
  map.client.Frames(40);
  EXPECT_TRUE(map.IsShown("town"));
  const engine::Rect& name = *map.names->Get("town")->object().Get<engine::Rect>();
  const glm::vec2 away = glm::abs(name.anchoredPosition() - dot);
  EXPECT_TRUE(away.x > (head.size.x + name.size().x) / 2 || away.y > (head.size.y + name.size().y) / 2);
  EXPECT_LT(away.y, 60);
}

// While the map shrinks, they would all fade in one place.
TEST(PlaceNames, NamesOfQuartersVanishAtOnceInAViewWithoutQuarters) {
  constexpr int kQuarter = 0;
  Names map;
  map.map.levels->SetVisualLevel(ZoomLevelObserver::VisualLevel::Municipalities);
  PlaceName& quarter = map.names->CreateIfNotExist("quarter").block;
  quarter.Initialize({"quarter", kQuarter, "quarter", kPlace});
  for (int i = 0; i < 24; ++i) {
    quarter.frame = map.client.engine.clock().frame;
    map.client.Frames(1);
  }
  EXPECT_TRUE(map.IsShown("quarter"));
  map.map.levels->SetVisualLevel(ZoomLevelObserver::VisualLevel::Prefectures);
  map.client.Frames(1);
  EXPECT_EQ(map.names->Get("quarter"), nullptr);
}

TEST(PlaceNames, WaterHasItsNameOnceWhereThereIsRoom) {
  constexpr float kNarrow = 1e4, kWide = 1e6;
  Names map;
  const auto place = [&] { return map.names->Get("sea")->place().point; };
  map.Tell("sea", PlaceNames::kWater, kPlace, kNarrow);
  EXPECT_FALSE(map.IsShown("sea"));
  map.Tell("sea", PlaceNames::kWater, kOpenSea, kWide);
  EXPECT_TRUE(map.IsShown("sea"));
  EXPECT_EQ(place(), kOpenSea);
  map.Tell("sea", PlaceNames::kWater, kBeside, kWide);
  EXPECT_EQ(place(), kOpenSea) << "it stays where it stands";
  for (const auto level :
       {ZoomLevelObserver::VisualLevel::BlocksObject3d, ZoomLevelObserver::VisualLevel::Countries}) {
    map.map.levels->SetVisualLevel(level);
    map.client.Frames(24);
    EXPECT_EQ(map.IsShown("sea"), level == ZoomLevelObserver::VisualLevel::Countries) << "not on the street";
  }
  for (int tile = 1; tile <= 3; ++tile) map.map.tiles->onBlockTileDestroyed.Raise({tile, 1, 6});
  map.client.Frames(24);
  EXPECT_EQ(map.names->live().size(), 0u);
}

}  // namespace

}  // namespace field
