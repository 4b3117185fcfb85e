#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// All of a file; none when there is no such file or it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Replaces a file as a whole: whatever happens, it holds either the old bytes or the new ones. Others can't
// read it. A full disk or a locked folder gives one line in the log, and another only after it has worked
// again.
bool WriteFile(const std::filesystem::path& path, std::string_view bytes);

// Adds to the end of a file and keeps what is there, at less cost than a new file. Tells of failures alike.
// What is added at once is complete after a crash of the app, unless the disk was full.
bool AppendToFile(const std::filesystem::path& path, std::string_view bytes);

// Writes over the beginning of a file, at as little cost. For a few bytes, of which there are always as many.
bool Overwrite(const std::filesystem::path& path, std::string_view bytes);

// Renames a file that can't be understood, so that no save writes over what a person could still read. Says
// so in the log. False when the file had to stay.
bool SetAside(const std::filesystem::path& path);
// Where such a file lies now, once for each: for the player to know.
std::optional<std::filesystem::path> TakeSetAside();

}  // namespace engine
