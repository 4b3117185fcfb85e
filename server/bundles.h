#pragma once

#include <string>

namespace server {

// An asset bundle of this project: a JSON list of the game's resources that belong together. Each holds the
// one that it is named after. "AssetBundles" is the manifest: the effects that the game fetches at its start,
// with the first 128 bits of each file's SHA-256.
std::string BundleFile(const std::string& name);

}  // namespace server
