#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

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

std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Replaces a file as a whole: whatever happens, it holds either the old bytes or the new ones. A full disk or
// a locked folder gives one line in the log, and another only after it has worked again.
bool WriteFile(const std::filesystem::path& path, std::string_view bytes);

// Renames a file that can't be understood, so that no save writes over what a person could still read. Says
// so in the log. False when the file had to stay.
bool SetAside(const std::filesystem::path& path);

}  // namespace engine
