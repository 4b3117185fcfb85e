#pragma once

#include <string>
#include <vector>

#include "server/call.h"
#include "server/legs.h"

namespace server {

// A reported position. It comes from the open game, or from a device that was with the player while the game
// was closed.
struct ToldPoint {
  WayPoint point;
  bool isOpen = false;
};

// What the player gets for newly reported positions.
struct Gain {
  std::vector<std::string> painted;  // ids of blocks
  json bonuses = json::array();      // bonuses for areas that are complete now
  int64_t boxes = 0;                 // opened boxes whose content has arrived as presents
  int64_t metres = 0;                // may be taken back by later positions: then it is less than 0
};

// Adds positions to the player's way, and returns what the player gets for them. The total is the same if
// positions arrive together, days later, repeatedly, in parts or in another order. `isAll`: the game has no
// others, so that what had to wait for them counts, too.
Gain TellWay(Call& call, const std::vector<ToldPoint>& points, bool isAll);

// Counts the parts of ways that had to wait for further positions: their ends, and gaps without positions.
Gain SettleWays(Call& call);

// Credits the total distance that the player has walked on a day. If it is longer than before, the difference
// brings walking points. Nothing is ever taken back.
void CreditMetres(Call& call, int64_t day, int64_t metres);
int64_t WalkedToday(Call& call);

// The player's speed in the last minute, as far as there are positions.
struct Speed {
  double metresASecond = 0;
  bool isRide = false;
};
Speed SpeedOf(Call& call);

// Whether the player has come by vehicle to the place from which the call was made.
bool ComesByRide(Call& call);

}  // namespace server
