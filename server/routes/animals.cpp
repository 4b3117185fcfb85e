#include <fmt/format.h>

#include "server/routes/routes.h"
#include "server/town/chance.h"
#include "server/town/country.h"

namespace server {

// Returns the animals around the player. They stand at corners of streets, because plants cover the blocks.
// Each stays at its place for a while, and then others appear elsewhere.
json AnimalsNear(Call& call) {
  constexpr double kSide = 90, kShare = 0.5;  // side of a square in metres; share of squares with an animal
  constexpr double kRoom = 3;                 // metres around an animal of size 1
  constexpr double kBeside = 15;              // metres; the largest distance from a block
  constexpr int64_t kStay = 600;              // seconds until other animals appear
  json animals = json::array();
  if (call.place.lat == 0 || call.tables.monsters.empty()) return animals;
  const town::Vec at = town::FromPlace(call.place);
  const int64_t column = int64_t(at.x / kSide), row = int64_t(at.y / kSide), time = call.now / kStay;
  for (int64_t x = column - 1; x <= column + 1; ++x) {
    for (int64_t y = row - 1; y <= row + 1; ++y) {
      town::Chance chance(x, y, uint64_t(time));
      if (chance.Next() >= kShare) continue;
      const auto& kind = call.tables.monsters[size_t(chance.Below(int(call.tables.monsters.size())))];
      const town::Vec from = town::Vec{double(x), double(y)} * kSide;
      std::vector<town::Vec> corners = call.town.StreetCorners({from, from + kSide});
      std::erase_if(corners, [&](town::Vec corner) {
        const town::Place place = town::ToPlace(corner);
        return !town::Japan().IsLand(corner) || !call.town.BlocksTouched(place, kRoom * kind.size).empty() ||
               call.town.BlocksTouched(place, kBeside).empty();
      });
      if (corners.empty()) continue;
      const town::Place place = town::ToPlace(corners[size_t(chance.Below(int(corners.size())))]);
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
