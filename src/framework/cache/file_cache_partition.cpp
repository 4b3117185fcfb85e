/*
 * Manages the files of one directory and keeps them in step with an optional index. Without an
 * index, a file is valid as long as it exists; with one, it also needs a row that the index
 * accepts. Add enters a file that is already written and carries out the evictions the index asks
 * for.
 */
#include "framework/cache/file_cache_partition.h"

#include <spdlog/spdlog.h>

#include "engine/files/part_file.h"

namespace framework {
namespace fs = std::filesystem;

FileCachePartition::FileCachePartition(std::string id, fs::path directory, std::uint64_t limitSize,
                                       bool respectMaxAge)
    : id_(std::move(id)), directory_(std::move(directory)) {
  std::error_code error;
  if (limitSize != 0 || respectMaxAge) {
    fs::create_directories(directory_, error);
    if (error) spdlog::warn("can't create the cache directory {}: {}", directory_.string(), error.message());
    cacheDb_ = std::make_unique<FileCacheDatabase>(directory_, limitSize, respectMaxAge);
  }
  if (fs::exists(directory_, error) && !fs::is_empty(directory_, error)) RemoveLeftovers();
}

void FileCachePartition::RemoveLeftovers() {
  const auto indexed = cacheDb_ != nullptr ? cacheDb_->Keys() : std::unordered_set<std::string>();
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(directory_, error)) {
    const std::string name = entry.path().filename();
    // The index lies in the same directory and is spared because its file names don't have the key
    // length of 64. An index that can't be read yields no keys, so all files of that length go.
    const bool unknown =
        cacheDb_ != nullptr && name.size() == FileCacheDatabase::kKeyLength && !indexed.contains(name);
    if (unknown || name.ends_with(engine::PartFile::kSuffix)) fs::remove(entry.path(), error);
  }
}

bool FileCachePartition::Has(const std::string& name) {
  if (cacheDb_ != nullptr && cacheDb_->Expired(name)) return false;
  std::error_code ignored;
  return fs::exists(PathOf(name), ignored);
}

void FileCachePartition::Add(const fs::path& path, FileCacheDatabase::Time expire) {
  // Throws if the file doesn't exist, even for a partition without an index.
  const std::uint64_t size = fs::file_size(path);
  if (cacheDb_ == nullptr) return;
  const std::vector<std::string> evicted = cacheDb_->CreateEntry(path, size, expire);
  for (const std::string& name : evicted) {
    std::error_code ignored;
    // Files go before rows. If the process ends in between, Has still turns the rows down, because
    // it looks for the file as well.
    fs::remove(PathOf(name), ignored);
  }
  cacheDb_->RemoveEntries(evicted);
}

void FileCachePartition::Touch(const fs::path& path) {
  if (cacheDb_ != nullptr) cacheDb_->UpdateLastAccess(path);
}

void FileCachePartition::Remove(const fs::path& path) {
  if (cacheDb_ != nullptr) cacheDb_->RemoveEntry(path);
  std::error_code error;
  fs::remove(path, error);
  if (error) spdlog::warn("can't remove {}: {}", path.string(), error.message());
}

void FileCachePartition::Clear() {
  // The database lies in the directory that is about to be deleted.
  CloseIndex();
  std::error_code error;
  fs::remove_all(directory_, error);
  if (error) spdlog::warn("can't clear {}: {}", directory_.string(), error.message());
}

void FileCachePartition::CloseIndex() {
  if (cacheDb_ != nullptr) cacheDb_->Close();
}

}  // namespace framework
