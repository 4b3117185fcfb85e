/*
 * Checks what a rally works out from its record, its spots and the clock: the part of the map to
 * show, the progress and the end. UpdateSpots takes the whole list of spots and sets centre and
 * distance from it, unless the record brings a complete view of its own. UpdateSpot exchanges a
 * single known spot. Window size, attribute and player position have to be in place by the time
 * UpdateSpots runs, since they shape its result.
 */
#include "screens/rallies/work/stamp_rally_work.h"

#include <gmock/gmock.h>

#include "engine/render/screen.h"
#include "field/camera/zoom_levels.h"
#include "framework/clock/time_manager.h"
#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"
#include "network/records/spots.h"
#include "tests/masterdata/store/add_database.h"

namespace screens {
namespace {

using engine::GeoPoint;

struct Rallies : testing::Test {
  // The ends of rallies below are compared with this time, in milliseconds.
  Rallies() { clock.SetUnixTimeMillisecond(1'000'000); }

  static StampRallyWork::SpotRef SpotAt(const GeoPoint& location, const std::string& id = "") {
    auto spot = std::make_shared<field::SpotWork>();
    spot->location = location;
    spot->uniqId = id;
    return spot;
  }

  engine::Engine engine;
  framework::TimeManager& clock = engine::Object::Create("clock").Add<framework::TimeManager>();
};

TEST_F(Rallies, TheMapShowsAllSpotsAsNearAsItCan) {
  struct Case {
    const char* what;
    GeoPoint span;
    glm::ivec2 window;
    float distance;
  };
  constexpr glm::ivec2 kUpright(540, 960), kSlim(400, 960), kWide(1280, 720);
  // The side that needs more room decides. In height, .05 degrees need 12570 and .03 need 3/5 of
  // that, 7540, as in the wide window. In width, .05 degrees need 17950 at 540 pixels and 540/400
  // times as much, about 24200, at 400. The results stay between two limits: .005 degrees would
  // need 1257 and get 1300, and 29 degrees would need over 7 million and get 1600000.
  const Case cases[] = {
      {"one spot", {0, 0}, kUpright, 1300},
      {"a few streets", {.005, .002}, kUpright, 1300},
      {"a town", {.05, .03}, kUpright, 12570},
      {"a wide one", {.03, .05}, kUpright, 17950},
      {"the same in a slimmer window", {.03, .05}, kSlim, 24200},
      {"the same in a wide window", {.03, .05}, kWide, 7540},
      {"more than the country", {29, 5}, kUpright, 1600000},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    // Comes before UpdateSpots, as the distance depends on the shape of the window.
    engine::Screen::SetSize(c.window);
    StampRallyWork rally({});
    const GeoPoint corner{34, 134};
    rally.UpdateSpots({SpotAt(corner), SpotAt(corner + c.span)});
    EXPECT_NEAR(rally.distance, c.distance, c.distance * .05f);
    EXPECT_NEAR(rally.centre.latitude, corner.latitude + c.span.latitude / 2, 1e-9);
    EXPECT_NEAR(rally.centre.longitude, corner.longitude + c.span.longitude / 2, 1e-9);
  }
}

TEST_F(Rallies, TheMapFollowsTheSpotsThatAreThereNow) {
  StampRallyWork rally({});
  rally.UpdateSpots({SpotAt({34, 134})});
  // Replaces the first list. If the spots were added up, the centre would lie between them at 35,
  // 137.
  rally.UpdateSpots({SpotAt({36, 140})});
  EXPECT_EQ(rally.centre, (GeoPoint{36, 140}));
}

TEST_F(Rallies, TheMapLeavesOutWhatWasDoneInAnotherTown) {
  StampRallyWork rally({});
  const auto done = SpotAt({26, 127}, "done");
  network::records::Spots::SpotsCheckinResponse checkin;
  checkin.attributes.emplace_back().attributeId = 3;
  checkin.attributes.back().checkinCount = 1;
  // A check-in marks a spot as done for this rally when it is for the same attribute, here 3.
  rally.spotAttributeId = 3;
  done->Checkin(checkin);
  rally.UpdateSpots({SpotAt({35, 139}), done});
  EXPECT_EQ(rally.centre, (GeoPoint{35, 139}));
  // With nothing left to do, the done spots are shown after all.
  rally.UpdateSpots({done});
  EXPECT_EQ(rally.centre, (GeoPoint{26, 127}));
}

TEST_F(Rallies, TheMapStaysNearThePlayerWhileThereIsASpot) {
  const field::SpotWork::Reach player{.centre = {35, 139}, .position = {0, 0, 0}, .radius = 30};
  // One spot is about a kilometre from the player, the other hundreds of kilometres away. The far
  // one counts when there is no near one.
  const auto near = SpotAt({35.01, 139}), far = SpotAt({34, 135});
  StampRallyWork rally({});
  rally.UpdateSpots({far, near}, player);
  EXPECT_EQ(rally.centre, near->location);
  rally.UpdateSpots({far}, player);
  EXPECT_EQ(rally.centre, far->location);
}

TEST_F(Rallies, AViewOfItsOwnStaysUnlessAPartOfItIsMissing) {
  network::records::StampRalliesResponse record;
  // The coordinates come as text, and the zoom level is an index into kZoomLevels, whose distances
  // have the opposite sign.
  record.mapDefaultParam = {.zoomLevel = 4, .longitude = "135", .latitude = "35.5"};
  StampRallyWork own(record);
  own.UpdateSpots({SpotAt({40, 140})});
  EXPECT_EQ(own.distance, -field::kZoomLevels[4].distance);
  EXPECT_EQ(own.centre, (GeoPoint{35.5, 135}));

  // A longitude of "0" counts as missing. The zoom level and latitude are then dropped too, and
  // the view is fitted to the spots as usual.
  record.mapDefaultParam->longitude = "0";
  StampRallyWork broken(record);
  broken.UpdateSpots({SpotAt({40, 140})});
  EXPECT_EQ(broken.distance, 1300);
  EXPECT_EQ(broken.centre, (GeoPoint{40, 140}));
}

TEST_F(Rallies, KnowHowFarThePlayerIsAndWhenTheyEnd) {
  struct Case {
    int done, required;
    std::string end;
    bool inProgress, isComplete, isExpired;
    float progress;
  };
  // An empty end and "-1" mean that there is none. A rally is still open in the very millisecond
  // of its end, and expired one later. Being complete and being expired don't exclude each other.
  // With 0 of 0 spots a rally is complete, but its progress is 0, as there is nothing to divide
  // by.
  const Case cases[] = {
      {0, 5, "", false, false, false, 0},       {3, 5, "-1", true, false, false, .6f},
      {5, 5, "1000000", false, true, false, 1}, {5, 5, "999999", false, true, true, 1},
      {0, 0, "1000001", false, true, false, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.end + " " + std::to_string(c.done));
    network::records::StampRalliesResponse record;
    record.checkinedSpotCount = c.done;
    record.requiredSpotCount = c.required;
    record.availablePeriodEndTime = c.end;
    const StampRallyWork rally(record);
    EXPECT_EQ(rally.inProgress(), c.inProgress);
    EXPECT_EQ(rally.isComplete(), c.isComplete);
    EXPECT_EQ(rally.isExpired(), c.isExpired);
    EXPECT_FLOAT_EQ(rally.progress(), c.progress);
  }
}

TEST_F(Rallies, TakeTheNewerRecordOfASpot) {
  StampRallyWork rally({});
  const auto a = SpotAt({}, "a"), b = SpotAt({}, "b"), newer = SpotAt({1, 1}, "b");
  rally.UpdateSpots({a, b});
  rally.UpdateSpot(newer);
  rally.UpdateSpot(SpotAt({}, "c"));
  // The newer record takes the place of the old one with the same id, and the unknown "c" isn't
  // added.
  EXPECT_THAT(rally.spots(), testing::ElementsAre(a, newer));
}

// Only the master data has the attribute of the spots that a rally counts.
TEST_F(Rallies, LearnTheirAttributeFromTheMasterData) {
  masterdata::FolderSource folder(MASTERDATA_FOLDER);
  masterdata::Database& tables = AddDatabase({folder, folder, [] { return 0; }});
  tables.LoadMasterData();
  const auto attributeOf = [&](int id) {
    return StampRallyWork({}, tables.stampRalliesDictionary().Find(id)).spotAttributeId;
  };
  EXPECT_EQ(attributeOf(7), 4);
  // Without an attribute from the master data the id stays 0.
  EXPECT_EQ(attributeOf(7000), 0);
}

}  // namespace
}  // namespace screens
