#include "server/downloads.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <optional>
#include <string_view>
#include <vector>

namespace server {

namespace {

using nlohmann::json;

constexpr int kMapVersion = 1;  // raise it when the town changes, or players keep the old tiles

// "/15/29102/12903"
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

std::string Utf16(std::string_view ascii) {
  std::string text;
  for (char c : ascii) text += {c, '\0'};
  return text;
}

std::string Tar(const std::vector<std::pair<std::string, std::string>>& files) {
  constexpr size_t kRecord = 512;
  std::string archive;
  for (const auto& [name, content] : files) {
    std::string header(kRecord, '\0');
    const auto put = [&](size_t at, const std::string& text) { header.replace(at, text.size(), text); };
    put(0, name);
    put(100, "0000644");
    put(108, "0000000");
    put(116, "0000000");
    put(124, fmt::format("{:011o}", content.size()));
    put(136, "00000000000");
    put(148, "        ");
    put(156, "0");
    put(257, "ustar");
    put(263, "00");
    int sum = 0;
    for (unsigned char c : header) sum += c;
    put(148, fmt::format("{:06o}", sum) + std::string("\0 ", 2));
    archive += header + content;
    archive.resize((archive.size() + kRecord - 1) / kRecord * kRecord);
  }
  archive.append(2 * kRecord, '\0');
  return archive;
}

std::string SoundConfig() {
  return Tar({{"CRI/NonResident/Android/config.txt", Utf16(R"({"packCount":0})")},
              {"CRI/NonResident/Android/DO.zad", "{}"}});
}

// The map around a spot serves as its picture.
std::string SpotPicture(const std::string& id, town::Town& town) {
  constexpr int kZoom = 17;
  const auto spot = town.FindSpot(id);
  const town::Vec at = town::FromPlace(spot ? spot->point : town::Place{35.68, 139.76});
  const double side = std::ldexp(town::kWorld, -kZoom);
  return town.Picture(kZoom, int(at.x / side), int((town::kWorld - at.y) / side));
}

}  // namespace

std::string MetaFile(const std::string& host, int client_build, int masterdata_version) {
  const auto line = [&](int build) {
    return json{{"ios", build},
                {"android", build},
                {"iosAssetBundle", 1},
                {"androidAssetBundle", 1},
                {"iosSoundData", 1},
                {"androidSoundData", 1},
                {"masterData", masterdata_version},
                {"game", 1},
                {"manage", 1},
                {"geoblocks", kMapVersion},
                {"maps", kMapVersion},
                {"resource", 1}};
  };
  // Older and newer builds are served alike.
  return json{{"endpointPrefix", "http://" + host + "/"},
              {"eApiEndpoint", "api/v$version"},
              {"blockStatesApiEndpoint", "states/v$version"},
              {"manageApiEndpoint", "manage/v$version"},
              {"iApiEndpoint", "internal/v$version"},
              {"masterDataEndpoint", "masterdata/$version"},
              {"bundleEndpoint", "bundles/$platform/$version"},
              {"geoblocksEndpoint", "geoblocks/$version"},
              {"soundDataEndpoint", "sounds/$platform/$version"},
              {"mapsEndpoint", "maps/$version"},
              {"resourceEndpoint", "resource/$version"},
              {"version", 1},
              {"prev", line(0)},
              {"curr", line(client_build)},
              {"next", line(client_build + 1)}}
      .dump();
}

File Download(const std::string& path, town::Town& town, const Tables& tables) {
  const size_t version = path.find('/', 1);
  const std::string kind = path.substr(0, version);
  if (version == std::string::npos) return {"", "", false};
  if (kind == "/bundles" || kind == "/sounds") {
    const std::string name = path.substr(path.rfind('/') + 1);
    if (kind == "/sounds") return {"application/octet-stream", SoundConfig(), name == "config.cpk"};
    return {"application/octet-stream",
            name == "AssetBundles" ? json{{"bundles", json::array()}}.dump() : json{{"name", name}}.dump()};
  }
  const size_t rest = std::min(path.find('/', version + 1), path.size());
  const std::string item = path.substr(rest);
  if (kind == "/geoblocks") {
    const auto at = ReadTile(item);
    const auto tile = at ? town.Tile((*at)[0], (*at)[1], (*at)[2]) : std::nullopt;
    return {"application/x-protobuf", tile ? tile->SerializeAsString() : "", tile.has_value()};
  }
  if (kind == "/maps") {
    const auto at = ReadTile(item);
    if (!at || (*at)[0] < 0 || (*at)[0] > 17) return {"", "", false};
    return {"image/png", town.Picture((*at)[0], (*at)[1], (*at)[2])};
  }
  if (kind == "/masterdata" && item.ends_with(".pbf")) {
    return {"application/x-protobuf", tables.File(item.substr(1, item.size() - 5))};
  }
  if (kind == "/resource" && item.starts_with("/spots/") && item.ends_with(".jpg")) {
    return {"image/png", SpotPicture(item.substr(7, item.size() - 11), town)};
  }
  return {"", "", false};
}

}  // namespace server
