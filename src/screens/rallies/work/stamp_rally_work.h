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

// A stamp rally, with the player's progress and the view in which the map shows it. Times are Unix
// milliseconds, or -1 if there is none.
class StampRallyWork {
 public:
  using SpotRef = std::shared_ptr<field::SpotWork>;

  // `row` is null if the master data doesn't know the rally yet.
  explicit StampRallyWork(const network::records::StampRalliesResponse& stampRally,
                          const masterdata::RowRef<masterdata::StampRallies>& row = nullptr);

  int id = 0;
  std::string name, description;
  int requiredSpotCount = 0, checkinedSpotCount = 0;
  std::array<int, 2> sortNum{};  // positions in the recommended order, and in that by name
  std::int64_t availablePeriodEndTime = -1;
  int spotAttributeId = 0;  // a spot is done after a check-in with this attribute

  // -- The view of the map
  engine::GeoPoint centre;
  float distance = 0;  // of the camera

  const std::vector<SpotRef>& spots() const { return spots_; }
  bool IsDone(const SpotRef& spot) const { return spot->GetAttributeCheckInCount(spotAttributeId) > 0; }
  // Sets the spots. If the rally came without a view, the map will show the spots near the player that aren't
  // done.
  void UpdateSpots(std::vector<SpotRef> spots, const field::SpotWork::Player& player = std::nullopt);
  // Replaces one of the spots by a newer record.
  void UpdateSpot(const SpotRef& spot);

  bool isExpired() const;
  bool isComplete() const { return checkinedSpotCount == requiredSpotCount; }
  bool inProgress() const { return checkinedSpotCount > 0 && !isComplete(); }
  float progress() const;             // 0 to 1
  std::string GetPeriodText() const;  // empty if the rally has no end

 private:
  std::vector<SpotRef> SpotsToShow(const field::SpotWork::Player& player) const;

  std::vector<SpotRef> spots_;
  bool hasOwnView_ = false;  // the rally came with a view
};
using StampRallyRef = std::shared_ptr<StampRallyWork>;

}  // namespace screens
