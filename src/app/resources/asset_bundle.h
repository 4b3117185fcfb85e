#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/records/ordered_dictionary.h"

namespace app {

// The list of all bundles that the asset server offers. It is a bundle itself.
struct AssetBundleManifest {
  struct Entry {
    std::string hash;  // hash of the bundle's file, see AssetBundle::HashOf
    std::vector<std::string> dependencies;
  };
  framework::OrderedDictionary<std::string, Entry> bundles;  // keyed by name: lower case, with folders
  std::vector<std::string> variants;  // bundles that exist in several variants: "icons.large", "icons.small"
};
BOOST_DESCRIBE_STRUCT(AssetBundleManifest::Entry, (), (hash, dependencies))
BOOST_DESCRIBE_STRUCT(AssetBundleManifest, (), (bundles, variants))

// A file from the asset server: either JSON with the list of resources that belong together, or a picture.
struct AssetBundle {
  std::vector<std::string> assets{};  // paths in the engine's catalogue
  std::optional<AssetBundleManifest> manifest{};
  static constexpr std::size_t kUnstored = 1;
  std::string picture{};  // the whole file if it is a picture (PNG or JPEG)

  // Throws JsonError.
  static AssetBundle Read(std::string_view file);
  // Returns the first 128 bits of the file's SHA-256, as 32 hexadecimal digits.
  static std::string HashOf(std::string_view file);

  // Returns the path of the asset with this file name, without folders or extension, ignoring case. Null if
  // the bundle has none.
  const std::string* Find(std::string_view assetName) const;
};
BOOST_DESCRIBE_STRUCT(AssetBundle, (), (assets, manifest))

// "a/b/c.png" → "a/b" and "c".
std::string_view FolderOf(std::string_view path);
std::string_view AssetNameOf(std::string_view path);
std::string ToLower(std::string_view text);  // converts ASCII letters only

}  // namespace app
