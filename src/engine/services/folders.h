#pragma once

#include <filesystem>
#include <string>

namespace engine {

// Where the app keeps what it writes. Everything in there is for the player's own eyes.
struct Folders {
  std::filesystem::path settings;  // preferences
  std::filesystem::path data;      // accounts and secrets
  std::filesystem::path state;     // logs, unsent records
  std::filesystem::path cache;     // may be deleted at any time
};

// The user's XDG folders for the app, or all below one folder where one is given. Makes them.
Folders FindFolders(const std::string& app, const std::filesystem::path& allIn = {});

}  // namespace engine
