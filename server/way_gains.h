#pragma once

#include <string>
#include <vector>

#include "server/call.h"
#include "server/legs.h"

namespace server {

// A position that the game tells of: its own, with the game open, or one of a device that was with the player
// while it was closed.
struct ToldPoint {
  WayPoint point;
  bool isOpen = false;
};

// What the way has brought beyond what was told before.
struct Gain {
  std::vector<std::string> painted;  // blocks
  json bonuses = json::array();      // for areas that are complete now
  int64_t metres = 0;                // once all of it is sure
};

// All that is told of a player is one way. What it brings follows from its points alone: so they may come at
// once, days later, again, in parts and in any order.
Gain TellWay(Call& call, const std::vector<ToldPoint>& points);

// Counts what waited for more to come: the ends of what was told, and the ways in its gaps.
Gain SettleWays(Call& call);

// What was walked on a day in all: as far as it is more than before, it brings walking points. It is never
// taken back.
void CreditMetres(Call& call, int64_t day, int64_t metres);
int64_t WalkedToday(Call& call);

// How the player went in the last minute, as far as it was told.
struct Speed {
  double metresASecond = 0;
  bool isRide = false;
};
Speed SpeedOf(Call& call);

// Whether the player has come on a ride to where the call is from.
bool ComesByRide(Call& call);

}  // namespace server
