#pragma once

#include <string>

#include "server/tables.h"
#include "server/town/town.h"

namespace server {

// A painted view of a spot, as a JPEG file.
std::string SpotPicture(const std::string& id, town::Town& town);

// What the game loads by bundle: the banners of events and offers, each in a bundle named like its path.
// Empty for a bundle that isn't there. "AssetBundles" is the list of all.
std::string Bundle(const std::string& name, const Tables& tables);

}  // namespace server
