#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <vector>

#include "engine/services/fixes.h"

namespace engine {

// Abroad moves walks from outside the area of the game into it. Each place abroad is always moved to the same
// place in the area, whenever a position comes and from whichever source, and neighbouring places stay
// neighbours.
//
// The area is filled with pieces while the player walks. A new piece lies beside the piece that it continues.
// If that would be in the sea, or if the player has travelled, it goes to the nearest land that has room for
// a walk and holds no piece yet.
class Abroad {
 public:
  struct Area {
    std::function<bool(const GeoPoint&)> reaches;  // whether a place is in the area and so isn't moved
    std::function<bool(const GeoPoint&)> isLand;
    GeoPoint entrance;  // walks begin near this place if the player was never in the area
  };
  // The state of one source of fixes: this device, or a file.
  struct Walk {
    GeoPoint place;                   // current place in the area
    std::optional<GeoPoint> start{};  // the player's choice for fixes newer than `told`
    Fix seen{};                       // last fix, before Abroad moved it
  };

  explicit Abroad(std::filesystem::path file);

  std::optional<Area> area;  // nullopt until it is known
  // Whether the player wants walks abroad to be moved. Nullopt before the answer; a yes is final once a piece
  // exists.
  std::optional<bool> isWanted;
  std::int64_t told;  // time of the newest fix that was moved

  bool IsOutside(const GeoPoint& place) const { return area && !area->reaches(place); }
  // Moves a fix from abroad into the area, unless the player doesn't want that.
  void Lay(Fix& fix, Walk& walk);

 private:
  struct Piece {
    std::int64_t since = 0;  // Unix milliseconds; older fixes belong to an earlier start, if there is one
    GeoPoint begin, start;   // the piece's centre abroad, and in the area
    double reach = kLeast;   // metres

    GeoPoint Move(const GeoPoint& place) const;
  };
  static constexpr double kLeast = 250;

  const Piece* FirstOf(std::int64_t time) const;
  void Begin(const Fix& fix, const GeoPoint& start);
  GeoPoint Find(const Fix& fix, const Walk& walk);
  void Add(std::int64_t since, const GeoPoint& begin, const GeoPoint& start);
  double RoomAt(const GeoPoint& place) const;
  GeoPoint FindRoom(GeoPoint near) const;

  std::filesystem::path file_;
  std::vector<Piece> pieces_;  // the oldest first
};

}  // namespace engine
