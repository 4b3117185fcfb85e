#pragma once

#include <filesystem>
#include <vector>

namespace engine {

// The player's own pictures on this computer, PNG and JPEG files.
struct Pictures {
  std::filesystem::path folder;              // the desktop's folder for pictures
  std::vector<std::filesystem::path> files;  // from `folder` and the downloads, with subfolders; newest first
};
Pictures FindPictures();

}  // namespace engine
