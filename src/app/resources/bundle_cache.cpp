#include "app/resources/bundle_cache.h"

#include <spdlog/spdlog.h>

#include <system_error>

#include "app/resources/asset_bundle.h"
#include "engine/files/files.h"
#include "engine/files/part_file.h"
#include "framework/text/sha256.h"

namespace app {

namespace fs = std::filesystem;

BundleCache::BundleCache(fs::path folder) : folder_(std::move(folder)) {
  engine::PartFile::ClearOld(folder_);
}

fs::path BundleCache::PathOf(std::string_view name) const { return folder_ / framework::Sha256(name); }

std::optional<std::string> BundleCache::Read(std::string_view name, std::string_view hash) const {
  if (folder_.empty() || hash.empty()) return std::nullopt;
  auto bytes = engine::ReadFile(PathOf(name));
  return bytes && AssetBundle::HashOf(*bytes) == hash ? std::move(bytes) : std::nullopt;
}

bool BundleCache::Has(std::string_view name) const {
  std::error_code none;
  return !folder_.empty() && fs::exists(PathOf(name), none);
}

// Writes the file without waiting for the disk, because there are hundreds of bundles. If a crash truncates a
// file, its hash no longer matches.
void BundleCache::Write(std::string_view name, std::string_view file) const {
  if (folder_.empty()) return;
  try {
    engine::PartFile part(PathOf(name));
    part.Write(file);
    part.Commit(false);
  } catch (const std::system_error& e) {
    spdlog::warn("bundle {} can't be kept: {}", name, e.what());
  }
}

void BundleCache::Remove(std::string_view name) const {
  std::error_code none;
  if (!folder_.empty()) fs::remove(PathOf(name), none);
}

void BundleCache::Clear() const {
  std::error_code error;
  if (!folder_.empty()) fs::remove_all(folder_, error);
  if (error) spdlog::warn("the bundles can't be deleted: {}", error.message());
}

}  // namespace app
