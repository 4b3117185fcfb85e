#include <fmt/format.h>
#include <gmock/gmock.h>

#include "field/entities/works/city_block_note_manager.h"
#include "field/entities/works/city_block_place_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/store/folder_source.h"
#include "network/request/shared_records.h"
#include "tests/field/entities/works/milliseconds.h"
#include "tests/network/request/offline.h"
#include "tests/state/game/add_game.h"
#include "tiles/tile_data.h"

namespace field {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Ids = std::vector<std::string>;

constexpr glm::ivec3 kWest{1, 1, 15}, kEast{2, 1, 15};
constexpr std::int64_t kNow = 1'800'000'000'000;

tiles::Spot Spot(const std::string& id) { return {id, 1, {}, "as the tile calls it"}; }

struct Registries : testing::Test {
  Registries() {
    client.clock.SetUnixTimeMillisecond(kNow);
    spots.onActivation.Add([this](SpotWork& work, bool) { shown.push_back(work.displayName); });
    spots.onDeactivation.Add([this](const std::string& id) { hidden.push_back(id); });
    notes.onActivation.Add([this](const auto& note) { shown.push_back(note.uniqId); });
    notes.onDeactivation.Add([this](const std::string& id) { hidden.push_back(id); });
    places.onActivation.Add(
        [this](const auto& block, const auto& work, bool) { shown.push_back(block + ":" + work.uniqId); });
    places.onDeactivation.Add([this](const std::string& id) { hidden.push_back(id); });
  }

  // Runs a frame, and returns how many ids each of its requests contains. The server answers immediately, and
  // uses the id of each spot as its name.
  std::vector<int> Frame() {
    client.Frames(1);
    std::vector<int> sizes;
    for (const std::string& url : client.plugin.TakeSent()) {
      std::string records;
      sizes.push_back(0);
      for (std::size_t at = url.find('='); at != url.npos; at = url.find('=', at + 1), ++sizes.back())
        records += fmt::format(R"({0}{{"id":"{1}","displayName":"{1}"}})", records.empty() ? "" : ",",
                               url.substr(at + 1, url.find('&', at) - at - 1));
      client.plugin.Answer(url, 200, R"({"data":{"values":[)" + records + "]}}");
    }
    return sizes;
  }
  void Settle() {
    for (int i = 0; i < 8; ++i) Frame();
  }

  Map map;
  OfflineClient client;
  masterdata::FolderSource files{MASTERDATA_FOLDER};
  state::Game& game = AddGame({files, files, nullptr});
  engine::Object& field = engine::Object::Create("field");
  engine::Ref<MapLocationObserver> centre = map.centre = field.Add<MapLocationObserver>();
  CityBlockSpotManager& spots = field.Add<CityBlockSpotManager>(map, game);
  CityBlockNoteManager& notes = field.Add<CityBlockNoteManager>();
  CityBlockPlaceManager& places = field.Add<CityBlockPlaceManager>(game.tables);
  Ids shown, hidden;
};

TEST_F(Registries, AskForManySpotsAtOnce) {
  for (int i = 0; i < 300; ++i) spots.AddSpot(Spot(fmt::format("s{}", i)), kWest, false);
  spots.AddSpot(Spot("s0"), kEast, false);
  std::vector<int> sizes;
  for (int i = 0; i < 12; ++i) {
    for (const int size : Frame()) sizes.push_back(size);
  }
  EXPECT_THAT(sizes, ElementsAre(128, 128, 44));
  EXPECT_EQ(shown.size(), 300u);
}

TEST_F(Registries, KeepASpotUntilItsLastTileGoes) {
  for (const auto& tile : {kWest, kWest, kEast}) spots.AddSpot(Spot("s"), tile, false);
  Settle();
  EXPECT_THAT(shown, ElementsAre("s"));
  spots.RemoveTileCoord(kWest);
  EXPECT_THAT(hidden, IsEmpty());
  spots.RemoveTileCoord(kEast);
  EXPECT_THAT(hidden, ElementsAre("s"));

  client.clock.SetUnixTimeMillisecond(kNow + 23 * kHour);
  spots.AddSpot(Spot("s"), kWest, false);
  EXPECT_EQ(shown.size(), 2u) << "its record is still good";
  spots.RemoveTileCoord(kWest);
  client.clock.SetUnixTimeMillisecond(kNow + 25 * kHour);
  spots.AddSpot(Spot("s"), kWest, false);
  EXPECT_EQ(shown.size(), 2u);
  spots.RemoveTileCoord(kWest);
  hidden.clear();
  Settle();
  EXPECT_EQ(shown.size(), 2u) << "its tile has gone before the record came";
}

TEST_F(Registries, ShowARallysSpotsAlone) {
  for (const char* id : {"gone", "back"}) spots.AddSpot(Spot(id), kWest, false);
  Settle();
  spots.SetMode(CityBlockSpotManager::SpotManagerMode::StampRallyMap);
  spots.SetStampRallySpotOnlyFlag(true);
  spots.AddSpot(Spot("rally"), std::nullopt, true);
  spots.AddSpot(Spot("rally"), kWest, false);  // the tile comes before the record
  Settle();
  EXPECT_TRUE(spots.GetSpotWork("rally")->isVisible);
  EXPECT_FALSE(spots.GetSpotWork("gone")->isVisible);
  spots.RemoveTileCoord(kWest);
  EXPECT_THAT(hidden, IsEmpty());
  spots.AddSpot(Spot("back"), kEast, false);
  spots.SetStampRallySpotOnlyFlag(false);
  spots.SetMode(CityBlockSpotManager::SpotManagerMode::Normal);
  EXPECT_THAT(hidden, ElementsAre("gone", "rally"));
  EXPECT_TRUE(spots.GetSpotWork("back")->isVisible);
}

TEST_F(Registries, TakeNotesAndPlacesAwayWithTheirTiles) {
  network::records::TileNote note{.id = "n", .mapTitle = "Tea", .noteLocation = std::nullopt};
  notes.AddTileNote(note, kWest);
  EXPECT_THAT(shown, IsEmpty()) << "nobody knows where";
  note.noteLocation.emplace().location.emplace();
  notes.AddTileNote(note, kWest);
  notes.AddTileNote(note, kEast);
  notes.RemoveTileCoord(kWest);
  EXPECT_THAT(hidden, IsEmpty());
  notes.RemoveTileCoord(kEast);
  EXPECT_THAT(hidden, ElementsAre("n"));

  places.AddCityBlock("b", "early", true);
  places.AddPlace({.id = "early", .type_id = 1, .name = "", .point = {}}, 1);
  places.AddPlace({.id = "late", .type_id = 1, .name = "", .point = {}}, 1);
  places.AddCityBlock("b", "late", true);
  EXPECT_THAT(shown, ElementsAre("n", "n", "b:early"));
  places.RemoveCityBlock("b");
  EXPECT_THAT(hidden, ElementsAre("n", "early"));
}

}  // namespace

}  // namespace field
