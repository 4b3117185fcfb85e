#include "engine/services/pictures.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <set>
#include <string>

#include "engine/files/files.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

constexpr int kDeepest = 6;  // levels of subfolders that are searched

// Returns a folder such as the one for pictures. Desktops name these folders in the player's language, and
// keep the names in a file with lines such as XDG_PICTURES_DIR="$HOME/画像".
fs::path UserFolder(const std::string& variable, const char* usual) {
  const auto set = [](const char* name) {
    const char* value = std::getenv(name);
    return std::string(value != nullptr ? value : "");
  };
  const fs::path home = set("HOME"), config = set("XDG_CONFIG_HOME");
  const std::string names =
      ReadFile((config.empty() ? home / ".config" : config) / "user-dirs.dirs").value_or("");
  const std::string begin = "\n" + variable + "=\"";
  const std::size_t found = ("\n" + names).find(begin);
  if (found == std::string::npos) return home / usual;
  const std::size_t from = found + begin.size() - 1;
  const std::string name = names.substr(from, names.find('"', from) - from);
  return name.starts_with("$HOME") ? fs::path(home.string() + name.substr(5)) : fs::path(name);
}

bool IsPicture(const fs::path& file) {
  std::string type = file.extension().string();
  std::ranges::transform(type, type.begin(), [](unsigned char c) { return std::tolower(c); });
  return type == ".png" || type == ".jpg" || type == ".jpeg";
}

}  // namespace

Pictures FindPictures() {
  Pictures pictures{UserFolder("XDG_PICTURES_DIR", "Pictures"), {}};
  std::set<std::pair<fs::file_time_type, fs::path>> found;
  for (const fs::path& folder : {pictures.folder, UserFolder("XDG_DOWNLOAD_DIR", "Downloads")}) {
    std::error_code error;
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
    for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error)) {
      const bool isHidden = entry->path().filename().string().starts_with('.');
      if (isHidden || entry.depth() >= kDeepest) entry.disable_recursion_pending();
      std::error_code unknown;
      if (!isHidden && IsPicture(entry->path()) && entry->is_regular_file(unknown))
        found.emplace(entry->last_write_time(unknown), entry->path());
    }
  }
  for (auto file = found.rbegin(); file != found.rend(); ++file) pictures.files.push_back(file->second);
  return pictures;
}

}  // namespace engine
