/*
 * Keeps the downloaded packs in one folder per version and tracks which of them are bound for
 * reading. Binding goes by path, and the id that comes back is kept until UnbindAll needs it.
 * Checking a pack means opening it.
 */
#include "app/sound/pack_files.h"

#include <spdlog/spdlog.h>

#include <algorithm>

#include "engine/audio/archive.h"
#include "engine/files/part_file.h"
#include "engine/services/services.h"

namespace app::SoundPack {

namespace fs = std::filesystem;

namespace {

// Loose files stay. If the install folder doesn't exist yet, the error code makes the loop run
// zero times instead of throwing.
void DeleteFoldersBut(std::string_view name) {
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(FileSystemManager::installTargetPath(), error)) {
    if (entry.is_directory() && entry.path().filename() != name) fs::remove_all(entry, error);
  }
}

}  // namespace

void Binder::Bind(const fs::path& targetPath) {
  if (!IsBinding(targetPath)) packs_.push_back({targetPath, packBinder_.BindArchive(targetPath)});
}

void Binder::UnbindAll() {
  for (const BindInfo& info : packs_) packBinder_.Unbind(info.bindId);
  packs_.clear();
}

bool Binder::IsBinding(const fs::path& targetPath) const {
  return std::ranges::find(packs_, targetPath, &BindInfo::bindPath) != packs_.end();
}

fs::path FileSystemManager::installTargetPath() {
  return engine::Services::Current().folders.cache / "SoundPacks";
}

fs::path FileSystemManager::GenerateInstallPath(std::string_view version, std::string_view relativePath) {
  return installTargetPath() / version / relativePath;
}

void FileSystemManager::ClearOldCache(std::string_view currentVersion) {
  // An empty version would match no folder, and all packs would be deleted.
  if (currentVersion.empty()) return;
  DeleteFoldersBut(currentVersion);
  engine::PartFile::ClearOld(installTargetPath() / currentVersion);
}

void FileSystemManager::ClearCache() { DeleteFoldersBut(""); }

bool FileSystemManager::CheckPack(const fs::path& path) {
  try {
    // The constructor throws if the file can't be opened as an archive; the object itself isn't
    // needed.
    engine::Archive pack(path);
    return true;
  } catch (const std::exception& e) {
    spdlog::warn("sound pack {} {}", path.string(), e.what());
    std::error_code error;
    fs::remove(path, error);
    return false;
  }
}

}  // namespace app::SoundPack
