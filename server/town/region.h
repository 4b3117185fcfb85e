#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/town/country.h"

namespace town {

// A quarter of the real country, made of whole sections: they belong to the quarter whose middle is nearest.
// By its number in the country; in the few municipalities that have none, all sections are one,
// ~municipality.
using Quarter = int;

// The quarter of a section; none at sea.
std::optional<Quarter> QuarterAt(int column, int row);
inline bool IsLand(int column, int row) { return QuarterAt(column, row).has_value(); }
int MunicipalityOf(Quarter quarter);

// True for the sections of uninhabited islands so far out at sea that no ship goes there. What is painted on
// them counts for no region: it could never be whole.
bool IsFarOut(int column, int row);

struct RegionFacts {
  std::string id;
  int level = 0;   // 2 quarter, 3 municipality, 4 prefecture, 5 country
  Text name;       // from the country down, parted by "|"
  int number = 0;  // of the quarter, or of the region in the country
};

std::optional<RegionFacts> FindRegion(const std::string& id);
// From the quarter, or one of the country's regions, up to the whole.
std::vector<RegionFacts> RegionsAround(Quarter quarter);
std::vector<RegionFacts> RegionsFrom(int region);
// The quarter's own name; where it has none, its municipality's.
Text NameOf(Quarter quarter);
Text PlainNameOf(Quarter quarter);  // without the number that parts it from others of the name

// Where the name of a quarter stands: on its own ground.
Vec MiddleOf(Quarter quarter);

// The borders of all quarters with a section between the two corners of the section grid, whole only inside
// of it. They run along the main roads, also where these lead into the sea.
std::map<Quarter, Rings> TraceQuarters(Cell low, Cell high);

}  // namespace town
