#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Binder finds the audio kit's files by their path in several folders and sound packs. The folder or pack
// that was bound last is searched first. All calls are synchronous.
class Binder {
 public:
  using Id = std::uint32_t;
  enum class Status { Complete, Error, Removed };

  Id BindArchive(const std::filesystem::path& path);
  // Binds a folder for all paths that begin with the prefix. The rest of such a path is relative to the
  // folder.
  Id BindFolder(const std::filesystem::path& folder, std::string prefix);
  void Unbind(Id id) { bound_.erase(id); }

  Status StatusOf(Id id) const;

  std::optional<std::string> Read(std::string_view path) const;

 private:
  struct Bound {
    std::function<std::optional<std::string>(std::string_view path)> read;  // empty if binding failed
  };
  std::map<Id, Bound> bound_;
  Id last_ = 0;
};

}  // namespace engine
