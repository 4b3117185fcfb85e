#include "app/resources/asset_bundle.h"

#include <algorithm>

#include "framework/records/json.h"
#include "framework/records/make_shape.h"
#include "framework/text/sha256.h"

template const framework::Shape& framework::ShapeOf<app::AssetBundle>();

namespace app {

AssetBundle AssetBundle::Read(std::string_view file) {
  if (file.starts_with("\xFF\xD8\xFF") || file.starts_with("\x89PNG")) return {.picture = std::string(file)};
  if (auto bundle = framework::Json<AssetBundle>::Deserialize(file)) return std::move(*bundle);
  throw framework::JsonError("an empty bundle");
}

std::string AssetBundle::HashOf(std::string_view file) { return framework::Sha256(file).substr(0, 32); }

const std::string* AssetBundle::Find(std::string_view assetName) const {
  const auto found = std::ranges::find(assets, ToLower(assetName),
                                       [](const std::string& path) { return ToLower(AssetNameOf(path)); });
  return found != assets.end() ? &*found : nullptr;
}

std::string_view FolderOf(std::string_view path) {
  const std::size_t slash = path.rfind('/');
  return slash == path.npos ? "" : path.substr(0, slash);
}

std::string_view AssetNameOf(std::string_view path) {
  path.remove_prefix(path.rfind('/') + 1);
  return path.substr(0, path.rfind('.'));
}

std::string ToLower(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(),
                         [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
  return lower;
}

}  // namespace app
