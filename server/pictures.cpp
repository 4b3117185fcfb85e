#include "server/pictures.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>

#include "engine/render/picture.h"
#include "framework/text/sha256.h"
#include "server/town/banner.h"
#include "server/town/postcard.h"

namespace server {

namespace {

using nlohmann::json;

std::string Jpeg(const town::Canvas& picture) {
  engine::Texture texture(picture.width(), picture.height());
  texture.pixels = picture.Pixels();
  const std::vector<uint8_t> jpeg = engine::EncodeJpeg(texture);
  return {jpeg.begin(), jpeg.end()};
}

// Returns a banner's file. Each banner is drawn once and cached, because drawing takes longer than sending.
const std::string& BannerFile(const std::string& name) {
  static std::mutex mutex;
  static std::map<std::string, std::string> files;
  std::lock_guard lock(mutex);
  std::string& file = files[name];
  if (!file.empty()) return file;
  const town::Canvas banner = town::Banner(name);
  const bool hasGround = banner.Pixels()[3] > 0;
  return file = hasGround ? Jpeg(banner) : banner.Png();
}

// Returns the names of the banners by the names of their bundles.
std::map<std::string, std::string> Banners(const Tables& tables) {
  std::map<std::string, std::string> banners{{"textures/shop/banner_gachaall", "Banner_GachaAll"}};
  for (const auto& row : tables.banners) banners["textures/eventbanner/" + row.bannerName] = row.bannerName;
  const auto add = [&](const char* kind, int id) {
    if (id == 0) return;
    const std::string name = fmt::format("{}_{:09}", kind, id);
    std::string bundle = "textures/shop/" + name;
    std::ranges::transform(bundle, bundle.begin(), [](char c) { return char(std::tolower(c)); });
    banners[bundle] = name;
  };
  for (const auto& row : tables.stones) {
    add("Banner", row.bannerId);
    add("SaleBanner", row.saleBannerId);
  }
  return banners;
}

}  // namespace

std::string SpotPicture(const std::string& id, town::Town& town) {
  const town::SpotFacts unknown{
      .id = id, .name = {}, .description = {}, .fixture = town::kSignpost, .point = {}};
  return Jpeg(town::Postcard(town.FindSpot(id).value_or(unknown)));
}

std::string Bundle(const std::string& name, const Tables& tables) {
  const auto banners = Banners(tables);
  if (name != "AssetBundles") {
    const auto found = banners.find(name);
    return found != banners.end() ? BannerFile(found->second) : "";
  }
  json bundles = json::object();
  for (const auto& [bundle, banner] : banners) {
    bundles[bundle] = {{"hash", framework::Sha256(BannerFile(banner)).substr(0, 32)},
                       {"dependencies", json::array()}};
  }
  return json{{"assets", json::array()}, {"manifest", {{"bundles", bundles}, {"variants", json::array()}}}}
      .dump();
}

}  // namespace server
