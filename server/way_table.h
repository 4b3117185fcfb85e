#pragma once

#include <cstdint>
#include <vector>

#include "server/call.h"
#include "server/legs.h"

namespace server {

// The table of ways: where each player was, as the open game and other devices have told.

// Positions in the order of their times, from `begin` until before `end`.
std::vector<WayPoint> ReadWay(Call& call, bool isOpen, int64_t begin, int64_t end);

// Keeps positions. Answers the times of those that nobody has told of before, in their order.
std::vector<int64_t> KeepWay(Call& call, bool isOpen, std::vector<WayPoint> points);

}  // namespace server
