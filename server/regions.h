#pragma once

#include <string>

#include "server/call.h"

namespace server {

// The painted share of each region, from quarters to the whole country.

int64_t PaintedIn(Call& call, const std::string& region);  // number of painted blocks
// Return the painted percentage of a region, rounded down, so that 100 means complete.
int64_t Percent(int64_t painted, const town::RegionFacts& region);
int64_t PercentOf(Call& call, const town::RegionFacts& region);
// Returns what the map shows for each region: its percentage, and the position of the painted parts.
json TellPercents(Call& call, const std::vector<std::string>& ids);

// Whether the region is complete and hasn't been reported yet. Returns true only once for each region, even
// if its blocks change later.
bool IsNewlyWhole(Call& call, const town::RegionFacts& region);
// Returns the largest region with the same blocks, so that a town with a single quarter is reported only
// once.
town::RegionFacts WithSameBlocks(const town::RegionFacts& region);

// Counts the painted blocks of all regions again if the regions have changed.
void CountRegions(Store& store, town::Town& town);

}  // namespace server
