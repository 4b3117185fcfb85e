#pragma once

#include <cstdint>
#include <vector>

#include "server/call.h"
#include "server/legs.h"

namespace server {

// The table of ways: the positions of each player, as the open game and other devices have reported them.

// Returns positions in the order of their times, from `begin` on and before `end`.
std::vector<WayPoint> ReadWay(Call& call, bool isOpen, int64_t begin, int64_t end);

// Stores positions. Returns the times of those that are new, in their order.
std::vector<int64_t> KeepWay(Call& call, bool isOpen, std::vector<WayPoint> points);

}  // namespace server
