// Writes the blocks of map_bench's first frame as GeoJSON, so that other map programs can draw them for
// comparison:
//   blocks-geojson street|near|far > blocks.json

#include <fmt/format.h>

#include <string_view>

#include "devtools/painted_town/painted_town.h"

int main(int count, char** words) {
  using devtools::PaintedTown;
  const std::string_view name = count == 2 ? words[1] : "";
  for (const auto& view : PaintedTown::kViews) {
    if (name != view.name) continue;
    engine::Engine engine;
    PaintedTown town(view);
    town.Advance();
    fmt::print("{}\n", ToGeoJson(town.InSight()));
    return 0;
  }
  fmt::print(stderr, "usage: {} street|near|far\n", words[0]);
  return 2;
}
