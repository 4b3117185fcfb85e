#include <gmock/gmock.h>

#include "engine/canvas/ui.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/screen.h"
#include "engine/scene/maths.h"
#include "field/blocks/block_resource_manager.h"
#include "field/entities/things/field_things.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_names.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/labels/taken_places.h"
#include "field/look/thing_models.h"
#include "field/world/look_points.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/tables/spots.h"
#include "ui/text/localize_manager.h"
#include "ui/widgets/hooks.h"

namespace field {

namespace {

class Things : public testing::Test {
 protected:
  template <class T, class... Parts>
  static T& Add(const Parts&... parts) {
    return engine::Object::Create("manager").Add<T>(parts...);
  }
  Things() {
    engine::Object& eye = engine::Object::Create("eye");
    eye.Add<engine::Camera>().isMain = true;
    eye.SetPosition({0, 300, 0});
    eye.SetRotation(engine::FromEuler({90, 0, 0}));
    work.uniqId = "shrine";
    work.spotState = SpotState::Active;
    work.isActive = work.isVisible = true;
  }
  void Frame() { engine.Step(1 / 30.f); }
  std::vector<LabelBox> Taken() const { return places.Before(TakenPlaces::NamesOfRegions); }
  std::vector<LabelBox> Names() const {
    std::vector<LabelBox> names = Taken();
    std::erase_if(names, [](const LabelBox& box) { return box.words == 0; });
    return names;
  }

  Map map;
  engine::Engine engine;
  engine::EventSystem events;
  std::unique_ptr<engine::Renderer> renderer = engine::MakeNullRenderer();
  engine::SceneDrawer drawer{*renderer};
  BlockResourceManager& resources = Add<BlockResourceManager>();
  MapLocationObserver& centre = *(map.centre = Add<MapLocationObserver>());
  ZoomLevelObserver& levels = *(map.levels = Add<ZoomLevelObserver>(map));
  TakenPlaces& places = *(map.takenPlaces = Add<TakenPlaces>());
  ThingIcons& icons = *(map.icons = Add<ThingIcons>(map));
  SpotObjectManager& spots = Add<SpotObjectManager>(map);
  NoteObjectManager& notes = Add<NoteObjectManager>(map);
  SpotWork work;
};

TEST_F(Things, AreModelsOnTheStreetAndIconsOnTheFlatMap) {
  spots.SetDisplayMode(DisplayMode::Display3D);
  spots.Activate(work, {3, 0, 4}, false);
  Frame();
  Frame();
  const SpotObjectController& spot = *spots.Get("shrine");
  EXPECT_TRUE(spot.view().isVisible());
  EXPECT_EQ(icons.size(), 0u);
  spots.SetDisplayMode(DisplayMode::Display2D);
  Frame();
  Frame();
  EXPECT_FALSE(spot.view().isVisible());
  EXPECT_EQ(icons.size(), 1u);
  spots.SetDisplayMode(DisplayMode::Off);
  EXPECT_EQ(icons.size(), 0u);
}

TEST_F(Things, ASpotStaysWhileItIsClosedAndSaysSo) {
  engine::Instantiate("texts", nullptr, [](engine::Object& o) {
    o.Add<ui::LocalizeManager>().m_TableFolder = MASTERDATA_FOLDER;
  });
  work.availableTimeStartTime = 9 * 60, work.availableTimeEndTime = 17 * 60;
  work.displayName = "Shrine";
  spots.SetDisplayMode(DisplayMode::Display2D);
  spots.Activate(work, {}, false);
  const struct {
    SpotState state;
    std::size_t icons;
    const char* name;
  } cases[] = {{SpotState::Deactive, 1, "Shrine\n9:00〜17:00"},
               {SpotState::After, 0, "Shrine\n9:00〜17:00"},
               {SpotState::Active, 1, "Shrine"}};
  for (const auto& c : cases) {
    work.spotState = c.state;
    work.onUpdateState.Raise(work, work.spotState);
    EXPECT_EQ(icons.size(), c.icons);
    EXPECT_EQ(spots.Get("shrine")->look().name, c.name);
  }
}

TEST_F(Things, ATickMarksWhereThePlayerHasCheckedInToday) {
  spots.SetDisplayMode(DisplayMode::Display2D);
  spots.Activate(work, {}, false);
  using enum SpotCheckinState;
  for (const auto& [today, pictures] : {std::pair(Enable, 1u), {DisableByTime, 2u}, {Enable, 1u}}) {
    work.spotCheckinState = today;
    work.onUpdateState.Raise(work, work.spotState);
    Frame();
    EXPECT_EQ(renderer->lastFrame().triangles, 2 * pictures);
  }
}

TEST_F(Things, TheNameOfASpotBearsTheLogoOfTheMoment) {
  std::vector<std::string> asked;
  ui::hooks.loadPicture = [&](auto, const std::string& name, const auto&) { asked.push_back(name); };
  map.thingNames = Add<ThingNames>(map);
  work.displayName = "Shrine";
  spots.SetDisplayMode(DisplayMode::Display2D);
  for (const int logo : {0, 2, 2, 5}) {
    work.logoId = logo;
    spots.Activate(work, {}, false);
    Frame();
  }
  ui::hooks.loadPicture = nullptr;
  EXPECT_THAT(asked, testing::ElementsAre("SpotLogo_2", "SpotLogo_5"));
}

TEST_F(Things, TheGreatGinkgoIsGoldFromOctoberToNovemberInJapan) {
  using namespace std::chrono;
  masterdata::SpotFixtures ginkgo;
  ginkgo.checkedInFixtureId = 302000802;
  work.spotFixture = std::make_shared<const masterdata::SpotFixtures>(ginkgo);
  const auto modelAt = [&](sys_seconds time) {
    work.lastUpdatedTime = time.time_since_epoch() / 1ms;
    spots.Activate(work, {}, false);
    return spots.Get("shrine")->look().modelId;
  };
  for (const auto& [day, wasGreen] : {std::pair(2026y / 9 / 30, true), {2026y / 11 / 30, false}}) {
    const sys_seconds midnight = sys_days(day) + 15h;
    EXPECT_EQ(modelAt(midnight - 1s) == ginkgo.checkedInFixtureId, wasGreen);
    EXPECT_EQ(modelAt(midnight) == ginkgo.checkedInFixtureId, !wasGreen);
  }
}

TEST_F(Things, AScreenMayOverruleTheZoom) {
  spots.SetDisplayMode(DisplayMode::Display3D);
  spots.SetMode(SpotObjectManager::Mode::Remote);
  EXPECT_EQ(spots.displayMode(), DisplayMode::Off);
  spots.SetDisplayMode(DisplayMode::Display2D);
  EXPECT_EQ(spots.displayMode(), DisplayMode::Off);
  spots.SetMode(SpotObjectManager::Mode::Normal);
  EXPECT_EQ(spots.displayMode(), DisplayMode::Display2D);
  spots.SetDisplayMode(DisplayMode::Off);
  spots.SetMode(SpotObjectManager::Mode::StampRallyMap);
  EXPECT_EQ(spots.displayMode(), DisplayMode::Display2D);
}

TEST_F(Things, TakeTapsInBothForms) {
  std::string tapped;
  spots.AddListenerOfPointerClick(spots, [&](const std::string& id) { tapped = id; });
  spots.Activate(work, {0, 0, 0}, false);
  const auto tap = [&](glm::vec2 at) {
    tapped.clear();
    Frame();
    events.Feed({.position = at, .pressed = true});
    events.Feed({.position = at, .pressed = false});
    return tapped;
  };
  const glm::vec2 middle = glm::vec2(engine::Screen::size()) / 2.f;
  spots.SetDisplayMode(DisplayMode::Display2D);
  EXPECT_EQ(tap(middle + glm::vec2(0, 20)), "shrine") << "an icon stands on its point";
  EXPECT_EQ(tap(middle + glm::vec2(120, 0)), "");
  engine::Object& walker = engine::Object::Create("walker");
  icons.Set(walker, {.position = {0, 0, 0}, .modelId = 0, .moves = true});
  EXPECT_EQ(tap(middle + glm::vec2(0, 20)), "shrine") << "behind the player, too";
  icons.Remove(walker);
  Add<FieldThings>(map);
  Frame();
  spots.SetAllEnabledOfCollider(true);
  spots.SetDisplayMode(DisplayMode::Display3D);
  EXPECT_EQ(tap(middle), "shrine");
  EXPECT_EQ(tap(middle + glm::vec2(120, 0)), "");
  for (const DisplayMode mode : {DisplayMode::Display3D, DisplayMode::Display2D}) {
    spots.SetDisplayMode(mode);
    spots.SetAllEnabledOfCollider(false);
    EXPECT_EQ(tap(middle), "");
  }
}

TEST_F(Things, WhateverIsSeenOfAThingTakesTaps) {
  auto& marks = Add<MinimumMarkObjectManager>(map);
  Add<FieldThings>(map);
  std::string tapped;
  notes.AddListenerOfPointerClick(notes, [&](const std::string& id) { tapped = id; });
  marks.AddListenerOfPointerClick(marks, [&](const std::string& id) { tapped = id; });
  engine::Camera& camera = *engine::Camera::Main();
  camera.object().SetPosition({0, 10, -60});
  camera.object().SetRotation({1, 0, 0, 0});
  Frame();
  notes.SetDisplayMode(DisplayMode::Display3D);
  marks.SetDisplayMode(DisplayMode::Display3D);
  notes.Activate("note", "", {-20, 0, 0}, false);
  marks.Activate("mark", {20, 0, 0});
  const struct {
    glm::vec3 at;
    const char* thing;
  } cases[] = {{{-20, 1, 0}, "note"},                            // the note's pole
               {{-22.5f, 8, 0}, "note"},                         // the corners of the note's board
               {{-17.5f, 4.2f, 0}, "note"}, {{-20, 12, 0}, ""},  // above the board
               {{20, 3.5f, 0}, "mark"},                          // the mark hovers
               {{18.6f, 3.5f, 0}, "mark"},  {{20, 9, 0}, ""}};
  for (const auto& c : cases) {
    tapped.clear();
    Frame();
    for (const bool pressed : {true, false})
      events.Feed({.position = glm::vec2(camera.WorldToScreen(c.at)), .pressed = pressed});
    EXPECT_EQ(tapped, c.thing) << c.at.x << ", " << c.at.y;
  }

  // From high above, the mark is a picture that faces the camera.
  camera.object().SetPosition({20, 150, -60});
  camera.object().SetRotation(engine::FromEuler({68, 0, 0}));
  for (const auto& [height, thing] : {std::pair(4.5f, "mark"), {9.f, ""}}) {
    tapped.clear();
    Frame();
    const glm::vec3 at = glm::vec3(20, 0, 0) + camera.object().up() * height;
    for (const bool pressed : {true, false})
      events.Feed({.position = glm::vec2(camera.WorldToScreen(at)), .pressed = pressed});
    EXPECT_EQ(tapped, thing) << height;
  }
}

TEST_F(Things, NothingElseStandsInACloseUp) {
  const auto isSeen = [&](const auto& manager, const char* id) {
    return manager.Get(id)->isActiveAndEnabled();
  };
  spots.SetDisplayMode(DisplayMode::Display3D);
  notes.SetDisplayMode(DisplayMode::Display3D);
  spots.Activate(work, {5, 0, 0}, false);
  notes.Activate("near", "", {0, 0, 9}, false);
  notes.Activate("far", "", {0, 0, 40}, false);
  const auto hide = [&](float radius, const char* spared) {
    spots.HideAround({5, 0, 0}, radius, spared);
    notes.HideAround({5, 0, 0}, radius, spared);
  };
  hide(30, "shrine");
  EXPECT_TRUE(isSeen(spots, "shrine")) << "it is shown itself";
  EXPECT_FALSE(isSeen(notes, "near"));
  EXPECT_TRUE(isSeen(notes, "far"));
  notes.Activate("late", "", {0, 0, 1}, true);
  EXPECT_FALSE(isSeen(notes, "late"));
  hide(30, "");
  EXPECT_FALSE(isSeen(spots, "shrine")) << "it stands before somebody";
  work.onUpdateState.Raise(work, work.spotState);
  EXPECT_FALSE(isSeen(spots, "shrine")) << "whatever happens meanwhile";
  hide(0, "");
  for (const char* note : {"near", "far", "late"}) EXPECT_TRUE(isSeen(notes, note)) << note;
  EXPECT_TRUE(isSeen(spots, "shrine"));
}

TEST_F(Things, ANameAndItsThingAreOneButton) {
  map.thingNames = Add<ThingNames>(map);
  std::string tapped;
  spots.AddListenerOfPointerClick(spots, [&](const std::string& id) { tapped += id; });
  engine::Camera::Main()->object().SetPosition({0, 100, 0});  // the largest distance at which names are shown
  work.displayName = "The shrine on the hill";
  spots.Activate(work, {}, false);
  for (const bool enabled : {true, false}) {
    spots.SetAllEnabledOfCollider(enabled);
    for (const DisplayMode mode : {DisplayMode::Display3D, DisplayMode::Display2D}) {
      spots.SetDisplayMode(mode);
      for (int i = 0; i < 10; ++i) Frame();
      const LabelBox name = Names().back();
      for (const bool pressed : {true, false})
        events.Feed({.position = name.centre + glm::vec2(name.size.x * .45f, 0), .pressed = pressed});
      EXPECT_EQ(std::exchange(tapped, ""), enabled ? "shrine" : "") << static_cast<int>(mode);
    }
  }
}

// Taps may be switched off while spots appear with new tiles, or return to the pool.
TEST_F(Things, TapsAreOnOrOffForThoseThatComeLaterToo) {
  std::string tapped;
  spots.AddListenerOfPointerClick(spots, [&](const std::string& id) { tapped = id; });
  spots.SetDisplayMode(DisplayMode::Display2D);
  for (const bool enabled : {false, true}) {
    spots.SetAllEnabledOfCollider(enabled);
    spots.Activate(work, {}, false);
    Frame();
    for (const bool pressed : {true, false})
      events.Feed(
          {.position = glm::vec2(engine::Screen::size()) / 2.f + glm::vec2(0, 20), .pressed = pressed});
    EXPECT_EQ(tapped, enabled ? "shrine" : "");
    spots.Release("shrine");
  }
}

TEST_F(Things, WhatIsNewIsHeardAndWhatComesWithATileIsNot) {
  engine::Instantiate("texts", nullptr, [](engine::Object& o) {
    o.Add<ui::LocalizeManager>().m_TableFolder = MASTERDATA_FOLDER;
  });
  std::vector<glm::vec3> sounds;  // places of the sounds
  ui::hooks.playSoundAt = [&](auto&, const glm::vec3& place) { sounds.push_back(place); };
  auto& boxes = Add<TreasureBoxObjectManager>(map);
  for (const DisplayMode mode : {DisplayMode::Display3D, DisplayMode::Display2D, DisplayMode::Off}) {
    for (const bool isNew : {false, true}) {
      sounds.clear();
      notes.SetDisplayMode(mode);
      boxes.SetDisplayMode(mode);
      notes.Activate("note", "", {}, isNew);
      boxes.Activate("box", 600010001, {}, 0, isNew);
      EXPECT_EQ(sounds.size(), isNew && mode != DisplayMode::Off ? 2u : 0u) << static_cast<int>(mode);
    }
  }
  sounds.clear();
  spots.SetDisplayMode(DisplayMode::Display3D);
  work.spotState = SpotState::Before;
  spots.Activate(work, {3, 0, 4}, false);
  for (const SpotState state : {SpotState::Before, SpotState::Active, SpotState::Active}) {
    Frame();
    Frame();
    work.spotState = state;
    work.onUpdateState.Raise(work, state);
    EXPECT_EQ(sounds.size(), state == SpotState::Active ? 1u : 0u) << "once, as it opens";
  }
  EXPECT_EQ(sounds.at(0), glm::vec3(3, 0, 4));
  ui::hooks.playSoundAt = nullptr;
}

// A note at the player's own place shows its icon and its name, and takes taps.
TEST_F(Things, WhatThePlayerStandsOnIsSeenAndTapped) {
  map.thingNames = Add<ThingNames>(map);
  std::string tapped;
  notes.AddListenerOfPointerClick(notes, [&](const std::string& id) { tapped = id; });
  notes.SetDisplayMode(DisplayMode::Display2D);
  notes.Activate("here", "My note", {}, false);
  engine::Object& walker = engine::Object::Create("walker");
  for (int i = 0; i < 10; ++i) {
    icons.Set(walker, {.position = {0, 0, 0}, .modelId = 0, .takesTaps = false, .moves = true});
    Frame();
  }
  const std::vector<LabelBox> taken = Taken();
  ASSERT_EQ(taken.size(), 3u) << "two icons and a name";
  for (std::size_t i = 0; i < 3; ++i) {
    const LabelBox &a = taken[i], &b = taken[(i + 1) % 3];
    EXPECT_GE(std::abs(a.centre.y - b.centre.y) * 2, (a.size.y + b.size.y) * .8f) << i;
  }
  for (const bool pressed : {true, false}) events.Feed({.position = taken[0].centre, .pressed = pressed});
  EXPECT_EQ(tapped, "here");
}

// In the street view, the player's figure would hide a note at its place. The note is moved behind the
// figure, together with its name and the area for taps. The figure looks there, not at its own feet.
TEST_F(Things, WhatStandsBehindThePlayerHasItsNameAndItsTapsThere) {
  map.thingNames = Add<ThingNames>(map);
  map.lookPoints = Add<LookPointManager>();
  Add<FieldThings>(map);
  std::string tapped;
  notes.AddListenerOfPointerClick(notes, [&](const std::string& id) { tapped = id; });
  engine::Camera& camera = *engine::Camera::Main();
  camera.object().SetPosition({-100, 60, 0});
  camera.object().SetRotation(engine::FromEuler({30, 90, 0}));
  resources.materials().player = glm::vec3(0);
  Frame();
  notes.SetDisplayMode(DisplayMode::Display3D);
  notes.Activate("here", "My note", {}, false);
  for (int i = 0; i < 10; ++i) Frame();
  const ThingView& view = notes.Get("here")->view();
  const glm::vec3 foot = view.place(), top = foot + glm::vec3(0, view.height(), 0);
  EXPECT_GT(foot.x, 5) << "farther from the camera";
  EXPECT_EQ(map.lookPoints->GetLookPoint({0, 0, 0}, 100)->x, foot.x);
  for (const auto& [at, thing] : {std::pair(foot, "here"), {glm::vec3(0), ""}}) {
    tapped.clear();
    const glm::vec2 board(camera.WorldToScreen(at + glm::vec3(0, 5, 0)));
    for (const bool pressed : {true, false}) events.Feed({.position = board, .pressed = pressed});
    EXPECT_EQ(tapped, thing);
  }
  EXPECT_NEAR(Names().back().centre.x, camera.WorldToScreen(top).x, 2);
}

TEST_F(Things, ANoteDoesNotCoverThePlayerWhoWalksOn) {
  engine::Camera::Main()->object().SetRotation(engine::FromEuler({30, 90, 0}));
  notes.SetDisplayMode(DisplayMode::Display3D);
  notes.Activate("here", "My note", {}, false);
  for (float way = 0; way < 15; way += .5f) {
    resources.materials().player = glm::vec3(way, 0, 0);
    const glm::vec3 from = notes.Get("here")->view().place() - *resources.materials().player;
    EXPECT_TRUE(from.x > 0 || from.x < -5 || std::abs(from.z) > 3) << way;
  }
}

TEST_F(Things, ABoxIsSeenToOpen) {
  auto& boxes = Add<TreasureBoxObjectManager>(map);
  for (const int number : {600001001, 600005002, 600010001}) {
    boxes.Activate("box", number, {}, 0, true);
    const auto closed = ThingModel(boxes.Get("box")->look().modelId);
    boxes.SetOpen("box");
    EXPECT_NE(ThingModel(boxes.Get("box")->look().modelId).data(), closed.data()) << number;
  }
}

TEST_F(Things, InACrowdTheMostImportantIsSeenNamedAndTapped) {
  map.thingNames = Add<ThingNames>(map);
  std::string tapped;
  spots.AddListenerOfPointerClick(spots, [&](const std::string& id) { tapped = id; });
  spots.SetDisplayMode(DisplayMode::Display2D);
  work.displayName = "Shrine";
  spots.Activate(work, {.1f, 0, .1f}, false);
  SpotWork behind;
  behind.uniqId = behind.displayName = "Behind it";
  behind.spotState = SpotState::Active;
  behind.isActive = behind.isVisible = true;
  spots.Activate(behind, {.1f, 0, 16.5f}, false);
  for (int i = 0; i < 50; ++i) {
    icons.Set(engine::Object::Create("done"),
              {.position = {.1f, 0, .1f + i * .01f}, .modelId = 0, .state = ThingState::Pale});
  }
  for (int i = 0; i < 10; ++i) Frame();
  EXPECT_EQ(renderer->lastFrame().triangles, 2u);
  EXPECT_EQ(Taken().size(), 2u) << "the shrine and its name";
  for (const bool pressed : {true, false}) {
    events.Feed({.position = glm::vec2(engine::Screen::size()) / 2.f + glm::vec2(0, 25), .pressed = pressed});
  }
  EXPECT_EQ(tapped, "shrine");
  behind.spotCheckinState = SpotCheckinState::DisableByTime;
  spots.SetMode(SpotObjectManager::Mode::StampRallyMap);
  spots.Seek("Behind it");
  behind.onUpdateState.Raise(behind, behind.spotState);
  Frame();
  EXPECT_TRUE(icons.IsSeen(spots.Get("Behind it")->object())) << "the map was opened for it";
}

TEST_F(Things, ANameLeavesOtherIconsFree) {
  map.thingNames = Add<ThingNames>(map);
  spots.SetDisplayMode(DisplayMode::Display2D);
  work.displayName = "Shrine";
  spots.Activate(work, {}, false);
  const auto shown = [&] {
    for (int i = 0; i < 10; ++i) Frame();
    return Taken().size() - icons.size();
  };
  EXPECT_EQ(shown(), 1u);
  engine::Object& other = engine::Object::Create("other");
  icons.Set(other, {.position = {0, 0, -18}, .modelId = 0});
  EXPECT_EQ(shown(), 0u) << "it would lie on the one below";
  icons.Remove(other);
  EXPECT_EQ(shown(), 1u);
}

TEST_F(Things, ANameWithoutRoomIsNeverSeen) {
  map.thingNames = Add<ThingNames>(map);
  spots.SetDisplayMode(DisplayMode::Display2D);
  icons.Set(engine::Object::Create("other"), {.position = {0, 0, -18}, .modelId = 0});
  Frame();
  work.displayName = "Shrine";
  spots.Activate(work, {}, false);
  for (int i = 0; i < 10; ++i) {
    Frame();
    map.thingNames->live().ForEach(
        [](const std::string&, const ThingNameRenderer& name) { EXPECT_EQ(name.m_Group->alpha(), 0); });
  }
  EXPECT_EQ(map.thingNames->live().size(), 1u);
}

// A covered thing's name is hidden, as it would seem to belong to the nearer thing in front.
TEST_F(Things, ANameIsNotSeenWhereANearerOneCoversTheThing) {
  map.thingNames = Add<ThingNames>(map);
  spots.SetDisplayMode(DisplayMode::Display3D);
  engine::Camera& camera = *engine::Camera::Main();
  camera.object().SetPosition({0, 60, 0});
  work.displayName = "The park";
  spots.Activate(work, {}, false);
  const auto shown = [&] {
    for (int i = 0; i < 20; ++i) Frame();
    return Names();
  };
  const LabelBox park = shown().at(0);
  EXPECT_EQ(Taken().size(), 2u) << "what is written later leaves the park itself free, too";
  const glm::vec2 upperEdge = park.centre + glm::vec2(0, park.size.y * .45f);
  SpotWork behind;
  behind.uniqId = behind.displayName = "Someone";
  behind.spotState = SpotState::Active;
  behind.isActive = behind.isVisible = true;
  for (const auto& [up, names] : {std::pair(-25.f, 1u), {20.f, 2u}}) {
    const glm::vec3 place = camera.ScreenToWorld({upperEdge + glm::vec2(0, up), 60});
    spots.Activate(behind, {place.x, 0, place.z}, false);
    EXPECT_EQ(shown().size(), names) << up;
  }
}

// A name that is moved in from the edge of the screen would seem to belong to the thing that stands there.
TEST_F(Things, ANameByTheEdgeGivesWayToThatOfItsNeighbour) {
  map.thingNames = Add<ThingNames>(map);
  spots.SetDisplayMode(DisplayMode::Display3D);
  engine::Camera& camera = *engine::Camera::Main();
  camera.object().SetPosition({0, 60, 0});
  camera.object().SetRotation(engine::FromEuler({40, 0, 0}));
  SpotWork neighbour;
  neighbour.spotState = SpotState::Active;
  neighbour.isActive = neighbour.isVisible = true;
  work.displayName = "By the edge of it";
  neighbour.uniqId = neighbour.displayName = "The neighbour";
  for (const auto& [spot, x, z] : {std::tuple(&work, 60.f, 80.f), {&neighbour, 110.f, 84.f}}) {
    const float middle = camera.WorldToScreen({0, 0, z}).x,
                metre = camera.WorldToScreen({1, 0, z}).x - middle;
    spots.Activate(*spot, {(x - middle) / metre, 0, z}, false);
  }
  for (int i = 0; i < 20; ++i) Frame();
  ASSERT_EQ(Names().size(), 1u);
  EXPECT_EQ(Names()[0].words, std::hash<std::string>()("The neighbour"));
}

// The map was opened to show a certain spot. Other spots surround it, and the player stands below it.
TEST_F(Things, TheNameOfASoughtSpotStaysOverOrUnderIt) {
  map.thingNames = Add<ThingNames>(map);
  spots.SetMode(SpotObjectManager::Mode::StampRallyMap);
  spots.Seek("shrine");
  work.displayName = "The shrine that was chosen";
  spots.Activate(work, {}, false);
  icons.Set(engine::Object::Create("player"), {.position = {0, 0, -8}, .modelId = 0, .moves = true});
  std::vector<std::unique_ptr<SpotWork>> others;
  for (const glm::vec3 place : {glm::vec3(-25, 0, 0), {25, 0, 0}, {-18, 0, -20}, {0, 0, -30}, {18, 0, -20}}) {
    SpotWork& other = *others.emplace_back(std::make_unique<SpotWork>());
    other.uniqId = other.displayName = std::to_string(others.size());
    other.spotState = SpotState::Active;
    other.isActive = other.isVisible = true;
    spots.Activate(other, place, false);
  }
  for (int i = 0; i < 20; ++i) Frame();
  const std::vector<LabelBox> names = Names();
  const auto name = std::ranges::find(names, std::hash<std::string>()(work.displayName), &LabelBox::words);
  ASSERT_NE(name, names.end());
  EXPECT_LE(std::abs(name->centre.x - engine::Camera::Main()->WorldToScreen({}).x), name->size.x / 2);
}

TEST_F(Things, OnlyTheMapOfARallyShowsSpotsThatCoverEachOther) {
  using Mode = SpotObjectManager::Mode;
  spots.SetDisplayMode(DisplayMode::Display2D);
  SpotWork neighbour;
  neighbour.uniqId = "neighbour";
  neighbour.spotState = SpotState::Active;
  neighbour.isActive = neighbour.isVisible = true;
  spots.Activate(work, {}, false);
  spots.Activate(neighbour, {5, 0, 0}, false);
  notes.SetDisplayMode(DisplayMode::Display2D);
  notes.Activate("note", "", {2 * ThingIcons::HalfWidth(), 0, 0}, false);  // would cover only the neighbour
  for (const auto& [mode, sought, seen] : {std::tuple(Mode::Normal, "", 1),
                                           {Mode::StampRallyMap, "", 2},
                                           {Mode::StampRallyMap, "shrine", 1},
                                           {Mode::Normal, "", 1}}) {
    spots.SetMode(mode);
    spots.Seek(sought);
    for (SpotWork* spot : {&work, &neighbour}) spot->onUpdateState.Raise(*spot, spot->spotState);
    Frame();
    EXPECT_EQ(icons.IsSeen(spots.Get("shrine")->object()) + icons.IsSeen(spots.Get("neighbour")->object()),
              seen);
    EXPECT_EQ(icons.IsSeen(notes.Get("note")->object()), seen == 1);
  }
}

// In an hour of walking, thousands of things come and go, and the zoom changes all the time.
TEST_F(Things, LeaveNothingBehind) {
  constexpr DisplayMode kModes[] = {DisplayMode::Display3D, DisplayMode::Display2D, DisplayMode::Off};
  std::size_t after[2] = {};
  for (int hour = 0; hour < 2; ++hour) {
    for (int i = 0; i < 3000; ++i) {
      const auto id = [](int number) { return "note" + std::to_string(number); };
      notes.Activate(id(i), "", {i % 50, 0, i / 50}, i % 2 == 0);
      if (i >= 60) notes.Release(id(i - 60));
      if (i % 40 == 0) notes.SetDisplayMode(kModes[i / 40 % 3]);
      if (i % 100 == 0) Frame();
    }
    for (int i = 2940; i < 3000; ++i) notes.Release("note" + std::to_string(i));
    Frame();
    after[hour] = engine.objectCount();
  }
  EXPECT_EQ(after[1], after[0]);
  EXPECT_EQ(icons.size(), 0u);
  EXPECT_EQ(notes.parked().size(), 32u);
}

}  // namespace

}  // namespace field
