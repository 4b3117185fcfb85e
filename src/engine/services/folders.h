#pragma once

#include <filesystem>
#include <string>

namespace engine {

// The folders that the app writes to. Only the player has access to them.
struct Folders {
  std::filesystem::path settings;  // preferences
  std::filesystem::path data;      // accounts and secrets
  std::filesystem::path state;     // logs, unsent records
  std::filesystem::path cache;     // may be deleted at any time
};

// Returns the user's XDG folders for the app, or folders below `allIn` if that is given. Creates them if they
// don't exist.
Folders FindFolders(const std::string& app, const std::filesystem::path& allIn = {});

// Throws an error that tells what to do if the player may not read some of the app's files. They would count
// as missing, and be overwritten.
void DemandAccess(const Folders& folders);

}  // namespace engine
