#include "server/town/region.h"

#include <cmath>
#include <cstdlib>
#include <numbers>
#include <unordered_map>

#include "server/town/chance.h"
#include "server/town/coast.h"

namespace town {

namespace {

constexpr double kMunicipality = 18;  // sections between two municipalities
constexpr double kPrefecture = 9;     // municipalities between two prefectures
constexpr double kWard = 5.6;         // sections from the middle of a city to that of its outer wards
constexpr int kOuterWards = 6;
constexpr uint64_t kMunicipalitySeeds = 300, kPrefectureSeeds = 301, kCities = 304;

// The middle of a region, in parts of the level below it.
struct Seed {
  Vec at;
  bool on_land = false;
};

Seed MakeSeed(Region region, double size, uint64_t salt) {
  Chance chance(region.column, region.row, salt);
  const double x = chance.Between(0.2, 0.8), y = chance.Between(0.2, 0.8);
  const Vec at{(region.column + x) * size, (region.row + y) * size};
  const double sections = salt == kPrefectureSeeds ? kMunicipality : 1;
  return {at, IsLand(int(at.x * sections), int(at.y * sections))};
}

// Every section asks for the seeds around it again.
const Seed& SeedOf(Region region, double size, uint64_t salt) {
  constexpr size_t kKept = 20'000;
  thread_local std::unordered_map<uint64_t, Seed> seeds;
  const uint64_t key = salt << 48 | uint64_t(region.column) << 24 | uint64_t(region.row);
  if (const auto found = seeds.find(key); found != seeds.end()) return found->second;
  if (seeds.size() >= kKept) seeds.clear();
  return seeds.emplace(key, MakeSeed(region, size, salt)).first->second;
}

// One at sea only where there is no other: on a small island.
Region Nearest(Vec point, double size, uint64_t salt) {
  constexpr double kAtSea = 1e9;
  const int column = int(std::floor(point.x / size)), row = int(std::floor(point.y / size));
  Region best;
  double least = 1e18;
  for (int dx = -1; dx <= 1; ++dx) {
    for (int dy = -1; dy <= 1; ++dy) {
      const Region region{column + dx, row + dy};
      const Seed& seed = SeedOf(region, size, salt);
      const Vec way = seed.at - point;
      if (const double distance = Dot(way, way) + (seed.on_land ? 0 : kAtSea); distance < least) {
        least = distance;
        best = region;
      }
    }
  }
  return best;
}

// Large cities lie some way from each other.
bool IsCity(Region municipality) {
  const auto size = [](int column, int row) { return Mix(column, row, kCities); };
  const uint64_t own = size(municipality.column, municipality.row);
  for (int dx = -2; dx <= 2; ++dx) {
    for (int dy = -2; dy <= 2; ++dy) {
      if (size(municipality.column + dx, municipality.row + dy) > own) return false;
    }
  }
  return true;
}

Vec MiddleOfWard(Region municipality) {
  const Vec centre = SeedOf({municipality.column, municipality.row}, kMunicipality, kMunicipalitySeeds).at;
  if (municipality.ward <= 1) return centre;
  const double turn = (municipality.ward - 2) * 2 * std::numbers::pi / kOuterWards;
  return centre + Vec{std::cos(turn), std::sin(turn)} * kWard;
}

int WardAt(Vec point, Region city) {
  int best = 1;
  double least = 1e18;
  for (int ward = 1; ward <= 1 + kOuterWards; ++ward) {
    const double distance = Length(MiddleOfWard({city.column, city.row, ward}) - point);
    if (distance >= least) continue;
    least = distance;
    best = ward;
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

}  // namespace

Region MunicipalityOf(int column, int row) {
  const double x = column + 0.5, y = row + 0.5;
  const Vec point{x + 2.5 * Waves(x / 9, y / 9, 302), y + 2.5 * Waves(x / 9, y / 9, 303)};
  Region municipality = Nearest(point, kMunicipality, kMunicipalitySeeds);
  if (IsCity(municipality)) municipality.ward = WardAt(point, municipality);
  return municipality;
}

Region PrefectureOf(Region municipality) {
  return Nearest({municipality.column + 0.5, municipality.row + 0.5}, kPrefecture, kPrefectureSeeds);
}

Region CentreOfMunicipality(Region municipality) {
  return Centre(municipality, MiddleOfWard(municipality), MunicipalityOnLand);
}

Region CentreOfPrefecture(Region prefecture) {
  return Centre(prefecture, SeedOf(prefecture, kPrefecture, kPrefectureSeeds).at * kMunicipality,
                PrefectureOnLand);
}

std::optional<Region> MunicipalityOnLand(int column, int row) {
  return IsLand(column, row) ? std::optional(MunicipalityOf(column, row)) : std::nullopt;
}

std::optional<Region> PrefectureOnLand(int column, int row) {
  return IsLand(column, row) ? std::optional(PrefectureOf(MunicipalityOf(column, row))) : std::nullopt;
}

std::optional<Region> CountryOnLand(int column, int row) {
  return IsLand(column, row) ? std::optional(Region{}) : std::nullopt;
}

}  // namespace town
