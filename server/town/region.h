#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/town/country.h"

namespace town {

// The number of a real quarter, which consists of whole sections: each section belongs to the quarter with
// the nearest middle. The few municipalities without quarters count as one quarter each, with the number
// ~municipality.
using Quarter = int;

// Returns the quarter of a section; none at sea.
std::optional<Quarter> QuarterAt(int column, int row);
inline bool IsLand(int column, int row) { return QuarterAt(column, row).has_value(); }
int MunicipalityOf(Quarter quarter);

// Whether the section belongs to an uninhabited island without a ferry. Its blocks count for no region;
// otherwise the region could never be completed.
bool IsFarOut(int column, int row);

struct RegionFacts {
  std::string id;
  int level = 0;   // 2: quarter, 3: municipality, 4: prefecture, 5: country
  Text name;       // names of all levels from the country down, separated by "|"
  int number = 0;  // number of the quarter, or of the larger region
};

std::optional<RegionFacts> FindRegion(const std::string& id);
// Returns a quarter or region and everything that contains it, up to the country.
std::vector<RegionFacts> RegionsAround(Quarter quarter);
std::vector<RegionFacts> RegionsFrom(int region);
// Returns the name of the quarter, or that of its municipality if it has none.
Text NameOf(Quarter quarter);
Text PlainNameOf(Quarter quarter);  // without the number that distinguishes quarters with the same name

// Returns the position for the quarter's name, which is on the quarter's own ground.
Vec MiddleOf(Quarter quarter);

// Returns the borders of all quarters with a section between the two corners of the section grid; they are
// complete only inside that area. They follow the main roads, even into the sea.
std::map<Quarter, Rings> TraceQuarters(Cell low, Cell high);

}  // namespace town
