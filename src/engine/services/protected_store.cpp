#include "engine/services/protected_store.h"

#include <sys/stat.h>

namespace engine {

namespace {

// Returns the file for secrets. Restricts access to it and its folder, even if they were created, or restored
// from a copy, with wider rights.
std::filesystem::path Locked(const std::filesystem::path& folder) {
  const std::filesystem::path file = folder / "secrets.json";
  std::error_code error;
  std::filesystem::create_directories(folder.parent_path(), error);
  mkdir(folder.c_str(), 0700);
  chmod(folder.c_str(), 0700);
  chmod(file.c_str(), 0600);
  return file;
}

}  // namespace

FileProtectedStore::FileProtectedStore(const std::filesystem::path& folder) : secrets_(Locked(folder)) {}

bool FileProtectedStore::Set(std::string_view key, std::string secret) {
  secrets_.Set(key, std::move(secret));
  return secrets_.Flush();
}

bool FileProtectedStore::Delete(std::string_view key) {
  secrets_.Delete(key);
  return secrets_.Flush();
}

}  // namespace engine
