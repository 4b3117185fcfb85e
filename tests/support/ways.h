#pragma once

#include <ostream>
#include <string>
#include <vector>

// Simulated walks, rides and rests as a device reports them, with errors that are the same in each run.
namespace ways {

struct Position {
  int second = 0;  // since the way began
  double lat = 0, lng = 0;
};

enum class Kind { Walk, Rest, Ride, Trip };  // Trip: a walk with rides on the way

struct Way {
  std::string name;
  Kind kind = Kind::Walk;
  int seconds = 0, every = 1;  // interval between positions
  int upTo = 0;                // if set, intervals vary from `every` to this
  double metres = 0;           // true distance; for a trip, only on foot

  // Returns the reported positions. Each seed has different errors.
  std::vector<Position> Positions(unsigned seed = 0, double lat = 35.6812, double lng = 139.7671) const;

  struct Metres {
    double east = 0, north = 0;
  };
  Metres (*place)(double second) = nullptr;
  // Errors in metres: `wanders` is a lasting one, of which the share `stays` is left after a second;
  // `trembles` is independent for each position.
  double wanders = 0, stays = 0, trembles = 0;
  double follows = 1;       // share of a movement that the receiver follows within a second
  double bends = 0;         // metres; positions closer to a straight line are left out
  double apart = 0;         // metres between two reported positions
  int awake = 0;            // seconds of every two minutes in which positions are reported
  int lost = 0, found = 0;  // seconds at which the signal is lost and found again
  int elsewhere = 0;        // seconds in which the receiver still reports an old place
  int strays = 0;           // wrong positions, the last of which is 900 m off

  friend void PrintTo(const Way& way, std::ostream* out) { *out << way.name; }
};

const std::vector<Way>& All();
const Way& Named(const std::string& name);

}  // namespace ways
