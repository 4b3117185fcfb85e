#pragma once

#include <cstdint>

namespace masterdata {
class Database;
}

namespace state {

// The rules and prices of the game, from the master data or, if it lacks them, with built-in values.
struct GameConstants {
  static GameConstants Load(const masterdata::Database& tables);

  std::int32_t circleRadiusExtra = 0;  // convenient functions widen the circle by this multiple of its radius
  std::int32_t circleExpansionRangeRate = 0, rangePaintRate = 0, appealSelectMax = 0, itemBoxLimit = 0;
  std::int32_t circleExpansionMinutes = 0;
  // Times in seconds, and the walking points gained in each interval.
  std::int32_t rangePaintRecoverTime = 0, harvestNextTime = 0, visitExpireTime = 0,
               walkingPointsRecoverInterval = 0, walkingPointsRecoverAmount = 0;
  // Prices in walk stones.
  std::int32_t circleExpansionWalkStone = 300, rangePaintWalkStone = 10, walkingPointsChargeWalkStone = 100,
               buy10NotesWalkStone = 200;
};

}  // namespace state
