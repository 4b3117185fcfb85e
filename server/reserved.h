#pragma once

#include "server/painting.h"

// Blocks that a player passed while the game was closed. The first that were walked on a day are painted at
// once, and all while auto paint runs; the others are reserved, until the player walks there again or buys a
// batch paint. So are all that were passed on a ride.
namespace server {

inline constexpr int kFreeOfDay = 100;

// Paints blocks that the player passed at that time, as far as it is free or paid for; the others wait for a
// purchase. Gives the ids of the painted ones.
std::vector<std::string> PassBlocks(Call& call, Painting& painting, const std::vector<std::string>& ids,
                                    int64_t time, Touch touch);
std::vector<std::string> ReservedBlocks(Call& call);  // oldest first
bool IsReservedByWalk(Call& call, const std::string& id);

// Paints so many blocks, as paid for. What isn't there to paint yet is kept for later walks. The result tells
// what the purchase brings besides stones.
json PaintReserved(Call& call, int64_t most);

}  // namespace server
