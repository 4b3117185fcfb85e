#include "framework/cache/file_cache_partition.h"

#include <spdlog/spdlog.h>

#include "engine/files/part_file.h"

namespace framework {
namespace fs = std::filesystem;

FileCachePartition::FileCachePartition(std::string id, fs::path directory, std::uint64_t limitSize,
                                       bool respectMaxAge)
    : mId(std::move(id)), mDirectory(std::move(directory)) {
  std::error_code error;
  if (limitSize != 0 || respectMaxAge) {
    fs::create_directories(mDirectory, error);
    if (error) spdlog::warn("can't create the cache directory {}: {}", mDirectory.string(), error.message());
    mCacheDB = std::make_unique<FileCacheDatabase>(mDirectory, limitSize, respectMaxAge);
  }
  if (fs::exists(mDirectory, error) && !fs::is_empty(mDirectory, error)) RemoveLeftovers();
}

void FileCachePartition::RemoveLeftovers() {
  const auto indexed = mCacheDB != nullptr ? mCacheDB->Keys() : std::unordered_set<std::string>();
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(mDirectory, error)) {
    const std::string name = entry.path().filename();
    const bool unknown =
        mCacheDB != nullptr && name.size() == FileCacheDatabase::EntryKeyLength && !indexed.contains(name);
    if (unknown || name.ends_with(engine::PartFile::kSuffix)) fs::remove(entry.path(), error);
  }
}

bool FileCachePartition::Has(const std::string& name) {
  if (mCacheDB != nullptr && mCacheDB->Expired(name)) return false;
  std::error_code ignored;
  return fs::exists(PathOf(name), ignored);
}

void FileCachePartition::Add(const fs::path& path, FileCacheDatabase::Time expire) {
  const std::uint64_t size = fs::file_size(path);
  if (mCacheDB == nullptr) return;
  const std::vector<std::string> evicted = mCacheDB->CreateEntry(path, size, expire);
  for (const std::string& name : evicted) {
    std::error_code ignored;
    fs::remove(PathOf(name), ignored);
  }
  mCacheDB->RemoveEntries(evicted);
}

void FileCachePartition::Touch(const fs::path& path) {
  if (mCacheDB != nullptr) mCacheDB->UpdateLastAccess(path);
}

void FileCachePartition::Remove(const fs::path& path) {
  if (mCacheDB != nullptr) mCacheDB->RemoveEntry(path);
  std::error_code error;
  fs::remove(path, error);
  if (error) spdlog::warn("can't remove {}: {}", path.string(), error.message());
}

void FileCachePartition::Clear() {
  CloseIndex();
  std::error_code error;
  fs::remove_all(mDirectory, error);
  if (error) spdlog::warn("can't clear {}: {}", mDirectory.string(), error.message());
}

void FileCachePartition::CloseIndex() {
  if (mCacheDB != nullptr) mCacheDB->Close();
}

}  // namespace framework
