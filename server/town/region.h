#pragma once

#include <compare>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "server/town/section.h"

namespace town {

// Sections make up municipalities, these make up prefectures, and these the country. Each region is known by
// the cell of its level's own grid in which its seed lies; every part belongs to the nearest seed on land.
// Large cities are parted into wards around a centre, counted from 1.
struct Region {
  int column = 0, row = 0;
  int ward = 0;
  auto operator<=>(const Region&) const = default;
};

Region MunicipalityOf(int column, int row);  // of a section
Region PrefectureOf(Region municipality);

// A section near the middle of the region.
Region CentreOfMunicipality(Region municipality);
Region CentreOfPrefecture(Region prefecture);

struct Outline {
  Region region;
  Ring ring;
};

// The outlines, and the holes, of all regions with a section between the two corners of the section grid,
// whole only inside of it. Maps of larger pieces of the country look at every `step`th section; their lines
// run the smoother. What region_of gives nothing for belongs to none.
using RegionOfSection = std::function<std::optional<Region>(int column, int row)>;
std::vector<Outline> TraceRegions(Region low, Region high, int step, const RegionOfSection& region_of);

// Regions of sections, with nothing at sea.
std::optional<Region> MunicipalityOnLand(int column, int row);
std::optional<Region> PrefectureOnLand(int column, int row);
std::optional<Region> CountryOnLand(int column, int row);

}  // namespace town
