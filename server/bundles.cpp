#include "server/bundles.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "app/boot/resident_effects.h"
#include "framework/text/sha256.h"

namespace server {

using nlohmann::json;

namespace {

std::string Manifest() {
  json bundles = json::object();
  const auto list = [&](const std::string& name) {
    bundles[name] = {{"hash", Fwk::Core::Sha256(BundleFile(name)).substr(0, 32)},
                     {"dependencies", json::array()}};
  };
  list("prefabs/effects/shadow");
  for (const int effect : App::kResidentEffects) list(fmt::format("prefabs/effects/{}", effect));
  return json{{"assets", json::array()}, {"manifest", {{"bundles", bundles}, {"variants", json::array()}}}}
      .dump();
}

}  // namespace

std::string BundleFile(const std::string& name) {
  if (name == "AssetBundles") return Manifest();
  return json{{"assets", {name}}}.dump();
}

}  // namespace server
