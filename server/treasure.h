#pragma once

#include <map>
#include <string>

#include "server/call.h"

namespace server {

// Returns the id of the treasure box on a block, which stays until the block is painted; 0 if there is none.
// Boxes are at the same places for all players, and only on blocks with homes.
int BoxOn(const Tables& tables, const std::string& id, const town::BlockFacts& block);

struct Treasure {
  int64_t boxes = 0;             // number of boxes that held this
  std::map<int, int64_t> items;  // number of each item
  int64_t tenths = 0;            // tenths of walk stones
};

// Puts the content of the box on a block into the player's bag, and returns the box's record, or null if
// there is no box. If `unseen` is set, the content is added to that instead, and the result is null. If the
// player hasn't walked there, the box contains only a tenth of the walk stones, because otherwise painting
// from afar would earn more than it costs.
json OpenBox(Call& call, const std::string& id, const town::BlockFacts& block, bool isWalked,
             Treasure* unseen);

// Sends the content of boxes that no reply has shown: one present for each kind of thing. Returns whether
// there was anything to send: parts of a walk stone are saved until they make a whole one.
bool SendTreasure(Call& call, const Treasure& treasure);

}  // namespace server
