#pragma once

#include "server/store.h"

namespace server {

// The ranks of a world's players once took less experience. Moves that of each player, once: all keep their
// rank and their way to the next one.
void MoveToLadder(Store& store);

}  // namespace server
