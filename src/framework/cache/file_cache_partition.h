#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "framework/cache/file_cache_database.h"

namespace framework {

// One directory of the file cache, owned by FileCache. Has an index if its files expire or their total size
// is limited.
class FileCachePartition {
 public:
  // Also removes what a killed process left behind: partly written files, and files missing from the index.
  FileCachePartition(std::string id, std::filesystem::path directory, std::uint64_t limitSize,
                     bool respectMaxAge);

  const std::string& Id() const { return id_; }
  std::filesystem::path PathOf(const std::string& name) const { return directory_ / name; }
  bool Has(const std::string& name);
  void Add(const std::filesystem::path& path, FileCacheDatabase::Time expire);
  void Touch(const std::filesystem::path& path);
  void Remove(const std::filesystem::path& path);
  void Clear();
  void CloseIndex();

 private:
  void RemoveLeftovers();

  std::string id_;
  std::filesystem::path directory_;
  std::unique_ptr<FileCacheDatabase> cacheDb_;
};

}  // namespace framework
