#include "app/resources/bundle_cache.h"

#include <spdlog/spdlog.h>

#include <fstream>
#include <iterator>

#include "app/resources/asset_bundle.h"
#include "framework/text/sha256.h"

namespace Fwk::Core {

namespace fs = std::filesystem;

fs::path BundleCache::PathOf(std::string_view name) const { return folder_ / Sha256(name); }

std::optional<std::string> BundleCache::Read(std::string_view name, std::string_view hash) const {
  if (folder_.empty() || hash.empty()) return std::nullopt;
  std::ifstream file(PathOf(name), std::ios::binary);
  std::string bytes(std::istreambuf_iterator<char>(file), {});
  return AssetBundle::HashOf(bytes) == hash ? std::optional(std::move(bytes)) : std::nullopt;
}

// Doesn't wait for the disk: bundles come in hundreds, and the hash tells what a crash has cut off.
void BundleCache::Write(std::string_view name, std::string_view file) const {
  if (folder_.empty()) return;
  const fs::path path = PathOf(name), beside = path.string() + ".part";
  std::error_code error;
  fs::create_directories(folder_, error);
  std::ofstream out(beside, std::ios::binary);
  out << file;
  out.close();
  if (out) fs::rename(beside, path, error);
  if (!out || error) {
    spdlog::warn("bundle {} can't be kept", name);
    fs::remove(beside, error);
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

}  // namespace Fwk::Core
