#pragma once

#include <optional>

#include "engine/geo/geo_point.h"

namespace framework {

// Decides which positions to follow, and how far. Positions jitter even while the player stands still, so the
// followed place moves only as far as it must. A leap that is taken back within seconds was an error, so a
// position far from the last one is followed only if the positions stay away for a while, or lead farther, as
// on a ride. During a ride, and for a minute after it, far positions are followed immediately.
class PlausibleWay {
 public:
  struct Step {
    engine::GeoPoint place;
    int seconds = 0;        // seconds since the previous position; 0 after a leap that nobody walks
    double jitter = 0;      // metres that the player may be away from the followed place
    bool isOnFoot = false;  // not too fast for it; set by Next
  };
  explicit PlausibleWay(const engine::GeoPoint& begin) : last_(begin) {}

  void Hear(const Step& step) { next_ = step; }
  // Returns the place to follow, if there is a new position. `now` is in seconds.
  std::optional<Step> Next(double now);

 private:
  engine::GeoPoint last_;
  std::optional<Step> next_;
  double time_ = -1e9;  // of the last plausible position
  double speed_ = 0;    // on the way to it, in metres per second
  struct Leap {
    double time = 0;
    engine::GeoPoint place;
  };
  std::optional<Leap> leap_;                  // to the first far position, as long as none was followed
  std::optional<engine::GeoPoint> fastFrom_;  // where the player began to move faster than on foot
  std::optional<double> rodeAt_;              // when the player was last on a ride
};

}  // namespace framework
