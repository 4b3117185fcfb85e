#pragma once

#include <optional>

#include "field/entities/works/spot_work.h"
#include "field/entities/works/tile_counts.h"
#include "field/entities/works/work_registry.h"
#include "field/queues/request_queue.h"

namespace state {
class Game;
}
namespace tiles {
struct Spot;
}

namespace field {

struct Map;

// The registry of spots. Requests the records of new spots from the server in batches, and keeps the states
// of all spots current.
class CityBlockSpotManager : public WorkRegistry<SpotWork> {
 public:
  CityBlockSpotManager(const Map& map, state::Game& game) : map_(map), game_(game) {}

  SpotWork::Player player() const;  // none while the player isn't on the map
  engine::Event<SpotWork&, bool /*withEffect*/> onActivation;
  SpotWork* GetSpotWork(std::string_view uniqId) const { return Find(uniqId); }

  // Adds a spot, which is removed with its tile. A spot without a tile stays until RemoveIndividualSpots.
  void AddSpot(const tiles::Spot& spot, const std::optional<glm::ivec3>& tileCoord, bool isVisible);
  void RemoveTileCoord(const glm::ivec3& tileCoord);
  void RemoveIndividualSpots();
  // Applies a record that a screen has fetched.
  void UpdateSpotWork(const network::records::SpotsResponse& spot);

  // On the map of a stamp rally, spots stay even if their tiles are removed.
  enum class SpotManagerMode { Normal, StampRallyMap };
  void SetMode(SpotManagerMode mode);
  void SetStampRallySpotOnlyFlag(bool isStampRallySpotOnly);

  void OnCreate() override;
  void OnUpdate() override;

 private:
  using Record = network::records::SpotsResponse;

  SpotWork& Add(std::unique_ptr<SpotWork> spot);
  void OnSpotGet(const Record& spot);
  void RemoveSpot(const std::string& spotUniqId);

  const Map& map_;
  state::Game& game_;
  std::optional<ListWork<std::string, Record>> unread_;
  TileCounts tiles_;
  SpotManagerMode mode_ = SpotManagerMode::Normal;
  bool ralliesOnly_ = false;
};

}  // namespace field
