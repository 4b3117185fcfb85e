#pragma once

#include <cstdint>

namespace masterdata {
class Database;
}

namespace state {

// What master data says of the rules and prices of the game, or the built-in values.
struct GameConstants {
  static GameConstants Load(const masterdata::Database& tables);

  std::int32_t circleRadiusExtra = 0;  // the circle grows by so many of itself with convenient functions
  std::int32_t circleExpansionRangeRate = 0, rangePaintRate = 0, appealSelectMax = 0, itemBoxLimit = 0;
  std::int32_t circleExpansionMinutes = 0;
  // Seconds, and walking points for each interval.
  std::int32_t rangePaintRecoverTime = 0, harvestNextTime = 0, visitExpireTime = 0,
               walkingPointsRecoverInterval = 0, walkingPointsRecoverAmount = 0;
  // Walk stones.
  std::int32_t circleExpansionWalkStone = 300, rangePaintWalkStone = 10, walkingPointsChargeWalkStone = 100,
               buy10NotesWalkStone = 200;
};

}  // namespace state
