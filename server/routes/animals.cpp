#include <fmt/format.h>

#include "server/routes/routes.h"
#include "server/town/chance.h"

namespace server {

// Returns the animals around the player. Each stays at its place for a while, and then others appear
// elsewhere.
json AnimalsNear(Call& call) {
  constexpr double kCorner = 90, kShare = 0.3;  // side of a square in metres; share of squares with an animal
  constexpr double kShore = 15;                 // metres; the largest distance from the shore
  constexpr int64_t kStay = 600;                // seconds until other animals appear
  json animals = json::array();
  if (call.place.lat == 0 || call.tables.monsters.empty()) return animals;
  const town::Vec at = town::FromPlace(call.place);
  const int64_t column = int64_t(at.x / kCorner), row = int64_t(at.y / kCorner), time = call.now / kStay;
  for (int64_t x = column - 1; x <= column + 1; ++x) {
    for (int64_t y = row - 1; y <= row + 1; ++y) {
      town::Chance chance(x, y, uint64_t(time));
      if (chance.Next() >= kShare) continue;
      const auto& kind = call.tables.monsters[size_t(chance.Below(int(call.tables.monsters.size())))];
      const town::Place place =
          town::ToPlace(town::Vec{double(x) + chance.Next(), double(y) + chance.Next()} * kCorner);
      if (call.town.BlocksTouched(place, kShore).empty()) continue;
      animals.push_back({{"id", fmt::format("{}-{}-{}", x, y, time)},
                         {"kind", "Monster"},
                         {"fixtureId", kind.id},
                         {"longitude", place.lng},
                         {"latitude", place.lat}});
    }
  }
  return animals;
}

}  // namespace server
