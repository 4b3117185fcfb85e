#pragma once

#include <cstdint>
#include <vector>

#include "server/town/ground.h"

namespace server {

// A position from a device at a time in Unix seconds, with the radius of the player's circle at that time.
struct WayPoint {
  int64_t time = 0;
  town::Place place;
  double radius = 0;
};

inline constexpr double kApart = 80;  // metres between two places that are certainly different

// A part of a way. For a rest, both ends are the same place.
struct Leg {
  enum Kind { Rest, Walk, Ride };
  Kind kind = Rest;
  bool isUnseen = false;  // there are no positions between the ends
  bool isSure = true;     // final: further positions can't change the leg
  bool isClear = false;   // not final, but later positions will hardly make it shorter
  int64_t reach = 0;      // seconds before and after the leg in which further positions may change it
  int64_t began = 0, ended = 0;
  town::Place from, to;
  double metres = 0, radius = 0;
};

// Divides a way into walks, rests and rides. The rules are the same for all devices, good or poor, with a
// position every second or every ten minutes. The points are sorted by time. `fastestRun` is in metres per
// second.
std::vector<Leg> FindLegs(const std::vector<WayPoint>& points, double fastestRun);

// Whether the player has come to `here` by vehicle, judging by the positions until now.
bool ComesByRide(const std::vector<WayPoint>& untilNow, const WayPoint& here, double fastestRun);

}  // namespace server
