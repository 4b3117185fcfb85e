#pragma once

#include <string>

#include "server/call.h"

namespace server {

// What a player has painted of the regions of the country, from the quarter up.

int64_t PaintedIn(Call& call, const std::string& region);  // blocks
// Rounded down: 100 means all.
int64_t Percent(int64_t painted, const town::RegionFacts& region);
int64_t PercentOf(Call& call, const town::RegionFacts& region);
// What the map shows of each region: its percentage, and where in it that lies.
json TellPercents(Call& call, const std::vector<std::string>& ids);

// True once for each region that is whole, however its blocks may change later.
bool IsNewlyWhole(Call& call, const town::RegionFacts& region);
// The largest region with the same blocks: a town may be a single quarter, and is told of only once.
town::RegionFacts WithSameBlocks(const town::RegionFacts& region);

// What was painted in each region follows from the blocks. It is counted anew when regions have changed.
void CountRegions(Store& store, town::Town& town);

}  // namespace server
