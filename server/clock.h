#pragma once

#include <cstdint>

#include "server/store.h"

namespace server {

// An empty battery or another system may set the machine's clock wrong for a while, by hours or by years. By
// that nothing that a player has is over, and nothing waits for as long: when the clock has leapt since the
// store last heard of it, the times in the store go along. Called with every time that anything goes by.
void FollowClock(Store& store, int64_t now);

}  // namespace server
