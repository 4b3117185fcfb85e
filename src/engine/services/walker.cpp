/*
 * Moves a position on the earth by steering. Each call of Walker::At takes the time since the call
 * before, makes a way in metres of it and the steering, and turns the metres into degrees with
 * DegreeAt. Way goes from degrees to metres with the same scale.
 */
#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/services/fixes.h"

namespace engine {

DegreeSize DegreeAt(double latitude) {
  constexpr double kRadius = 6378137, kEccentricity = 0.00669437999014;  // the earth as GPS defines it
  const double phi = glm::radians(latitude);
  const double w = std::sqrt(1 - kEccentricity * std::sin(phi) * std::sin(phi));
  return {glm::radians(kRadius * (1 - kEccentricity) / (w * w * w)),
          glm::radians(kRadius * std::cos(phi) / w)};
}

glm::dvec2 Way(const GeoPoint& from, const GeoPoint& to) {
  const DegreeSize degree = DegreeAt(from.latitude);
  // The remainder takes the short way over the date line: from 179 to -179, the difference of -358
  // becomes 2 degrees east.
  return {std::remainder(to.longitude - from.longitude, 360) * degree.east,
          (to.latitude - from.latitude) * degree.north};
}

Walker::Walker(const GeoPoint& start, std::function<Steering()> steer)
    : now_{0, start}, steer_(std::move(steer)) {}

std::optional<Fix> Walker::At(std::int64_t now) {
  // Time 0 stands for no earlier call, so the first call covers no distance.
  if (now_.time == 0) now_.time = now;
  // At most a second, so that the player doesn't leap ahead after the machine has slept.
  const double seconds = std::min<std::int64_t>(now - now_.time, 1000) / 1000.;
  now_.time = now;
  const Steering steering = steer_();
  if (steering.direction != glm::vec2(0)) {
    const glm::dvec2 way =
        glm::normalize(glm::dvec2(steering.direction)) * (steering.fast ? kFastPace : kPace) * seconds;
    auto& [latitude, longitude] = now_.place;
    const DegreeSize degree = DegreeAt(latitude);
    // Staying off the poles keeps degree.east, by which the next line divides, well above 0 in
    // later calls.
    latitude = std::clamp(latitude + way.y / degree.north, -85., 85.);
    longitude = std::remainder(longitude + way.x / degree.east, 360);
    // With x as the first argument, 0 is north and angles grow clockwise: (-1, 0) gives -90, which
    // becomes 270.
    const float heading = glm::degrees(std::atan2(steering.direction.x, steering.direction.y));
    now_.heading = heading < 0 ? heading + 360 : heading;
  }
  return now_;
}

}  // namespace engine
