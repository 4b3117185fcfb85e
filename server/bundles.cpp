#include "server/bundles.h"

#include <fmt/format.h>
#include <openssl/sha.h>

#include <nlohmann/json.hpp>

namespace server {

using nlohmann::json;

namespace {

constexpr int kEffects[] = {
    510100501, 510100502, 510100503, 510100701, 510100802, 510100901, 510101001, 510101201, 510101302,
    510101303, 510101304, 510101305, 510200101, 510200102, 510200201, 510200202, 510200301, 510200302,
    510200401, 510200402, 510200501, 510200502, 510200503, 510200504, 510400101, 510400102, 510400103,
    510400104, 510400105, 510400106, 510400107, 510400108, 510400109, 510400110, 510400111, 510400112,
    510400113, 510400120, 510400121, 510400122, 510400123, 510400130, 510400140, 510400141, 511000101,
    511000102, 511000103, 511000104, 511000105, 511000106, 511000107, 511000108, 511000109, 511000110,
    511000111, 511000120, 511100101, 511100102, 511100103, 511100104, 511100201, 511100202, 511100203,
    511100204, 511100301, 511100302, 511100303, 511100304, 511100401, 511100402, 511100403, 511100404,
    511100501, 511100502, 511100503, 511100504, 511100601, 511100602, 511100603, 511100604, 511100701,
    511100702, 511100703, 511100704, 511100801, 511100802, 511100803, 511100804, 511200101, 511200102,
    511200103, 511200104, 511200105, 511200106, 511200107, 511200108, 511200109, 511200110, 511200111,
    511200201, 511200202, 511200203, 511200204, 511200205, 511200206, 511200207, 511200208, 511200209,
    511200210, 511200211, 511300101, 511300201, 511300301, 511300401, 511300501, 511300601, 511300701,
    511300801, 512100202, 512404101,
};

std::string HashOf(const std::string& file) {
  unsigned char hash[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(file.data()), file.size(), hash);
  return fmt::format("{:02x}", fmt::join(hash, hash + 16, ""));
}

std::string Manifest() {
  json bundles = json::object();
  const auto list = [&](const std::string& name) {
    bundles[name] = {{"hash", HashOf(BundleFile(name))}, {"dependencies", json::array()}};
  };
  list("prefabs/effects/shadow");
  for (const int effect : kEffects) list(fmt::format("prefabs/effects/{}", effect));
  return json{{"assets", json::array()}, {"manifest", {{"bundles", bundles}, {"variants", json::array()}}}}
      .dump();
}

}  // namespace

std::string BundleFile(const std::string& name) {
  if (name == "AssetBundles") return Manifest();
  return json{{"assets", {name}}}.dump();
}

}  // namespace server
