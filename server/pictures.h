#pragma once

#include <string>

#include "server/tables.h"
#include "server/town/town.h"

namespace server {

// Returns a painted view of a spot as a JPEG file.
std::string SpotPicture(const std::string& id, town::Town& town);

// Returns a bundle of the game: a banner for an event or offer, in a bundle named like its path. Empty if
// there is no such bundle. "AssetBundles" is the list of all bundles.
std::string Bundle(const std::string& name, const Tables& tables);

}  // namespace server
