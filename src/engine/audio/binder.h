#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Where the audio kit reads its files: folders and sound packs bound together, asked by path. The one bound
// last answers first. Binding and reading are done when the call returns.
class Binder {
 public:
  using Id = std::uint32_t;
  enum class Status { Complete, Error, Removed };

  Id BindArchive(const std::filesystem::path& path);
  // Files whose path begins with the prefix come from the folder, under the rest of their path.
  Id BindFolder(const std::filesystem::path& folder, std::string prefix);
  void Unbind(Id id) { bound_.erase(id); }

  Status StatusOf(Id id) const;

  std::optional<std::string> Read(std::string_view path) const;

 private:
  struct Bound {
    std::function<std::optional<std::string>(std::string_view path)> read;  // none: it could not be bound
  };
  std::map<Id, Bound> bound_;
  Id last_ = 0;
};

}  // namespace engine
