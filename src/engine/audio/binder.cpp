#include "engine/audio/binder.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <ranges>

#include "engine/audio/archive.h"
#include "engine/files/files.h"

namespace engine {

Binder::Id Binder::BindArchive(const std::filesystem::path& path) {
  Bound& bound = bound_[++last_];
  try {
    bound.read = [archive = Archive(path)](std::string_view name) { return archive.Read(name); };
  } catch (const std::exception& e) {
    spdlog::error("sound pack {} {}", path.string(), e.what());
  }
  return last_;
}

Binder::Id Binder::BindFolder(const std::filesystem::path& folder, std::string prefix) {
  bound_[++last_].read = [folder,
                          prefix = std::move(prefix)](std::string_view path) -> std::optional<std::string> {
    if (!path.starts_with(prefix)) return std::nullopt;
    const std::filesystem::path rest = path.substr(prefix.size());
    // Sheet names come from downloaded tables, so a path must not lead out of the folder.
    if (rest.is_absolute() || std::ranges::find(rest, "..") != rest.end()) return std::nullopt;
    return ReadFile(folder / rest);
  };
  return last_;
}

Binder::Status Binder::StatusOf(Id id) const {
  const auto found = bound_.find(id);
  if (found == bound_.end()) return Status::Removed;
  return found->second.read ? Status::Complete : Status::Error;
}

std::optional<std::string> Binder::Read(std::string_view path) const {
  for (auto newest = bound_.rbegin(); newest != bound_.rend(); ++newest) {
    const Bound& bound = newest->second;
    if (!bound.read) continue;
    if (auto bytes = bound.read(path)) return bytes;
  }
  return std::nullopt;
}

}  // namespace engine
