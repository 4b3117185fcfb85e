#include "framework/cache/file_cache.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <iterator>
#include <stdexcept>

#include "engine/files/files.h"
#include "engine/files/part_file.h"
#include "framework/cache/file_cache_partition.h"

namespace framework {
namespace {

struct PartitionEntry {
  std::function<bool(std::string_view)> matcher;
  std::unique_ptr<FileCachePartition> partition;
};

FileCache::Location place;
std::vector<PartitionEntry> partitions;
std::unique_ptr<FileCachePartition> rescuePartition;

FileCachePartition& FindPartition(std::string_view url) {
  if (rescuePartition == nullptr) throw std::logic_error("the file cache isn't initialised");
  for (const PartitionEntry& entry : partitions) {
    if (entry.matcher(url)) return *entry.partition;
  }
  return *rescuePartition;
}

// Returns the file name for a URL: its HMAC-SHA256 as hexadecimal text.
std::string NameOf(std::string_view url) {
  unsigned char hash[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  const std::string& key = place.key;
  HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()),
       reinterpret_cast<const unsigned char*>(url.data()), url.size(), hash, &size);
  return fmt::format("{:02x}", fmt::join(hash, hash + size, ""));
}

}  // namespace

void FileCache::SetLocation(Location location) { place = std::move(location); }

std::filesystem::path FileCache::CacheDirectoryRoot() {
  if (place.directory.empty()) throw std::logic_error("the file cache has no place");
  return place.directory / "cache";
}

void FileCache::Initialize(Settings settings) {
  if (rescuePartition != nullptr) return;
  const auto make = [](const std::string& id, std::uint64_t limitSize, bool respectMaxAge) {
    return std::make_unique<FileCachePartition>(id, CacheDirectoryRoot() / id, limitSize, respectMaxAge);
  };
  partitions.clear();
  for (auto& [id, config] : settings) {
    partitions.push_back({std::move(config.matcher), make(id, config.limitSize, config.respectMaxAge)});
  }
  rescuePartition = make("rescue", kNoLimit, false);
}

void FileCache::Finalize() {
  partitions.clear();
  rescuePartition = nullptr;
}

bool FileCache::HasCache(const std::string& url) { return FindPartition(url).Has(NameOf(url)); }

std::filesystem::path FileCache::GetCacheFilePath(const std::string& url) {
  return FindPartition(url).PathOf(NameOf(url));
}

std::string FileCache::GetCacheURL(const std::string& url) {
  return "file://" + GetCacheFilePath(url).string();
}

void FileCache::AddCacheDBEntry(const std::string& url, const std::filesystem::path& path, Time expire) {
  FindPartition(url).Add(path, expire);
}

void FileCache::CreateCache(const std::string& url, std::string_view bytes, Time expire) {
  const std::filesystem::path path = GetCacheFilePath(url);
  engine::PartFile file(path);
  file.Write(bytes);
  file.Commit();
  AddCacheDBEntry(url, path, expire);
}

std::optional<std::string> FileCache::GetCache(const std::string& url) {
  if (!HasCache(url)) return std::nullopt;
  const std::filesystem::path path = GetCacheFilePath(url);
  auto bytes = engine::ReadFile(path);
  if (bytes) FindPartition(url).Touch(path);
  return bytes;
}

void FileCache::RemoveCacheByFilepath(const std::string& url, const std::filesystem::path& path) {
  FindPartition(url).Remove(path);
}

void FileCache::ClearCacheByPartitionId(std::string_view id) {
  for (const PartitionEntry& entry : partitions) {
    if (entry.partition->Id() == id) entry.partition->Clear();
  }
}

void FileCache::ClearCacheAll() {
  for (const PartitionEntry& entry : partitions) entry.partition->CloseIndex();
  std::error_code ignored;
  std::filesystem::remove_all(CacheDirectoryRoot(), ignored);
}

}  // namespace framework
