#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <optional>

namespace engine {

// A folder that the game can't write to, because its disk is full or it is protected.
struct FullFolder {
  std::filesystem::path path;
  std::uintmax_t missing = 0;  // bytes; 0 if there is enough space
};

// FullFolders lists the folders that can't be written to. Code that fails to write a file reports its folder.
// The folder stays in the list until a test file fits, which is tried now and then. Main thread only.
struct FullFolders {
  // Returns true, and adds the folder, if it has no room for a file of that size and a reserve.
  static bool Report(const std::filesystem::path& folder, std::uintmax_t size = 0);
  static bool Has(const std::filesystem::path& folder);
  static std::optional<FullFolder> First();

  static inline std::chrono::milliseconds tryEvery{2000};
};

}  // namespace engine
