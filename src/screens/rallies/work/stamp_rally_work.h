#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "field/entities/works/spot_work.h"
#include "masterdata/store/table.h"

namespace masterdata {
struct StampRallies;
}
namespace network::records {
struct StampRalliesResponse;
}

namespace screens {

// A stamp rally with what the player has done of it, and where the map shows it. Times are Unix milliseconds,
// -1 for none.
class StampRallyWork {
 public:
  using SpotRef = std::shared_ptr<field::SpotWork>;

  // The master data may not know it yet.
  explicit StampRallyWork(const network::records::StampRalliesResponse& stampRally,
                          const masterdata::RowRef<masterdata::StampRallies>& row = nullptr);

  int id = 0;
  std::string name, description;
  int requiredSpotCount = 0, checkinedSpotCount = 0;
  std::array<int, 2> sortNum{};  // as recommended, and by name
  std::int64_t availablePeriodEndTime = -1;
  int spotAttributeId = 0;  // a check-in under this attribute counts

  // -- The view of the map: a row of its camera's zoom, and degrees.
  int zoomLevel = 0;
  std::optional<float> distance;  // of the camera, when it shows all spots; else that of the row
  engine::GeoPoint centre;

  const std::vector<SpotRef>& spots() const { return spots_; }
  bool IsDone(const SpotRef& spot) const { return spot->GetAttributeCheckInCount(spotAttributeId) > 0; }
  // Unless the rally came with a view of its own, the map shows what is left to do near the player.
  void UpdateSpots(std::vector<SpotRef> spots, const field::SpotWork::Player& player = std::nullopt);
  // A newer record of one of them.
  void UpdateSpot(const SpotRef& spot);

  bool isExpired() const;
  bool isComplete() const { return checkinedSpotCount == requiredSpotCount; }
  bool inProgress() const { return checkinedSpotCount > 0 && !isComplete(); }
  float progress() const;             // 0 to 1
  std::string GetPeriodText() const;  // empty without an end

 private:
  std::vector<SpotRef> SpotsToShow(const field::SpotWork::Player& player) const;

  std::vector<SpotRef> spots_;
  bool hasOwnView_ = false;  // that it came with
};
using StampRallyRef = std::shared_ptr<StampRallyWork>;

}  // namespace screens
