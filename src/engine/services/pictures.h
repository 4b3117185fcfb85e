#pragma once

#include <filesystem>
#include <vector>

namespace engine {

// The player's own pictures on this computer, PNG and JPEG files.
struct Pictures {
  std::filesystem::path folder;              // where the desktop keeps them
  std::vector<std::filesystem::path> files;  // there, among the downloads, and below both; the newest first
};
Pictures FindPictures();

}  // namespace engine
