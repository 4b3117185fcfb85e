#pragma once

#include "server/painting.h"

// Blocks that a player has passed while the game was closed. The first blocks of a day that were walked are
// painted immediately, and all of them while auto paint is running. The others are reserved until the player
// walks there again or buys a batch paint, and so are all blocks that were passed on a ride.
namespace server {

inline constexpr int kFreeOfDay = 100;

// Paints blocks that the player passed at `time`, as many as are free or paid for, and reserves the others.
// Returns the ids of the painted ones.
std::vector<std::string> PassBlocks(Call& call, Painting& painting, const std::vector<std::string>& ids,
                                    int64_t time, Touch touch);
std::vector<std::string> ReservedBlocks(Call& call);  // the ids, oldest first
bool IsReservedByWalk(Call& call, const std::string& id);

// Paints up to `most` reserved blocks after a purchase. The rest of the purchase applies to later walks.
// Returns what the purchase has yielded besides walk stones.
json PaintReserved(Call& call, int64_t most);

}  // namespace server
