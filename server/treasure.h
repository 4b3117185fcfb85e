#pragma once

#include <map>
#include <string>

#include "server/call.h"

namespace server {

// The treasure box that stands on a block until it is painted; 0 for none. The same for every player, and
// only where nothing else stands.
int BoxOn(const Tables& tables, const std::string& id, const town::BlockFacts& block);

struct Treasure {
  std::map<int, int64_t> items;  // how many of each
  int64_t tenths = 0;            // of walk stones
};

// Puts what the box on a block held into the player's bag. Null where there is none. With `unseen`, it goes
// there instead, and the result is null, too. Where no feet have been, there is a tenth of the stones, also
// of those for what the bag has no room for: else they would pay for the way there.
json OpenBox(Call& call, const std::string& id, const town::BlockFacts& block, bool isWalked,
             Treasure* unseen);

// Sends what boxes held to a player who hasn't seen them: a present of each kind.
void SendTreasure(Call& call, const Treasure& treasure);

}  // namespace server
