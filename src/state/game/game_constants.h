#pragma once

#include <cstdint>

namespace App::Work {

// What master data says of the rules and prices of the game, or the built-in values.
struct GameConstants {
  static GameConstants Load();

  std::int32_t circleRadiusExtra =
      1;  // the circle is larger by this factor once convenient functions are open
  std::int32_t circleExpansionRangeRate = 3;
  std::int32_t wowRangeRate = 5;
  std::int32_t appealSelectMax = 5;
  // Seconds, and walking points for each interval.
  std::int32_t wowRecoverTime = 43200, harvestNextTime = 10800;
  std::int32_t qmpRecoverInterval = 60, qmpRecoverAmount = 10;
  // Walk stones.
  std::int32_t circleExpansionWalkStone = 300, wowWalkStone = 10, qmpChargeWalkStone = 100,
               buy10NotesWalkStone = 200;
};

}  // namespace App::Work
