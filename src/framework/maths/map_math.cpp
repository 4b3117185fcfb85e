#include "framework/maths/map_math.h"

#include <cmath>

#include "framework/maths/mathd.h"

namespace framework::MapMath {

// The order of the operations is fixed, so that every client gets the same digits.
double CalculateDistanceHubeny(const engine::GeoPoint& location0, const engine::GeoPoint& location1) {
  constexpr double a = 6378137.0, e2 = 0.00669437999019758, m0 = 6335439.32729246;  // the WGS 84 ellipsoid
  const double mean = (location0.latitude + location1.latitude) * Mathd::PI / 180 * 0.5;
  const double longitude = (location0.longitude - location1.longitude) * Mathd::PI / 180;
  const double s = std::sin(mean);
  const double w = std::sqrt(s * (s * -e2) + 1);
  const double n = a / w, m = m0 / (w * (w * w));
  const double x = std::cos(mean) * (longitude * n);
  const double y = (location0.latitude - location1.latitude) * Mathd::PI / 180 * m;
  return std::sqrt(x * x + y * y);
}

}  // namespace framework::MapMath
