#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/binder.h"

// The sound packs that were downloaded to this device.
namespace app::SoundPack {

// The packs from which sounds are currently read.
class Binder {
 public:
  // Adds a pack, if it isn't there yet. An unreadable pack counts as bound, but has no files.
  void Bind(const std::filesystem::path& targetPath);
  void UnbindAll();
  bool IsBinding(const std::filesystem::path& targetPath) const;

  const engine::Binder& packBinder() const { return packBinder_; }

 private:
  struct BindInfo {
    std::filesystem::path bindPath;
    engine::Binder::Id bindId;
  };
  std::vector<BindInfo> packs_;
  engine::Binder packBinder_;
};

// Manages the folders of the packs: there is one for each version of the sounds.
struct FileSystemManager {
  static std::filesystem::path installTargetPath();
  static std::filesystem::path GenerateInstallPath(std::string_view version, std::string_view relativePath);

  // Deletes the packs of all other versions, and incomplete files of this one.
  static void ClearOldCache(std::string_view currentVersion);
  static void ClearCache();

  // Returns whether the file is a pack, and deletes it if not: it may be the login page of a hotspot.
  static bool CheckPack(const std::filesystem::path& path);
};

}  // namespace app::SoundPack
