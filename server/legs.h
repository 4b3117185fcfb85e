#pragma once

#include <cstdint>
#include <vector>

#include "server/town/ground.h"

namespace server {

// Where a device says that it was, and how wide the player's circle was then. Times in Unix seconds.
struct WayPoint {
  int64_t time = 0;
  town::Place place;
  double radius = 0;
};

inline constexpr double kApart = 80;  // metres between two places that surely are two

// A piece of a way. Where somebody rests, both ends are one.
struct Leg {
  enum Kind { Rest, Walk, Ride };
  Kind kind = Rest;
  bool isUnseen = false;  // no position tells what was in between
  bool isSure = true;     // whatever is still to come of the time around it
  int64_t reach = 0;      // seconds before and after, by which it was judged
  int64_t began = 0, ended = 0;
  town::Place from, to;
  double metres = 0, radius = 0;
};

// What a way was, as far as its positions tell: by the same rule for all devices, good or poor, with a
// position every second or every ten minutes. The points are sorted by time. `fastestRun`: metres a second.
std::vector<Leg> FindLegs(const std::vector<WayPoint>& points, double fastestRun);

// Whether somebody who went that way has come on a ride to where they are now.
bool ComesByRide(const std::vector<WayPoint>& untilNow, const WayPoint& here, double fastestRun);

}  // namespace server
