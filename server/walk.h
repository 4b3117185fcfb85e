#pragma once

#include "server/call.h"

namespace server {

// From where the player was last, as far as nobody could have driven it.
struct Stretch {
  double speed = 0;  // metres a second
  bool is_walked = true;
  int64_t metres = 0, points = 0;
};
Stretch StretchTo(Call& call, const town::Place& place, int64_t time);
// Counts it, which brings walking points.
Stretch WalkTo(Call& call, const town::Place& place, int64_t time);

// What the game tells of an earlier time comes point by point, and perhaps again, also from another device:
// only the first record of a moment counts.
bool IsToldFirst(Call& call, int64_t time);
// Metres that nothing has told of before.
int64_t WalkLate(Call& call, const town::Place& place, int64_t time);

// The way counts from there.
void BeginAt(Call& call, const town::Place& place, int64_t time);

// Whether the player comes there faster than anybody runs. Asked for one place of a way after the other.
bool IsRide(const Call& call, Pace& pace, const town::Place& place, int64_t time);

}  // namespace server
