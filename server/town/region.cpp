#include "server/town/region.h"

#include <cmath>
#include <cstdlib>
#include <optional>

#include "server/town/chance.h"

namespace town {

namespace {

constexpr double kMunicipality = 18;  // sections between two municipalities
constexpr double kPrefecture = 9;     // municipalities between two prefectures
constexpr uint64_t kMunicipalitySeeds = 300, kPrefectureSeeds = 301;

Vec Seed(Region region, double size, uint64_t salt) {
  Chance chance(region.column, region.row, salt);
  const double x = chance.Between(0.2, 0.8), y = chance.Between(0.2, 0.8);
  return {(region.column + x) * size, (region.row + y) * size};
}

Region Nearest(Vec point, double size, uint64_t salt) {
  const int column = int(std::floor(point.x / size)), row = int(std::floor(point.y / size));
  Region best;
  double least = 1e18;
  for (int dx = -1; dx <= 1; ++dx) {
    for (int dy = -1; dy <= 1; ++dy) {
      const Region region{column + dx, row + dy};
      const Vec way = Seed(region, size, salt) - point;
      if (const double distance = Dot(way, way); distance < least) {
        least = distance;
        best = region;
      }
    }
  }
  return best;
}

// Spirals out from the seed until a part belongs to the region.
template <class RegionOf>
Region Centre(Region region, Vec seed, RegionOf region_of) {
  const int column = int(std::floor(seed.x)), row = int(std::floor(seed.y));
  for (int far = 0; far < 20; ++far) {
    for (int dx = -far; dx <= far; ++dx) {
      for (int dy = -far; dy <= far; ++dy) {
        if (std::max(std::abs(dx), std::abs(dy)) == far && region_of(column + dx, row + dy) == region) {
          return {column + dx, row + dy};
        }
      }
    }
  }
  return {column, row};
}

template <size_t N>
std::string Pick(const char* const (&names)[N], uint64_t draw) {
  return names[draw % N];
}

}  // namespace

Region MunicipalityOf(int column, int row) {
  const double x = column + 0.5, y = row + 0.5;
  return Nearest({x + 2.5 * Waves(x / 9, y / 9, 302), y + 2.5 * Waves(x / 9, y / 9, 303)}, kMunicipality,
                 kMunicipalitySeeds);
}

Region PrefectureOf(Region municipality) {
  return Nearest({municipality.column + 0.5, municipality.row + 0.5}, kPrefecture, kPrefectureSeeds);
}

Region CentreOfMunicipality(Region municipality) {
  return Centre(municipality, Seed(municipality, kMunicipality, kMunicipalitySeeds), MunicipalityOf);
}

Region CentreOfPrefecture(Region prefecture) {
  return CentreOfMunicipality(
      Centre(prefecture, Seed(prefecture, kPrefecture, kPrefectureSeeds), [](int column, int row) {
        return PrefectureOf({column, row});
      }));
}

std::vector<Outline> TraceRegions(Region low, Region high, const std::function<Region(int, int)>& region_of) {
  const int wide = high.column - low.column + 1, tall = high.row - low.row + 1;
  std::vector<std::optional<Region>> regions(size_t(wide + 2) * (tall + 2));  // with an empty rim
  const auto at = [&](int x, int y) -> std::optional<Region>& {
    return regions[(y + 1) * (wide + 2) + x + 1];
  };
  for (int y = 0; y < tall; ++y) {
    for (int x = 0; x < wide; ++x) at(x, y) = region_of(low.column + x, low.row + y);
  }

  // Follow each border with its region on the left. Every region has a lowest border that runs east; where
  // two parts of a region touch at a corner only, they stay apart.
  constexpr int kStep[4][2] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};     // east, north, west, south
  constexpr int kAhead[4][2] = {{0, 0}, {-1, 0}, {-1, -1}, {0, -1}};  // section ahead on the left
  std::vector<bool> done(size_t(wide) * tall);                        // borders that run east, by section
  std::vector<Outline> outlines;
  for (int y = 0; y < tall; ++y) {
    for (int x = 0; x < wide; ++x) {
      const std::optional<Region> region = at(x, y);
      if (region == at(x, y - 1) || done[y * wide + x]) continue;
      Outline outline{*region, {}};
      int cx = x, cy = y, way = 0;
      do {
        outline.ring.push_back(FromGrid(low.column + cx, low.row + cy));
        if (way == 0) done[cy * wide + cx] = true;
        cx += kStep[way][0];
        cy += kStep[way][1];
        const int right = (way + 3) % 4;
        if (at(cx + kAhead[way][0], cy + kAhead[way][1]) != region) {
          way = (way + 1) % 4;
        } else if (at(cx + kAhead[right][0], cy + kAhead[right][1]) == region) {
          way = right;
        }
      } while (cx != x || cy != y || way != 0);
      outlines.push_back(std::move(outline));
    }
  }
  return outlines;
}

std::string QuarterName(int column, int row) {
  static const char* const kNames[] = {
      "本町", "栄町",   "緑町",   "旭町",   "桜町",     "幸町", "寿町",   "泉町",   "新町", "元町", "松原",
      "梅田", "竹ノ塚", "若葉台", "青葉台", "美しが丘", "朝日", "富士見", "日の出", "末広", "大手", "宮前",
      "河原", "南が丘", "北園",   "東浜",   "西原",     "中央", "千歳",   "弥生",   "清水", "花園"};
  return Pick(kNames, Mix(column >> 1, row >> 1, 310));  // four sections share one
}

std::string SectionName(int column, int row) {
  return QuarterName(column, row) + std::to_string(1 + (column & 1) + 2 * (row & 1)) + "丁目";
}

std::string MunicipalityName(Region municipality) {
  static const char* const kFirst[] = {"青", "若", "桜", "松", "藤", "星", "白", "緑", "朝", "春",
                                       "秋", "風", "花", "月", "清", "豊", "鶴", "亀", "鷹", "雲"};
  static const char* const kLast[] = {"川", "山", "野", "原", "島", "崎", "浜", "森", "岡", "沢", "田", "谷"};
  const uint64_t draw = Mix(municipality.column, municipality.row, 311);
  return Pick(kFirst, draw) + Pick(kLast, draw >> 16) + (draw >> 32 & 3 ? "市" : "町");
}

std::string PrefectureName(Region prefecture) {
  static const char* const kFirst[] = {"瑞", "光", "翠", "暁", "陽", "茜", "澄", "虹", "霧", "凪"};
  static const char* const kLast[] = {"海", "峰", "里", "音", "瀬", "江", "津", "穂"};
  const uint64_t draw = Mix(prefecture.column, prefecture.row, 312);
  return Pick(kFirst, draw) + Pick(kLast, draw >> 16) + "県";
}

}  // namespace town
