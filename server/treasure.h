#pragma once

#include <map>
#include <string>

#include "server/call.h"

namespace server {

// The treasure box that stands on a block until it is painted; 0 for none. The same for every player, and
// only where nothing else stands.
int BoxOn(const Tables& tables, const std::string& id, const town::BlockFacts& block);

struct Treasure {
  std::map<int, int> items;  // how many of each
  int64_t stones = 0;
};

// Puts what the box on a block held into the player's bag. Null where there is none. With `unseen`, it goes
// there instead, and the result is null, too.
json OpenBox(Call& call, const std::string& id, const town::BlockFacts& block, bool is_walked,
             Treasure* unseen);

// For a player who hasn't seen the boxes: a present of each kind.
void SendTreasure(Call& call, const Treasure& treasure);

}  // namespace server
