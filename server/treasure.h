#pragma once

#include <string>

#include "server/call.h"

namespace server {

// The treasure box that stands on a block until it is painted; 0 for none. The same for every player, and
// only where nothing else stands.
int BoxOn(const Tables& tables, const std::string& id, const town::BlockFacts& block);

// Puts what the box on a block held into the player's bag. Null where there is none.
json OpenBox(Call& call, const std::string& id, const town::BlockFacts& block);

}  // namespace server
