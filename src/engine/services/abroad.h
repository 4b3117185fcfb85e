#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <vector>

#include "engine/services/fixes.h"

namespace engine {

// Lays what is walked outside of the area where the app is used into it. A place abroad lies in one place
// here for good, whoever tells of it and whenever, and its neighbours beside it: so each moment has one
// place.
//
// The way makes the pieces of this map as it goes on. A new one lies beside its neighbour. Where that would
// be in the sea, and after a journey, it lies on the nearest land that has room for a walk and holds none
// yet.
class Abroad {
 public:
  struct Area {
    std::function<bool(const GeoPoint&)> reaches;  // who is there stays there
    std::function<bool(const GeoPoint&)> isLand;
    GeoPoint entrance;  // whoever was never there begins near it
  };
  // Of one teller: this device, or a file.
  struct Walk {
    GeoPoint place;                   // where it has come to, or begins
    std::optional<GeoPoint> start{};  // where the player wants all to lie that nobody has told of yet
    Fix seen{};                       // the last one, as it was
  };

  explicit Abroad(std::filesystem::path file);

  std::optional<Area> area;  // none as long as nobody knows
  // Whether the player wants that. None before the answer; a yes holds for good once something lies here.
  std::optional<bool> isWanted;
  std::int64_t told;  // the time of the newest fix that was laid here

  bool IsOutside(const GeoPoint& place) const { return area && !area->reaches(place); }
  // What the player doesn't want here stays as it is.
  void Lay(Fix& fix, Walk& walk);

 private:
  struct Piece {
    std::int64_t since = 0;  // Unix milliseconds. Older walks had been told when the player chose a start
    GeoPoint begin, start;   // its middle, as it is and as it lies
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
