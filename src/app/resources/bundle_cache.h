#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace app {

// Stores the files of downloaded bundles by name. A file is used only if it has the requested hash, so that
// neither an outdated version nor a truncated file is ever read.
class BundleCache {
 public:
  BundleCache() = default;  // a cache that stores nothing
  explicit BundleCache(std::filesystem::path folder);

  std::optional<std::string> Read(std::string_view name, std::string_view hash) const;
  bool Has(std::string_view name) const;  // whether any version is stored
  void Write(std::string_view name, std::string_view file) const;
  void Remove(std::string_view name) const;
  void Clear() const;

 private:
  std::filesystem::path PathOf(std::string_view name) const;

  std::filesystem::path folder_;
};

}  // namespace app
