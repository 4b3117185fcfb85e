#pragma once

#include "server/painting.h"

// Blocks that a player has passed on a ride while the game was closed. Without auto paint, they are reserved
// until the player walks there or buys a batch paint.
namespace server {

// Applies a touch to blocks that the player passed at `time` with the game closed. Reserves those that aren't
// painted by it. Returns the ids of the painted ones.
std::vector<std::string> PassBlocks(Call& call, Painting& painting, const std::vector<std::string>& ids,
                                    int64_t time, Touch touch);
std::vector<std::string> ReservedBlocks(Call& call, RecordKind kind = kinds::kReservedRide);  // oldest first
int64_t CountReserved(Call& call, int64_t most = -1);  // stops counting at `most`
void PaintWalked(Call& call);  // earlier versions also reserved blocks that were walked

// Paints up to `most` reserved blocks after a purchase. The rest of the purchase applies to later rides.
// Returns what the purchase has yielded besides walk stones.
json PaintReserved(Call& call, int64_t most);

}  // namespace server
