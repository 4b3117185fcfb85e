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
// The first time that it is known where the player is, the way begins there.
void BeginWalk(Call& call);

// Faster than anybody runs, and seen all the time.
bool IsRiding(Call& call);

}  // namespace server
