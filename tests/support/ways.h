#pragma once

#include <ostream>
#include <string>
#include <vector>

// Ways that somebody goes, as a device tells of them: with its errors, the same in each run.
namespace ways {

struct Position {
  int second = 0;  // since the way began
  double lat = 0, lng = 0;
};

enum class Kind { Walk, Rest, Ride, Trip };  // a trip: on foot, with rides

struct Way {
  std::string name;
  Kind kind = Kind::Walk;
  int seconds = 0, every = 1;  // between two positions
  int upTo = 0;                // each time another interval, from `every` to this
  double metres = 0;           // that its owner really goes; of a trip, those on foot

  // Each seed has errors of its own.
  std::vector<Position> Positions(unsigned seed = 0, double lat = 35.6812, double lng = 139.7671) const;

  struct Metres {
    double east = 0, north = 0;
  };
  Metres (*place)(double second) = nullptr;
  // Metres: an error that wanders, of which a share is left after a second, and one of each position.
  double wanders = 0, stays = 0, trembles = 0;
  double follows = 1;       // the share of it that a receiver takes over within a second
  double bends = 0;         // metres: what lies nearer to a straight line is left out
  double apart = 0;         // metres that the receiver waits for before it tells of a place
  int awake = 0;            // seconds of every two minutes in which the receiver tells of places
  int lost = 0, found = 0;  // seconds without a signal in between
  int elsewhere = 0;        // seconds in which the receiver still tells of the last place that it knows
  int strays = 0;           // positions, of which the last is 900 m off

  friend void PrintTo(const Way& way, std::ostream* out) { *out << way.name; }
};

const std::vector<Way>& All();
const Way& Named(const std::string& name);

}  // namespace ways
