#pragma once

#include <glm/vec2.hpp>

namespace framework::AngleUtilities {

// Returns an angle equivalent to `from` and within half a turn of `to`, so that a camera turns the shorter
// way. Angles are in degrees. If `from` has to change, the result is a whole number.
float CorrectAngle(float from, float to);
inline glm::vec2 CorrectAngle(const glm::vec2& angle, const glm::vec2& idealAngle) {
  return {CorrectAngle(angle.x, idealAngle.x), CorrectAngle(angle.y, idealAngle.y)};
}

}  // namespace framework::AngleUtilities
