#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/records/ordered_dictionary.h"

namespace app {

// All bundles that the asset server offers, in a bundle of its own.
struct AssetBundleManifest {
  struct Entry {
    std::string hash;  // of the bundle's file, see AssetBundle::HashOf
    std::vector<std::string> dependencies;
  };
  framework::OrderedDictionary<std::string, Entry> bundles;  // by name: lower case, with folders
  std::vector<std::string> variants;  // those that stand for one another: "icons.large", "icons.small"
};
BOOST_DESCRIBE_STRUCT(AssetBundleManifest::Entry, (), (hash, dependencies))
BOOST_DESCRIBE_STRUCT(AssetBundleManifest, (), (bundles, variants))

// A file from the asset server: JSON that says which of the game's resources belong together, or a picture.
struct AssetBundle {
  std::vector<std::string> assets{};  // paths of the engine's catalogue
  std::optional<AssetBundleManifest> manifest{};
  std::string picture{};  // the whole file, where it is one: PNG or JPEG

  // Throws JsonError.
  static AssetBundle Read(std::string_view file);
  // The first 128 bits of its SHA-256, as 32 hexadecimal digits.
  static std::string HashOf(std::string_view file);

  // The path of the asset with this file name, without folders or extension; case doesn't count. Null where
  // the bundle has none.
  const std::string* Find(std::string_view assetName) const;
};
BOOST_DESCRIBE_STRUCT(AssetBundle, (), (assets, manifest))

// "a/b/c.png" → "a/b" and "c".
std::string_view FolderOf(std::string_view path);
std::string_view AssetNameOf(std::string_view path);
std::string ToLower(std::string_view text);  // of ASCII letters

}  // namespace app
