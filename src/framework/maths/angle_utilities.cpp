#include "framework/maths/angle_utilities.h"

#include <cmath>

namespace framework::AngleUtilities {

float CorrectAngle(float from, float to) {
  if (std::abs(from - to) <= 180) return from;
  const double whole = std::nearbyint(from);  // rounds halves to even
  const double turned = whole - 360 * std::floor(whole / 360);
  const double near = turned + 360 * std::floor(std::nearbyint(to) / 360);
  if (near - to > 180) return static_cast<float>(near - 360);
  if (near - to < -180) return static_cast<float>(near + 360);
  return static_cast<float>(near);
}

}  // namespace framework::AngleUtilities
