#pragma once

#include <map>
#include <memory>
#include <optional>

#include "field/entities/works/note_work.h"
#include "field/entities/works/place_work.h"
#include "field/entities/works/spot_work.h"
#include "field/entities/works/tile_counts.h"
#include "field/queues/request_queue.h"
#include "framework/objects/singleton.h"
#include "tiles/tile_data.h"

namespace masterdata {
class Database;
}
namespace state {
class Game;
}

namespace field {

// The things that the loaded map tiles carry, by their unique ids. An activation says that a thing may be
// shown on the field from now on, a deactivation that it must go.
template <class Self, class Work>
class WorkRegistry : public framework::SingletonBehaviour<Self> {
 public:
  engine::Event<const std::string&> m_OnDeactivation;  // its unique id

 protected:
  Work* Find(std::string_view uniqId) const {
    const auto found = m_WorkDictionary.find(uniqId);
    return found == m_WorkDictionary.end() ? nullptr : found->second.get();
  }

  std::map<std::string, std::unique_ptr<Work>, std::less<>> m_WorkDictionary;
};

// Asks the server for the records of new spots, many at once, and keeps the states of all current.
class CityBlockSpotManager : public WorkRegistry<CityBlockSpotManager, SpotWork> {
 public:
  explicit CityBlockSpotManager(state::Game& game) : m_Game(game) {}

  static SpotWork::Player player();  // none while there is no map, or nobody on it
  engine::Event<SpotWork&, bool /*withEffect*/> m_OnActivation;
  SpotWork* GetSpotWork(std::string_view uniqId) const { return Find(uniqId); }

  // Spots of a tile go with it; one without a tile stays until RemoveIndividualSpots.
  void AddSpot(const tiles::Spot& spot, const std::optional<glm::ivec3>& tileCoord, bool isVisible);
  void RemoveTileCoord(const glm::ivec3& tileCoord);
  void RemoveIndividualSpots();
  // A record that a screen has fetched.
  void UpdateSpotWork(const network::records::SpotsResponse& spot);

  // The map of a stamp rally keeps the spots that it shows, whatever tiles go.
  enum class SpotManagerMode { Normal, StampRallyMap };
  void SetMode(SpotManagerMode mode);
  void SetStampRallySpotOnlyFlag(bool isStampRallySpotOnly);

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;

 private:
  using Record = network::records::SpotsResponse;

  SpotWork& Add(std::unique_ptr<SpotWork> spot);
  void OnSpotGet(const Record& spot);
  void RemoveSpot(const std::string& spotUniqId);

  state::Game& m_Game;
  std::optional<ListWork<std::string, Record>> m_SpotGetListWork;
  TileCounts m_Tiles;
  SpotManagerMode m_Mode = SpotManagerMode::Normal;
  bool m_StampRallySpotOnlyFlag = false;
};

// Notes that are known only from a tile have no work yet: the event says all that the field needs.
class CityBlockNoteManager : public WorkRegistry<CityBlockNoteManager, NoteWork> {
 public:
  struct Activation {
    std::string uniqId;
    engine::GeoPoint location;
    std::string mapDisplayName;
    bool withEffect = false;
  };
  engine::Event<const Activation&> m_OnActivation;
  NoteWork* GetNoteWork(std::string_view uniqId) const { return Find(uniqId); }

  // One that the player has written or opened.
  NoteWork& AddNote(const network::records::Note& note, const glm::ivec3& tileCoord);
  void AddTileNote(const network::records::TileNote& note, const glm::ivec3& tileCoord);
  void RemoveNote(const std::string& noteUniqId, const glm::ivec3& tileCoord);
  void RemoveTileCoord(const glm::ivec3& tileCoord);

 private:
  void RemoveNote(const std::string& noteUniqId);

  TileCounts m_Tiles;
};

// A place shows on its city block, and goes with it.
class CityBlockPlaceManager : public WorkRegistry<CityBlockPlaceManager, PlaceWork> {
 public:
  explicit CityBlockPlaceManager(const masterdata::Database& tables) : m_Tables(tables) {}

  engine::Event<const std::string& /*cityBlockUniqId*/, const PlaceWork&, bool /*withEffect*/> m_OnActivation;
  PlaceWork* GetPlaceWork(std::string_view uniqId) const { return Find(uniqId); }

  // Either may come first. Of several places on a block, the first stays.
  void AddPlace(const tiles::Place& place, int functionId);
  void AddCityBlock(const std::string& cityBlockUniqId, const std::string& placeUniqId, bool withEffect);
  void RemoveCityBlock(const std::string& cityBlockUniqId);

 private:
  const masterdata::Database& m_Tables;
  std::map<std::string, std::string> m_ReservationDictionary;  // place → the block that waits for it
  std::map<std::string, std::string> m_CityBlockUniqId2PlaceUniqIdDictionary;
};

}  // namespace field
