#pragma once

#include <string>
#include <vector>

#include "server/call.h"
#include "server/way.h"

namespace server {

// A position that the game tells of: its own, with the game open, or one of a device that was with the player
// while it was closed.
struct ToldPoint {
  WayPoint point;
  bool is_open = false;
};

// What the way has brought beyond what was told before.
struct Gain {
  std::vector<std::string> painted;  // blocks
  json bonuses = json::array();      // for areas that are complete now
  int64_t metres = 0;
};

// All that is told of a player is one way. What it brings follows from its points alone: so they may come at
// once, days later, again, in parts and in any order.
Gain TellWay(Call& call, const std::vector<ToldPoint>& points);

// Counts what waited for more to come: the ends of what was told, and the ways in its gaps. Answers what
// this has painted, without the metres.
Gain SettleWays(Call& call);

// What was walked on a day in all, in metres: as far as it is more than before, it brings walking points. It
// is never taken back.
void Credit(Call& call, int64_t day, int64_t metres);
int64_t WalkedToday(Call& call);

// How the player went in the last minute, as far as it was told.
struct Speed {
  double metres = 0;  // a second
  bool is_walk = true;
};
Speed SpeedOf(Call& call);

// Whether the player comes there faster than anybody runs. Asked for one place of a way after the other.
bool IsRide(const Call& call, Pace& pace, const town::Place& place, int64_t time);

}  // namespace server
