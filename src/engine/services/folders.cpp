#include "engine/services/folders.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

namespace engine {

namespace fs = std::filesystem;

namespace {

// Returns an XDG folder. A variable with a relative path counts as unset, as the standard requires.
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

void DemandAccess(const Folders& folders) {
  const auto demand = [&](const fs::path& path) {
    if (::access(path.c_str(), R_OK) == 0 || errno != EACCES) return;
    throw std::runtime_error(fmt::format(
        "You may not read {}, perhaps because it was copied with sudo. This makes the files yours:\n"
        "  sudo chown -R $(id -u) '{}' '{}' '{}' '{}'",
        path.string(), folders.settings.string(), folders.data.string(), folders.state.string(),
        folders.cache.string()));
  };
  for (const fs::path& folder : {folders.settings, folders.data, folders.state, folders.cache}) {
    demand(folder);
    std::error_code none;
    for (const auto& entry : fs::recursive_directory_iterator(folder, none)) demand(entry.path());
  }
}

}  // namespace engine
