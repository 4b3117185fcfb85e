#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/binder.h"

// The downloaded sound packs on this device.
namespace app::SoundPack {

// The packs that sounds are read from at the moment.
class Binder {
 public:
  // Once for each pack. A pack that can't be read is bound, too, and gives nothing.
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

// Packs lie in one folder for each version of the sounds.
struct FileSystemManager {
  static std::filesystem::path installTargetPath();
  static std::filesystem::path GenerateInstallPath(std::string_view version, std::string_view relativePath);

  // Packs of all other versions, and what was never finished of this one.
  static void ClearOldCache(std::string_view currentVersion);
  static void ClearCache();

  // False for a file that is no pack, such as the page of a hotspot; it is then deleted.
  static bool CheckPack(const std::filesystem::path& path);
};

}  // namespace app::SoundPack
