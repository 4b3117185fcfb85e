#pragma once

#include <compare>
#include <functional>
#include <string>
#include <vector>

#include "server/town/section.h"

namespace town {

// Sections make up municipalities, these make up prefectures, and these the country. Each region is known by
// the cell of its level's own grid in which its seed lies; every part belongs to the nearest seed.
struct Region {
  int column = 0, row = 0;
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

// The outlines, along main roads, of all regions with a section between the two corners of the section grid.
// They are whole only inside of it.
std::vector<Outline> TraceRegions(Region low, Region high, const std::function<Region(int, int)>& region_of);

std::string QuarterName(int column, int row);  // without its number
std::string SectionName(int column, int row);
std::string MunicipalityName(Region municipality);
std::string PrefectureName(Region prefecture);

}  // namespace town
