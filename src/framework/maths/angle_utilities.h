#pragma once

#include <glm/vec2.hpp>

namespace framework::AngleUtilities {

// Degrees. `from` itself within half a turn of `to`, or else the whole-degree equivalent that is, so that a
// camera turns the shorter way.
float CorrectAngle(float from, float to);
inline glm::vec2 CorrectAngle(const glm::vec2& angle, const glm::vec2& idealAngle) {
  return {CorrectAngle(angle.x, idealAngle.x), CorrectAngle(angle.y, idealAngle.y)};
}

}  // namespace framework::AngleUtilities
