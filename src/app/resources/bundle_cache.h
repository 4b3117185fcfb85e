#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace app {

// The files of downloaded bundles, one for each name. A file counts only if it has the hash that is asked
// for: so a new version takes the place of the old one, and nothing half written is ever read.
class BundleCache {
 public:
  BundleCache() = default;  // keeps nothing
  explicit BundleCache(std::filesystem::path folder);

  std::optional<std::string> Read(std::string_view name, std::string_view hash) const;
  bool Has(std::string_view name) const;  // in whatever version
  void Write(std::string_view name, std::string_view file) const;
  void Remove(std::string_view name) const;
  void Clear() const;

 private:
  std::filesystem::path PathOf(std::string_view name) const;

  std::filesystem::path folder_;
};

}  // namespace app
