#include "server/downloads.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <nlohmann/json.hpp>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/files/files.h"
#include "server/pictures.h"
#include "server/town/shapes_within.h"

namespace server {

namespace {

using nlohmann::json;

constexpr int kSoundVersion = 2;   // increase this after composing the sound packs again
constexpr int kBannerVersion = 2;  // increase this after changing the banners

// Returns the version of the map. The town depends on this program and on the data of Japan, so players
// download the map and its pictures again when either changes.
int MapVersion() {
  using std::filesystem::last_write_time;
  const auto latest = std::max(last_write_time("/proc/self/exe"), last_write_time("assets/japan"));
  return int(std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(latest)));
}

// Returns the version of the banners. Their list depends on the tables, so it changes with these, too.
int BundleVersion(int masterdataVersion) { return masterdataVersion + kBannerVersion; }

constexpr std::string_view kEnglish = "/en";      // part of the address of tiles with English names
constexpr std::string_view kWithin = "/within/";  // part of the address of a region's shapes, before its id

// Reads the numbers of a tile: "/15/29102/12903".
std::optional<std::vector<int>> ReadTile(std::string_view text) {
  std::vector<int> numbers;
  while (!text.empty() && text[0] == '/') {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), number);
    if (error != std::errc()) return std::nullopt;
    numbers.push_back(number);
    text.remove_prefix(size_t(end - text.data()));
  }
  return text.empty() && numbers.size() == 3 ? std::optional(numbers) : std::nullopt;
}

File SoundPack(const std::filesystem::path& path) {
  const auto pack = engine::ReadFile(path);
  return {"application/octet-stream", pack.value_or(""), pack.has_value()};
}

}  // namespace

std::string MetaFile(const std::string& host, int clientBuild, int masterdataVersion, bool english) {
  const auto line = [&, map = MapVersion()](int build) {
    return json{{"ios", build},
                {"android", build},
                {"iosAssetBundle", BundleVersion(masterdataVersion)},
                {"androidAssetBundle", BundleVersion(masterdataVersion)},
                {"iosSoundData", kSoundVersion},
                {"androidSoundData", kSoundVersion},
                {"masterData", masterdataVersion},
                {"game", 1},
                {"manage", 1},
                {"geoblocks", map},
                {"maps", map},
                {"resource", map}};
  };
  // the same addresses for all client builds
  return json{{"endpointPrefix", "http://" + host + "/"},
              {"eApiEndpoint", "api/v$version"},
              {"blockStatesApiEndpoint", "states/v$version"},
              {"manageApiEndpoint", "manage/v$version"},
              {"iApiEndpoint", "internal/v$version"},
              {"masterDataEndpoint", "masterdata/$version"},
              {"bundleEndpoint", "bundles/$platform/$version"},
              {"geoblocksEndpoint", fmt::format("geoblocks/$version{}", english ? kEnglish : "")},
              {"soundDataEndpoint", "sounds/$platform/$version"},
              {"mapsEndpoint", "maps/$version"},
              {"resourceEndpoint", "resource/$version"},
              {"version", 1},
              {"prev", line(0)},
              {"curr", line(clientBuild)},
              {"next", line(clientBuild + 1)}}
      .dump();
}

std::string RunningVersions(int clientBuild, int masterdataVersion) {
  const std::string build = std::to_string(clientBuild),
                    bundles = std::to_string(BundleVersion(masterdataVersion)),
                    sounds = std::to_string(kSoundVersion);
  const json versions{{"masterDataVersion", masterdataVersion},
                      {"androidVersion", build},
                      {"iOSVersion", build},
                      {"androidAssetBundleVersion", bundles},
                      {"iOSAssetBundleVersion", bundles},
                      {"androidSoundVersion", sounds},
                      {"iOSSoundVersion", sounds},
                      {"isMaintenance", 0},
                      {"isMaintenanceAllowIp", 0},
                      {"maintenanceMessage", ""}};
  return json{{"meta", {{"status", 200}}}, {"data", versions}}.dump();
}

File Download(const std::string& path, town::Town& town, const Tables& tables,
              const std::filesystem::path& sounds, std::int64_t now) {
  const size_t version = path.find('/', 1);
  const std::string kind = path.substr(0, version);
  if (version == std::string::npos) return {"", "", false};
  if (kind == "/sounds") {
    return sounds.empty() ? File{"", "", false} : SoundPack(sounds / path.substr(path.rfind('/') + 1));
  }
  const size_t rest = std::min(path.find('/', version + 1), path.size());
  const std::string item = path.substr(rest);
  if (kind == "/bundles") {  // the path continues with platform and version
    const size_t name = path.find('/', rest + 1);
    const std::string bundle = name != std::string::npos ? Bundle(path.substr(name + 1), tables) : "";
    return {"application/octet-stream", bundle, !bundle.empty()};
  }
  if (kind == "/geoblocks") {
    const bool english = item.starts_with(kEnglish);
    const std::string asked = english ? item.substr(kEnglish.size()) : item;
    const town::Language language = english ? &town::Text::en : &town::Text::ja;
    if (asked.starts_with(kWithin)) {
      const auto shapes = town::ShapesWithin(asked.substr(kWithin.size()), language);
      return {"application/x-protobuf", shapes ? shapes->SerializeAsString() : "", shapes.has_value()};
    }
    const auto at = ReadTile(asked);
    const auto tile = at ? town.Tile((*at)[0], (*at)[1], (*at)[2], language) : std::nullopt;
    return {"application/x-protobuf", tile ? tile->SerializeAsString() : "", tile.has_value()};
  }
  if (kind == "/maps") {
    const auto at = ReadTile(item);
    if (!at || (*at)[0] < 0 || (*at)[0] > 17) return {"", "", false};
    return {"image/png", town.Picture((*at)[0], (*at)[1], (*at)[2])};
  }
  if (kind == "/masterdata" && item.ends_with(".pbf")) {
    return {"application/x-protobuf", tables.File(item.substr(1, item.size() - 5), now)};
  }
  if (kind == "/resource" && item == "/poi/icons.png") return {"image/png", town::PoiIcons()};
  if (kind == "/resource" && item.starts_with("/spots/") && item.ends_with(".jpg")) {
    return {"image/jpeg", SpotPicture(item.substr(7, item.size() - 11), town)};
  }
  return {"", "", false};
}

}  // namespace server
