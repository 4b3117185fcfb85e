#include <gmock/gmock.h>

#include "field/entities/things/dynamic_spot_object_manager.h"
#include "field/entities/things/field_things.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"
#include "network/records/spots.h"
#include "tests/masterdata/store/add_database.h"

namespace field {

namespace {

using network::records::Spots::DynamicSpot;
using network::records::Spots::DynamicSpotKind;
using testing::ElementsAre;

struct FoundThings : testing::Test {
  FoundThings() { tables.LoadMasterData(); }
  template <class T, class... Parts>
  static T& Add(Parts&... parts) {
    return engine::Object::Create("manager").Add<T>(parts...);
  }
  static DynamicSpot Animal(const std::string& id, int number,
                            DynamicSpotKind kind = DynamicSpotKind::Monster) {
    DynamicSpot spot;
    spot.id = id;
    spot.kind = kind;
    spot.fixtureId = number;
    return spot;
  }
  template <class Manager>
  static std::vector<std::string> Shown(const Manager& manager) {
    std::vector<std::string> ids;
    manager.live().ForEach([&](const std::string& id, auto&) { ids.push_back(id); });
    std::ranges::sort(ids);
    return ids;
  }

  Map map;
  engine::Engine engine;
  masterdata::FolderSource files{MASTERDATA_FOLDER};
  masterdata::Database& tables = AddDatabase({files, files, nullptr});
  MapLocationObserver& centre = *(map.centre = Add<MapLocationObserver>());
  ZoomLevelObserver& zoom = *(map.levels = Add<ZoomLevelObserver>(map));
};

TEST_F(FoundThings, ABadRecordDoesNotLoseTheOthers) {
  auto& animals = Add<DynamicSpotObjectManager>(map, tables);
  animals.Sync({Animal("a", 1), Animal("b", 999), Animal("c", 1, DynamicSpotKind::None), Animal("d", 2)});
  EXPECT_THAT(Shown(animals), ElementsAre("k:Monster&id:a", "k:Monster&id:d"));
  animals.Sync({Animal("b", 999), Animal("d", 2)});
  EXPECT_THAT(Shown(animals), ElementsAre("k:Monster&id:d"));
  animals.Sync({});
  EXPECT_TRUE(Shown(animals).empty());
}

TEST_F(FoundThings, FromAfarMarksStayLongerThanAnimals) {
  using enum ZoomLevelObserver::VisualLevel;
  using enum DisplayMode;
  auto& animals = Add<DynamicSpotObjectManager>(map, tables);
  auto& marks = Add<MinimumMarkObjectManager>(map);
  Add<FieldThings>(map);
  engine.Step(0);
  const struct {
    ZoomLevelObserver::VisualLevel level;
    DisplayMode marks, animals;
  } kLevels[] = {
      {BlocksObject3d, Display3D, Display3D}, {BlocksObject2d, Display2D, Off}, {Sections, Off, Off}};
  zoom.SetEnabled(true);
  for (const auto& expected : kLevels) {
    zoom.SetVisualLevel(expected.level, true);
    EXPECT_EQ(marks.displayMode(), expected.marks);
    EXPECT_EQ(animals.displayMode(), expected.animals);
  }
}

TEST_F(FoundThings, TheGuideLeadsToTheNearestMarkOutOfSight) {
  auto& marks = Add<MinimumMarkObjectManager>(map);
  marks.SetDisplayMode(DisplayMode::Display3D);
  const auto guide = [&] {
    std::optional<glm::vec2> way;
    for (int frame = 0; frame < 8; ++frame)
      way = marks.GetGuide([](const glm::vec3& at) { return glm::vec2(at.x, at.z); }, {100, 200});
    return way;
  };
  EXPECT_FALSE(guide());
  for (int i = 0; i < 25; ++i) marks.Activate(std::to_string(i), {500 + i, 0, 0});
  marks.Activate("near", {0, 0, -300});
  EXPECT_EQ(guide(), glm::vec2(0, -300));
  marks.Activate("seen", {99, 0, 0});
  EXPECT_FALSE(guide());
  marks.Release("seen");
  marks.Release("near");
  EXPECT_EQ(guide(), glm::vec2(500, 0));
}

}  // namespace

}  // namespace field
