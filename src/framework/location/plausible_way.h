#pragma once

#include <optional>

#include "engine/geo/geo_point.h"

namespace framework {

// Which positions to follow. A leap that is taken back within seconds was wrong: whatever lies far from
// the last one is believed once the positions have stayed away for a while. On a ride that has been so, up to
// the next traffic lights.
class PlausibleWay {
 public:
  struct Step {
    engine::GeoPoint place;
    int seconds = 0;      // since the position before; 0 for a place that counts in any case
    bool isWalk = false;  // found out
  };
  explicit PlausibleWay(const engine::GeoPoint& begin) : last_(begin) {}

  void Hear(const Step& step) { next_ = step; }
  // Where to go, if that is new. `now` in seconds.
  std::optional<Step> Next(double now);

 private:
  engine::GeoPoint last_;
  std::optional<Step> next_;
  double time_ = 0;  // when it went to the last one
  std::optional<double> awaySince_;
  std::optional<double> rodeAt_;  // the last time
};

}  // namespace framework
