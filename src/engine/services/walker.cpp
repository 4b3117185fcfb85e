#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/services/fixes.h"

namespace engine {

DegreeSize DegreeAt(double latitude) {
  constexpr double kRadius = 6378137, kEccentricity = 0.00669437999014;  // the earth as the satellites see it
  const double phi = glm::radians(latitude);
  const double w = std::sqrt(1 - kEccentricity * std::sin(phi) * std::sin(phi));
  return {glm::radians(kRadius * (1 - kEccentricity) / (w * w * w)),
          glm::radians(kRadius * std::cos(phi) / w)};
}

Walker::Walker(const Fix& start, std::function<Steering()> steer)
    : place_{0, start.latitude, start.longitude}, steer_(std::move(steer)) {}

std::optional<Fix> Walker::At(std::int64_t now) {
  if (place_.time == 0) place_.time = now;
  // A machine that slept doesn't make the player leap.
  const double seconds = std::min<std::int64_t>(now - place_.time, 1000) / 1000.;
  place_.time = now;
  const Steering steering = steer_();
  if (steering.direction != glm::vec2(0)) {
    const glm::dvec2 way =
        glm::normalize(glm::dvec2(steering.direction)) * (steering.fast ? kFastPace : kPace) * seconds;
    const DegreeSize degree = DegreeAt(place_.latitude);
    place_.latitude = std::clamp(place_.latitude + way.y / degree.north, -85., 85.);
    place_.longitude = std::remainder(place_.longitude + way.x / degree.east, 360);
    const float heading = glm::degrees(std::atan2(steering.direction.x, steering.direction.y));
    place_.heading = heading < 0 ? heading + 360 : heading;
  }
  if (now - told_.time >= 1000) told_ = place_;
  return told_;
}

}  // namespace engine
