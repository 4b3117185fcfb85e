#pragma once

#include <string>

#include "server/call.h"

namespace server {

// The treasure box that stands on a block until it is painted; 0 for none. The same for every player, and
// only where nothing else stands.
int BoxOn(const Tables& tables, const std::string& id, const town::BlockFacts& block);

// Puts what the box on a block held into the player's bag. Null where there is none. A player who isn't
// told of the block gets presents instead, and it is null, too.
json OpenBox(Call& call, const std::string& id, const town::BlockFacts& block, bool is_told);

}  // namespace server
