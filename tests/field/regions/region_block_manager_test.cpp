#include "field/regions/region_block_manager.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/render/scene_drawer.h"
#include "engine/render/screen.h"
#include "engine/text/colour.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/environment/environment.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/meshes/map_utilities.h"
#include "field/regions/quarter_look.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "save/settings.h"
#include "state/game/session/block_paint.h"
#include "tests/field/watcher.h"
#include "tests/framework/cache/temp_cache.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/request/offline.h"
#include "tests/state/game/add_game.h"
#include "tests/tiles/square_tile.h"
#include "tiles/convert.h"
#include "tiles/decode_tile.h"
#include "tiles/open_water.h"
#include "ui/theme/look.h"

namespace field {

namespace {

using testing::IsEmpty;
using testing::SizeIs;

// The layer of municipalities, with tiles of squares. The test plays the game server.
class Regions : public testing::Test {
 protected:
  static constexpr const char* kPercents = "http://game/api/my/blockPercents";

  Regions() {
    centre.OnInitializeGPSManager(tiles::Convert::PixelCoord2Location({909.5 * 256, 403.5 * 256}, 10));
    client.user.playerId = "me";
    tiles.SetLayer(tiles::TileLayer::Raster, [](auto&&...) {}, [](auto&&...) {});
    levels.SetEnabled(true);
    levels.SetVisualLevel(ZoomLevelObserver::VisualLevel::Municipalities, true);
    AddWatcher();
  }

  // Shows a tile. Each tile contains a part of the region "both".
  void Apply(int x) {
    mapgeo::TileData tile = SquareTile(10, x, 403);
    tile.mutable_blocks(0)->set_block_id("both");
    const glm::ivec3 coord(x, 403, 10);
    layer.Create(tiles::DecodeTile(tile.SerializeAsString(), coord), coord);
  }
  std::vector<glm::vec4> GroundColours() const {
    std::vector<glm::vec4> colours;
    for (const engine::DrawItem& item : renderer.items) {
      if (item.material->shader == "RegionGround")
        colours.push_back(std::get<glm::vec4>(*item.own->Find(engine::ValueId("_Color"))));
    }
    return colours;
  }

  Map map;
  OfflineClient client;
  TempCache cache;
  RecordingRenderer renderer;
  engine::SceneDrawer drawer{renderer};
  FakeSource source;
  state::Game& game = AddGame(client.save, {source, source, nullptr});
  template <class Manager, class... Parts>
  static Manager& Make(Parts&... parts) {
    return engine::Object::Create("manager").Add<Manager>(parts...);
  }
  MapLocationObserver& centre = *(map.centre = Make<MapLocationObserver>());
  ZoomLevelObserver& levels = *(map.levels = Make<ZoomLevelObserver>(map));
  MeshBuilderDirector& director = *(map.builders = Make<MeshBuilderDirector>());
  MapManager& tiles = *(map.tiles = Make<MapManager>(map, game.tables));
  RegionBlockManager& layer = Make<RegionBlockManager>(map, kRegionKinds[1], game);
};

TEST_F(Regions, OneThatLiesInTwoTilesLivesAsLongAsBoth) {
  Apply(909);
  Apply(910);
  EXPECT_EQ(layer.loadedCount(), 7u) << "four in each tile, less the common one";
  layer.Destroy({909, 403, 10});
  EXPECT_EQ(layer.loadedCount(), 4u);
  layer.Destroy({909, 403, 10});
  EXPECT_EQ(layer.loadedCount(), 4u) << "it has gone already";
  layer.Destroy({910, 403, 10});
  EXPECT_EQ(layer.loadedCount(), 0u);
}

TEST_F(Regions, EachIsAskedForOnceAndShowsItsShare) {
  Apply(909);
  Apply(910);
  client.Frames(1);
  client.Frames(3);
  EXPECT_THAT(GroundColours(), testing::Each(glm::vec4(0))) << "nobody knows anything yet";
  int asked = 0;
  for (int i = 0; i < 4 && !client.plugin.TakeSent().empty(); ++i) {
    const std::string body = client.plugin.Waiting(kPercents).body.value_or("");
    asked += static_cast<int>(std::ranges::count(body, '"')) / 2 - 1;
    client.plugin.Answer(kPercents, 200,
                         R"({"data":{"blockPercents":[{"blockId":"both","percent":50},{"blockId":"x"}]}})");
    client.Frames(4);
  }
  EXPECT_EQ(asked, 7);
  const glm::vec4 half = MapUtilities::CalcAreaColor(kTownColors.day, .5f, true);
  EXPECT_THAT(GroundColours(), testing::Contains(half).Times(testing::Ge(1)));
}

TEST_F(Regions, WhatWasOnItsWayWhileTheMapChangedIsAskedForAgain) {
  Apply(909);
  client.Frames(4);
  game.work.blockPaints().onOutdated.Raise();
  for (const char* percent : {"0", "50"}) {
    client.plugin.Answer(
        kPercents, 200,
        fmt::format(R"({{"data":{{"blockPercents":[{{"blockId":"both","percent":{}}}]}}}})", percent));
    client.Frames(4);
  }
  EXPECT_THAT(GroundColours(), testing::Contains(MapUtilities::CalcAreaColor(kTownColors.day, .5f, true)));
}

// A walk over a few blocks paints less than a percent of a city. It must still be visible, by day and by
// night.
TEST_F(Regions, TheFirstPaintedBlockColoursItsRegion) {
  Apply(909);
  client.Frames(4);
  client.plugin.Answer(kPercents, 200,
                       R"({"data":{"blockPercents":[{"blockId":"both","percent":0,"painted":3}]}})");
  client.Frames(4);
  const auto first = [](const MapColorSetting& colours) {
    return MapUtilities::CalcAreaColor(colours, kLeastShare, true);
  };
  EXPECT_THAT(GroundColours(), testing::Contains(first(kTownColors.day)));

  Environment::localHour = [] { return 22; };
  map.environment = Make<Environment>(map, client.save.settings);
  client.Frames(2);
  Environment::localHour = HourOfDevice;
  EXPECT_THAT(GroundColours(), testing::Contains(first(kTownColors.night)));
}

// From a distance, the map shows the painted parts of a region. Once the player has painted more, the map
// requests these parts again as soon as the region is visible. An outdated reply removes nothing.
TEST_F(Regions, WhatIsPaintedInOneComesWithItsShare) {
  Apply(909);
  client.Frames(4);
  state::BlockPaints& paints = game.work.blockPaints();
  const struct {
    int painted;
    const char *parts, *places;
    std::size_t known;
  } answers[] = {
      {3, R"({"blockId":"a","share":0.1})", R"({"lat":35,"lng":139,"painted":3})", 1},
      {5, R"({"blockId":"a","share":0.1},{"blockId":"b","share":0.1})",
       R"({"lat":35,"lng":139,"painted":3},{"lat":35.1,"lng":139,"painted":2})", 2},
      {4, "", "", 2},
  };
  for (const auto& [painted, parts, places, known] : answers) {
    client.plugin.Answer(
        kPercents, 200,
        fmt::format(
            R"({{"data":{{"blockPercents":[{{"blockId":"both","percent":0,"painted":{},"parts":[{}],"places":[{}]}}]}}}})",
            painted, parts, places));
    client.Frames(4);
    EXPECT_THAT(paints.Find(3, "both")->inside.parts, SizeIs(known));
    std::size_t marks = 0;
    marks = paints.Find(3, "both")->inside.places.size();
    EXPECT_EQ(marks, known);
    paints.Set(3, "both", 1);
    client.Frames(4);
  }
}

// From a distance, towns that the player has painted on a journey must be visible, too.
TEST_F(Regions, ThoseBegunFarAwayAreAskedFor) {
  map.regions[1] = layer;
  auto& prefectures = Make<RegionBlockManager>(map, kRegionKinds[2], game);
  map.regions[2] = prefectures;
  prefectures.Read("p");
  client.Frames(4);
  client.plugin.Answer(
      kPercents, 200,
      R"({"data":{"blockPercents":[{"blockId":"p","percent":0,"painted":3,"parts":[{"blockId":"far","share":0.1}]}]}})");
  client.RunUntil([&] { return client.plugin.IsWaiting(kPercents); });
  EXPECT_THAT(client.plugin.Waiting(kPercents).body.value_or(""), testing::HasSubstr("\"far\""));
}

// In the street view, the painted shares of regions are loaded, as the player may zoom out at any moment. But
// they aren't updated there, since they change with every step.
TEST_F(Regions, SharesComeInTheStreetAndAgainOnTheWayOut) {
  using enum ZoomLevelObserver::VisualLevel;
  levels.SetVisualLevel(BlocksObject3d);
  Apply(909);
  client.Frames(4);
  int asked = 0;
  for (; client.plugin.IsWaiting(kPercents); ++asked) {
    client.plugin.Answer(kPercents, 200, R"({"data":{"blockPercents":[{"blockId":"both","percent":0}]}})");
    client.Frames(4);
  }
  EXPECT_GT(asked, 0);
  game.work.blockPaints().Set(3, "both", 1);
  client.Frames(4);
  EXPECT_FALSE(client.plugin.IsWaiting(kPercents));
  levels.SetVisualLevel(BlocksObject2d);
  client.Frames(4);
  EXPECT_TRUE(client.plugin.IsWaiting(kPercents));
}

// A walk goes on while the window is minimised, and each report of it makes all shares outdated.
TEST_F(Regions, SharesWaitUntilSomebodyCanSeeThem) {
  Apply(909);
  engine::Screen::SetSeen(false);
  client.Frames(4);
  const bool isAsked = client.plugin.IsWaiting(kPercents);
  engine::Screen::SetSeen(true);
  EXPECT_FALSE(isAsked);
  client.Frames(4);
  EXPECT_TRUE(client.plugin.IsWaiting(kPercents));
}

struct PartsOfRegions : Regions {
  static constexpr const char* kShapes = "http://game/tiles/within/both";

  PartsOfRegions() { AddWatcher(900, 50'000).isMain = true; }

  // Answers with the painted parts of a region: a whole one, a half one, and one of unknown shape.
  void Paint() {
    Apply(909);
    client.Frames(4);
    client.plugin.Answer(
        kPercents, 200,
        R"({"data":{"blockPercents":[{"blockId":"both","percent":9,"painted":3,"parts":[)"
        R"({"blockId":"whole","share":1},{"blockId":"half","share":0.5},{"blockId":"?","share":1}]}]}})");
    client.RunUntil([&] { return client.plugin.IsWaiting(kShapes); });
  }
  static std::string Shapes() {
    mapgeo::TileData tile = SquareTile(10, 909, 403);
    tile.mutable_blocks(0)->set_block_id("whole");
    tile.mutable_blocks(3)->set_block_id("half");  // this region is in the middle of the screen
    for (const int quarter : {0, 1, 3}) tile.mutable_blocks(quarter)->set_name("Achi");
    *tile.add_places()->mutable_point() = tile.blocks(0).representative_point();
    return tile.SerializeAsString();  // contains two more parts, which are unpainted
  }
  std::set<std::uint32_t> Colours(int frames = 2) {
    client.Frames(frames);
    std::set<std::uint32_t> colours;
    for (const engine::DrawItem& item : renderer.items) {
      if (item.material->shader != "RegionGround") continue;
      colours.insert(item.mesh->colours.begin(), item.mesh->colours.end());
    }
    return colours;
  }
  static std::uint32_t ColourOf(const char* id, float share) {
    return engine::PackColour({glm::vec3(LookOfQuarter(id, share, 0).ground), (1 + share) / 2});
  }
};

TEST_F(PartsOfRegions, LieOnTheLargerOneInTheirOwnShapesAndColours) {
  Paint();
  EXPECT_THAT(Colours(), IsEmpty());
  client.plugin.Answer(kShapes, 200, Shapes());
  client.RunUntil([&] { return !Colours().empty(); });
  layer.OnPause(true);
  EXPECT_THAT(Colours(), testing::UnorderedElementsAre(ColourOf("whole", 1), ColourOf("half", .5f)));
  game.work.blockPaints().SetInside(3, "both", {4, {{"half", .6f}}, {}, 0});
  EXPECT_THAT(Colours(), testing::ElementsAre(ColourOf("half", .6f)));
  game.work.FinalizeWork();  // the next player has painted nothing
  EXPECT_THAT(Colours(), IsEmpty());
}

// If the parts came later, the land would be bare for one frame whenever the player zooms out from the
// street.
TEST_F(PartsOfRegions, AreInTheFirstPictureOfTheirLayer) {
  using enum ZoomLevelObserver::VisualLevel;
  Paint();
  client.plugin.Answer(kShapes, 200, Shapes());
  client.RunUntil([&] { return !Colours().empty(); });
  levels.SetVisualLevel(BlocksObject3d);
  EXPECT_THAT(Colours(), IsEmpty());
  levels.SetVisualLevel(Municipalities);
  EXPECT_THAT(Colours(1), SizeIs(2));
}

// Painted parts are visible from any distance, even if few tiles of their layer are loaded.
TEST_F(PartsOfRegions, AreNeverHiddenByCoarserLayers) {
  using enum ZoomLevelObserver::VisualLevel;
  Paint();
  client.plugin.Answer(kShapes, 200, Shapes());
  client.RunUntil([&] { return !Colours().empty(); });
  layer.Destroy({909, 403, 10});
  for (const auto farther : {Prefectures, Countries}) {
    levels.SetVisualLevel(farther);
    EXPECT_THAT(Colours(), SizeIs(2));
  }
}

TEST_F(PartsOfRegions, BearANameOnceWhereMostIsPainted) {
  Paint();
  client.plugin.Answer(kShapes, 200, Shapes());
  client.RunUntil([&] { return !Colours().empty(); });
  std::vector<std::pair<std::string, float>> named;
  layer.parts().ForEachQuarter([&](const tiles::TileBlock& quarter, float share) {
    if (quarter.name == "Achi") named.emplace_back(quarter.block_id, share);
  });
  EXPECT_THAT(named, testing::ElementsAre(testing::Pair("whole", 1)));
}

// Streets also appear where nothing is painted. By night, streets around painted parts are lit, however far
// away the camera is.
TEST_F(PartsOfRegions, OfTownsHaveStreetsBetweenThem) {
  Environment::localHour = [] { return 22; };
  map.environment = Make<Environment>(map, client.save.settings);
  client.Frames(2);
  Environment::localHour = HourOfDevice;
  class RegionMaterials materials(kRegionKinds[1]);
  RegionParts parts(map, kRegionKinds[1], materials);
  const auto corners = [&](float streets, const state::BlockPaints::Inside& inside) {
    materials.SetStreets(streets, 1);
    parts.Show("both", glm::vec4(1), inside);
    std::vector<engine::DrawItem> items;
    parts.Draw(0, items);
    std::map<std::string, std::size_t> count;
    for (const engine::DrawItem& item : items) count[item.material->shader] += item.mesh->indices.size();
    return count;
  };
  EXPECT_THAT(corners(0, {}), IsEmpty());
  EXPECT_FALSE(client.plugin.IsWaiting(kShapes)) << "there is nothing to see";
  corners(1, {});
  client.RunUntil([&] { return client.plugin.IsWaiting(kShapes); });
  client.plugin.Answer(kShapes, 200, Shapes());
  client.RunUntil([&] { return !corners(1, {}).empty(); });
  constexpr std::size_t kSquare = 6, kStreet = 6;
  using Count = std::map<std::string, std::size_t>;
  EXPECT_EQ(corners(1, {}), (Count{{"RegionGround", 4 * kSquare}, {"RegionStreets", 4 * kStreet}}))
      << "neighbours share a street";
  EXPECT_THAT(corners(0, {}), IsEmpty());
  const state::BlockPaints::Inside whole{1, {{"whole", 1}}, {}, 1};
  EXPECT_EQ(corners(0, whole), (Count{{"RegionGround", kSquare}, {"RegionStreets", 2 * kStreet}}));
}

TEST_F(PartsOfRegions, StayAwayWithoutHarmWhereTheirShapesDo) {
  Paint();
  client.plugin.Answer(kShapes, 200, "\xff<html>");
  client.RunUntil([&] { return client.plugin.IsWaiting(kShapes); });
  client.plugin.Answer(kShapes, 404);
  client.Frames(4);
  EXPECT_THAT(Colours(), IsEmpty());
  EXPECT_FALSE(client.plugin.IsWaiting(kShapes)) << "there are none";
}

TEST_F(PartsOfRegions, ComeToNobodyOnceTheMapHasGone) {
  Paint();
  engine::DestroyNow(layer.object());
  client.plugin.Answer(kShapes, 200, Shapes());
  client.Frames(4);
  EXPECT_THAT(Colours(), IsEmpty());
}

// A painted part of a region keeps its colour while a coarser layer fades in over the finer one: first the
// ground, and then the part itself.
TEST(RegionMaterials, PartsKeepTheirColourOnTheWay) {
  class RegionMaterials materials(kRegionKinds[1]);
  const auto value = [&](const char* name) {
    return std::get<float>(*materials.parts->values.Find(engine::ValueId(name)));
  };
  constexpr float kGround = .8f, kPart = .5f;
  for (const float fade : {.1f, .5f, .9f, 1.f}) {
    materials.SetFade(fade, fade, fade);
    const float below = glm::mix(kPart, kGround, fade);
    const float drawn = glm::mix(kPart, kGround, -value("_Covered"));
    EXPECT_NEAR(glm::mix(below, drawn, value("_PartFade")), kPart, 1e-5f) << fade;
  }
}

// By night, unpainted land is brighter than the sea and less blue. Painted areas are the only warm colour,
// and brighter the more is painted, which also helps colour-blind players.
TEST(RegionColours, TheNightIsDarkAndWarmWhereSomethingIsPainted) {
  const auto light = [](const glm::vec4& colour) {
    const auto linear = [](float c) {
      return c <= .04045f ? c / 12.92f : std::pow((c + .055f) / 1.055f, 2.4f);
    };
    return .2126f * linear(colour.r) + .7152f * linear(colour.g) + .0722f * linear(colour.b) + .05f;
  };
  const glm::vec4 sea = ui::theme::Rgb(tiles::kOpenWater) * LookOf(true, false).sea;
  for (const MapColours& colours : {kPartColours, kRegionColors}) {
    const auto land = [&](float share) { return MapUtilities::CalcAreaColor(colours.night, share, true); };
    const auto warmth = [&](float share) { return land(share).r - land(share).b; };
    EXPECT_GT(light(land(0)), 1.5f * light(sea));
    EXPECT_LT(warmth(0), -.05f);
    EXPECT_GT(land(0).r / land(0).b, 2 * sea.r / sea.b);
    EXPECT_LT(light(land(0)), .5f * light(land(.5f)));
    EXPECT_GT(warmth(.5f), .1f);
    EXPECT_GT(warmth(1), .4f);
  }
}

TEST_F(Regions, BordersComeWithThePlayer) {
  const auto borders = [&] {
    client.Frames(4);
    return std::ranges::count(renderer.items, "RegionEdge",
                              [](const engine::DrawItem& item) { return item.material->shader; });
  };
  Apply(909);
  EXPECT_GT(borders(), 0);
  client.user.playerId.clear();
  EXPECT_EQ(borders(), 0);
  EXPECT_THAT(GroundColours(), Not(IsEmpty()));
  client.user.playerId = "me";
  EXPECT_GT(borders(), 0);
}

// From a distance, only the shores of the map images are drawn. The background shows the sea, and the regions
// cover the land.
TEST_F(Regions, HideTheLandOfTheDrawnMap) {
  constexpr int kSide = 64, kPatch = kSide / 8;
  auto coast = std::make_shared<engine::Texture>(kSide, kSide);
  for (int i = 0; i < kSide * kSide; ++i) {
    const int east = i % kSide;
    const std::array<std::uint8_t, 4> land{239, 233, 218, 255}, shore{184, 221, 235, 255},
        sea{106, 176, 210, 255};
    std::ranges::copy(east < 2.5f * kPatch   ? land
                      : east < 3.5f * kPatch ? shore
                                             : sea,
                      &coast->pixels[4 * i]);
  }
  auto& drawnMap = *(map.drawnMap = Make<TileBlockManager>(map));
  drawnMap.Create({1819, 807, 11}, coast);
  const auto patches = [&] {
    client.Frames(2);
    std::size_t corners = 0;
    for (const engine::DrawItem& item : renderer.items)
      if (item.material->queue == static_cast<int>(BlockLayer::Raster)) corners += item.mesh->indices.size();
    return corners / 6;
  };
  drawnMap.SetWaterBehind(true);
  EXPECT_EQ(patches(), 4u * 8) << "nobody knows the colour of the region yet";
  Apply(909);
  client.Frames(4);
  state::BlockPaints& paints = game.work.blockPaints();
  paints.Set(3, "both", 1);
  const mapgeo::TileData regions = SquareTile(10, 909, 403);
  for (const auto& block : regions.blocks()) paints.Set(3, block.block_id(), 1);
  EXPECT_EQ(patches(), 2u * 8);
  drawnMap.SetWaterBehind(false);
  EXPECT_EQ(patches(), 6u * 8);
  layer.Destroy({909, 403, 10});
  EXPECT_EQ(patches(), 8u * 8) << "whole again";
}

// Both would cost as much, but only the finer picture is seen. A gap might open along its edge.
TEST_F(Regions, LeaveOutWhatIsUnderAFinerPicture) {
  auto& drawnMap = *(map.drawnMap = Make<TileBlockManager>(map));
  const auto picture = std::make_shared<engine::Texture>(8, 8);
  const auto count = [&](int zoom) {
    client.Frames(2);
    std::size_t corners = 0;
    for (const engine::DrawItem& item : renderer.items)
      if (item.material->queue == static_cast<int>(BlockLayer::Raster) && item.order == zoom)
        corners += item.mesh->indices.size();
    return corners / 6;
  };
  constexpr glm::ivec3 kCoarse(1819, 807, 11), kWest(3638, 1614, 12), kSouthWest(3638, 1615, 12);
  drawnMap.Create(kCoarse, picture);
  EXPECT_EQ(count(11), 8u * 8);
  drawnMap.Create(kWest, picture);
  drawnMap.Create(kSouthWest, picture);
  EXPECT_EQ(count(11), 8u * 8 - 2 * 6);
  drawnMap.Destroy(kSouthWest);
  EXPECT_EQ(count(11), 8u * 8 - 2 * 2);
}

// The map often comes back to a tile that it has just left.
TEST_F(Regions, ATileThatComesBackIsThereAtOnce) {
  Apply(909);
  client.Frames(4);
  const std::size_t pieces = GroundColours().size();
  EXPECT_GT(pieces, 0u);
  layer.Destroy({909, 403, 10});
  client.Frames(1);
  EXPECT_THAT(GroundColours(), IsEmpty());
  Apply(909);
  client.Frames(1);
  EXPECT_THAT(GroundColours(), SizeIs(pieces));
  for (int x = 910; x < 960; ++x) {
    Apply(x);
    layer.Destroy({x, 403, 10});
  }
  EXPECT_LT(layer.tileCount(), 12u) << "the oldest ones go";
}

}  // namespace

}  // namespace field
