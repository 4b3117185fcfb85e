#include "engine/services/files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <spdlog/spdlog.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <fstream>
#include <iterator>
#include <mutex>
#include <set>

namespace engine {

namespace fs = std::filesystem;

namespace {

// An unset variable and, as the standard asks, a relative path count as nothing.
fs::path XdgFolder(const char* variable, const char* belowHome) {
  const char* set = std::getenv(variable);
  if (set != nullptr && fs::path(set).is_absolute()) return set;
  const char* home = std::getenv("HOME");
  return (home != nullptr && *home != '\0' ? fs::path(home) : fs::temp_directory_path()) / belowHome;
}

bool MakePrivate(const fs::path& folder) {
  std::error_code error;
  fs::create_directories(folder.parent_path(), error);
  return mkdir(folder.c_str(), 0700) == 0 || errno == EEXIST;
}

bool WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes.remove_prefix(static_cast<std::size_t>(written));
  }
  return true;
}

bool Replace(const fs::path& path, std::string_view bytes) {
  const fs::path beside = fmt::format("{}.new-{}", path.string(), getpid());
  const int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_CLOEXEC, 0600);
  if (file < 0) return false;
  bool whole = WriteAll(file, bytes) && fsync(file) == 0;
  int error = errno;
  close(file);
  if (whole && rename(beside.c_str(), path.c_str()) != 0) {
    whole = false;
    error = errno;
  }
  if (!whole) unlink(beside.c_str());
  errno = error;
  return whole;
}

}  // namespace

Folders FindFolders(const std::string& app, const fs::path& allIn) {
  Folders folders{allIn / "settings", allIn / "data", allIn / "state", allIn / "cache"};
  if (allIn.empty()) {
    folders = {
        XdgFolder("XDG_CONFIG_HOME", ".config") / app, XdgFolder("XDG_DATA_HOME", ".local/share") / app,
        XdgFolder("XDG_STATE_HOME", ".local/state") / app, XdgFolder("XDG_CACHE_HOME", ".cache") / app};
  }
  for (const fs::path& folder : {folders.settings, folders.data, folders.state, folders.cache}) {
    if (MakePrivate(folder)) continue;
    spdlog::error("can't make the folder {}: {}; the game keeps nothing", folder.string(),
                  std::strerror(errno));
    break;
  }
  return folders;
}

std::optional<std::string> ReadFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file || fs::is_directory(path)) return std::nullopt;
  std::string bytes(std::istreambuf_iterator<char>(file), {});
  if (file.bad()) return std::nullopt;
  return bytes;
}

bool WriteFile(const fs::path& path, std::string_view bytes) {
  static std::mutex mutex;
  static std::set<fs::path> failing;
  const bool written = Replace(path, bytes);
  const int error = errno;
  std::lock_guard lock(mutex);
  if (written) {
    failing.erase(path);
  } else if (failing.insert(path).second) {
    spdlog::error("can't save {}: {}; the game goes on without it", path.string(), std::strerror(error));
  }
  return written;
}

bool SetAside(const fs::path& path) {
  const fs::path aside = path.string() + ".unreadable";
  std::error_code error;
  fs::rename(path, aside, error);
  spdlog::error("{} can't be read and starts anew; the old file {}", path.string(),
                error ? "stays, and nothing will be saved" : "is kept as " + aside.filename().string());
  return !error;
}

}  // namespace engine
