#include "server/town/region.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdlib>

#include "server/town/section.h"

namespace town {

namespace {

// Returns the middle of the section if that is land, otherwise another dry point in it.
std::optional<Vec> GroundIn(int column, int row) {
  const Vec middle = FromGrid(column + 0.5, row + 0.5);
  if (Japan().IsLand(middle)) return middle;
  constexpr double kReach = kSpacing;  // how far a distorted section may extend from its middle
  if (Japan().IsWithoutCoast({middle - kReach, middle + kReach})) return std::nullopt;
  const Rings ground = Japan().WithoutWater({SectionOutline(column, row)});
  const auto largest = std::ranges::max_element(ground, {}, AreaOf);
  constexpr double kSmallest = 400;
  if (largest == ground.end() || AreaOf(*largest) < kSmallest) return std::nullopt;
  return PointInside(*largest);
}

std::optional<Quarter> FindQuarterAt(int column, int row) {
  const auto ground = GroundIn(column, row);
  const auto municipality = ground ? Japan().MunicipalityAt(*ground) : std::nullopt;
  if (!municipality) return std::nullopt;
  return Japan().QuarterAt(*municipality, *ground).value_or(~*municipality);
}

}  // namespace

std::optional<Quarter> QuarterAt(int column, int row) {
  // Caches quarters, because each border asks for the same sections repeatedly.
  struct Known {
    int column = -1, row = -1;
    std::optional<Quarter> quarter;
  };
  constexpr unsigned kKnown = 1 << 14;
  thread_local std::array<Known, kKnown> known;
  Known& here = known[(unsigned(column) * 131u + unsigned(row)) % kKnown];
  if (here.column != column || here.row != row) here = {column, row, FindQuarterAt(column, row)};
  return here.quarter;
}

int MunicipalityOf(Quarter quarter) { return quarter < 0 ? ~quarter : Japan().MunicipalityOf(quarter); }

bool IsFarOut(int column, int row) {
  constexpr double kFarthest = 50'000;  // metres; no land of a quarter is farther from its middle
  const auto quarter = QuarterAt(column, row);
  return quarter && *quarter >= 0 &&
         glm::length(Japan().FindQuarter(*quarter).middle - FromGrid(column + 0.5, row + 0.5)) > kFarthest;
}

std::vector<RegionFacts> RegionsFrom(int region) {
  const Country::Region facts = Japan().Find(region);
  if (facts.code == 0) return {{"japan", 5, facts.name, region}};
  std::vector<RegionFacts> regions = RegionsFrom(facts.parent);
  const bool isPrefecture = regions[0].level == 5;
  regions.insert(regions.begin(), {(isPrefecture ? "p" : "m") + std::to_string(facts.code),
                                   isPrefecture ? 4 : 3, Within(regions[0].name, facts.name), region});
  return regions;
}

std::vector<RegionFacts> RegionsAround(Quarter quarter) {
  std::vector<RegionFacts> regions = RegionsFrom(MunicipalityOf(quarter));
  const Text name = quarter < 0 ? Text{} : Japan().FindQuarter(quarter).name;
  regions.insert(regions.begin(), {"q" + std::to_string(quarter), 2, Within(regions[0].name, name), quarter});
  return regions;
}

std::optional<RegionFacts> FindRegion(const std::string& id) {
  if (id.empty()) return std::nullopt;
  int number = 0;
  std::from_chars(id.data() + 1, id.data() + id.size(), number);
  std::vector<RegionFacts> regions;
  if (id[0] == 'q') {
    if (number < Japan().quarters() && ~number < Japan().municipalities()) regions = RegionsAround(number);
  } else {
    const auto layer = id[0] == 'm'   ? Country::Municipalities
                       : id[0] == 'p' ? Country::Prefectures
                                      : Country::Whole;
    if (const auto region = Japan().FindCode(layer, number)) regions = RegionsFrom(*region);
  }
  if (regions.empty() || regions[0].id != id) return std::nullopt;  // refuses other spellings of the id
  return regions[0];
}

Text NameOf(Quarter quarter) {
  return quarter < 0 ? Japan().Find(~quarter).name : Japan().FindQuarter(quarter).name;
}

Text PlainNameOf(Quarter quarter) {
  return quarter < 0 ? Japan().Find(~quarter).name : Japan().FindQuarter(quarter).plainName;
}

Vec MiddleOf(Quarter quarter) {
  const Vec middle = quarter < 0 ? Japan().Find(~quarter).middle : Japan().FindQuarter(quarter).middle;
  const Cell at = CellAt(middle);
  const bool isOwn = QuarterAt(at.column, at.row) == quarter && Japan().IsLand(middle);
  if (isOwn) return middle;
  // The middle lies on the ground of another quarter or on water, so the nearest section of this quarter is
  // used.
  constexpr int kFarthest = 12;
  for (int far = 0; far <= kFarthest; ++far) {
    for (int dx = -far; dx <= far; ++dx) {
      for (int dy = -far; dy <= far; dy += std::abs(dx) == far ? 1 : 2 * far) {
        const Cell cell{at.column + dx, at.row + dy};
        if (QuarterAt(cell.column, cell.row) == quarter)
          return GroundIn(cell.column, cell.row).value_or(middle);
      }
    }
  }
  return middle;
}

}  // namespace town
