#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Returns the contents of a file, or nullopt if it doesn't exist or can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Replaces a file as a whole: even after a crash, it holds either the old bytes or the new ones. Other users
// can't read it. A failure, such as a full disk, is logged once, and not again until a write has succeeded.
bool WriteFile(const std::filesystem::path& path, std::string_view bytes);

// Appends to a file, which costs less than replacing it. Failures are logged as for WriteFile. If the app
// crashes, no call leaves only a part of its bytes in the file, unless the disk was full.
bool AppendToFile(const std::filesystem::path& path, std::string_view bytes);

// Overwrites the beginning of a file, which costs as little as appending. It is only for a few bytes whose
// number never changes.
bool Overwrite(const std::filesystem::path& path, std::string_view bytes);

// Renames a file that can't be parsed, so that the next save doesn't overwrite data that could still be
// repaired by hand. Logs this. Returns false if the file couldn't be renamed.
bool SetAside(const std::filesystem::path& path);
// Returns the new path of a file that SetAside has renamed, once for each file, so that the player can be
// told.
std::optional<std::filesystem::path> TakeSetAside();

}  // namespace engine
