#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <optional>

namespace engine {

// A folder that takes no more files: its disk is full, or closed to the game.
struct FullFolder {
  std::filesystem::path path;
  std::uintmax_t missing = 0;  // bytes; 0: there would be room
};

// All of them. Whoever fails to write reports the folder; it counts as full until it has taken a file again,
// which is tried now and then. Main thread only.
struct FullFolders {
  // True where there is no room for a file of that size, and some more.
  static bool Report(const std::filesystem::path& folder, std::uintmax_t size = 0);
  static bool Has(const std::filesystem::path& folder);
  static std::optional<FullFolder> First();

  static inline std::chrono::milliseconds tryEvery{2000};
};

}  // namespace engine
