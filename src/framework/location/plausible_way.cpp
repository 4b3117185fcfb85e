#include "framework/location/plausible_way.h"

#include <algorithm>
#include <utility>

#include "framework/maths/map_math.h"

namespace framework {

using engine::GeoPoint;

namespace {

// Returns the place nearest to `from` that is at most `jitter` metres away from `seen`.
GeoPoint Steady(const GeoPoint& from, const GeoPoint& seen, double jitter) {
  const double metres = MapMath::CalculateDistanceHubeny(from, seen);
  if (metres <= jitter) return from;
  const double share = 1 - jitter / metres;
  return from + GeoPoint{(seen.latitude - from.latitude) * share, (seen.longitude - from.longitude) * share};
}

}  // namespace

std::optional<PlausibleWay::Step> PlausibleWay::Next(double now) {
  // A position that is farther away than anybody runs is followed after kWait seconds. A ride ends after
  // kStop seconds.
  constexpr double kNear = 15, kFar = 100, kFarthest = 1000, kRide = 80, kOn = 50;  // metres
  constexpr double kWait = 15, kStop = 60;                                          // seconds
  constexpr double kOnFoot = 8, kOnRails = 100;  // highest speeds, in metres per second
  if (!next_) return std::nullopt;
  Step step = *next_;
  // After a silence, the player may be anywhere.
  const bool isAnywhere = step.seconds == 0 && now >= time_ + kStop;
  if (!isAnywhere) step.place = Steady(last_, step.place, step.jitter);
  const double metres = isAnywhere ? 0 : MapMath::CalculateDistanceHubeny(last_, step.place);
  const double seconds = std::max<double>({1., now - time_, double(step.seconds)}), speed = metres / seconds;
  // A ride begins gradually: from one position to the next, nobody gets faster by more than a run.
  const bool isLeap = metres > std::min(kFar, kNear + (leap_ ? 0 : (speed_ + kOnFoot) * seconds));
  const bool isRide = rodeAt_ && now < *rodeAt_ + kStop;
  if (isLeap && !(isRide && speed < kOnRails)) {
    if (!leap_) leap_ = {now, step.place};
    // The next errors of a receiver are about as large as the first one, but a ride goes on.
    const bool isAhead = metres > 1.5 * MapMath::CalculateDistanceHubeny(last_, leap_->place) &&
                         MapMath::CalculateDistanceHubeny(leap_->place, step.place) > kOn;
    if (!isAhead && now < leap_->time + kWait) return std::nullopt;
    if (metres > kFarthest) step.seconds = 0;  // the figure appears there, and paints nothing on the way
  }
  // Positions that tremble are as fast as a ride, but lead nowhere.
  if (speed <= kOnFoot) {
    fastFrom_.reset();
  } else {
    if (!fastFrom_) fastFrom_ = last_;
    if (MapMath::CalculateDistanceHubeny(*fastFrom_, step.place) > kRide) rodeAt_ = now;
  }
  time_ = now;
  speed_ = speed;
  leap_.reset();
  next_.reset();
  last_ = step.place;
  step.isOnFoot = step.seconds > 0 && speed <= kOnFoot;
  return step;
}

}  // namespace framework
