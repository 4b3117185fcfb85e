#include "devtools/walk/guide.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace devtools {

using engine::Fix;
using engine::GeoPoint;

namespace {

GeoPoint Sum(const GeoPoint& a, const GeoPoint& b) {
  return {a.latitude + b.latitude, a.longitude + b.longitude};
}
GeoPoint Difference(const GeoPoint& a, const GeoPoint& b) {
  return {a.latitude - b.latitude, a.longitude - b.longitude};
}

}  // namespace

void Guide::GoTo(const GeoPoint& place, double metresPerSecond) {
  target_ = place;
  pace_ = metresPerSecond;
  standsStill_ = false;
}

void Guide::StandAt(const GeoPoint& place) {
  last_.place = place;
  standsStill_ = true;
}

void Guide::Leave() {
  target_.reset();
  shift_ = {};
  standsStill_ = false;
}

std::optional<Fix> Guide::At(std::int64_t now) {
  if (standsStill_) {
    last_.time = now;
    return last_;
  }
  std::optional<Fix> fix = source_->At(now);
  if (!fix) return std::nullopt;
  if (last_.time == 0) last_ = *fix;
  const double seconds = static_cast<double>(fix->time - last_.time) / 1000;
  if (seconds <= 0) return last_;
  const GeoPoint place = fix->place;
  if (target_) {
    fix->place = last_.place;
    fix->heading = last_.heading;
    last_ = *fix;
    StepTowardsTarget(seconds);
    shift_ = Difference(last_.place, place);
  } else {
    fix->place = Sum(place, shift_);
    last_ = *fix;
  }
  return last_;
}

void Guide::StepTowardsTarget(double seconds) {
  const engine::DegreeSize degree = engine::DegreeAt(last_.place.latitude);
  const GeoPoint way = Difference(*target_, last_.place);
  const glm::dvec2 metres(way.longitude * degree.east, way.latitude * degree.north);
  if (metres != glm::dvec2(0))
    last_.heading = static_cast<float>(std::fmod(glm::degrees(std::atan2(metres.x, metres.y)) + 360, 360));
  const double share = pace_ * seconds / glm::length(metres);
  if (share < 1) {
    last_.place = Sum(last_.place, {way.latitude * share, way.longitude * share});
  } else {  // also if `share` is NaN, because the player has already arrived
    last_.place = *target_;
    target_.reset();
  }
}

}  // namespace devtools
