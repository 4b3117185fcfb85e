#include "field/meshes/map_utilities.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <limits>

#include "engine/scene/maths.h"

namespace field::MapUtilities {

glm::vec4 CalcAreaColor(const MapColorSetting& mapColorSetting, float ratio, bool valid) {
  if (!valid) return mapColorSetting.invalidGroundColor;
  // A share exactly on a limit belongs to the area below it.
  const float r = std::clamp(ratio - 1e-5f, 0.f, 1.f);
  const auto& areas = mapColorSetting.percentAreas;
  for (std::size_t i = 1; i < areas.size(); ++i) {
    if (areas[i].limit < r) continue;
    const MapColorSetting::PercentArea &from = areas[i - 1], &to = areas[i];
    const float width = std::max(to.limit - from.limit, std::numeric_limits<float>::min());
    return glm::mix(from.groundColor, to.groundColor, std::clamp((r - from.limit) / width, 0.f, 1.f));
  }
  return {.5f, .5f, .5f, 1};
}

bool IsLine(int cx, int cy, int nx, int ny, const glm::vec3& posC, const glm::vec3& posN, float tileWidth) {
  if (cy == 0 && ny == 0) return (cx & nx) == 0;
  const float border = tileWidth / 2;
  if (posC.x == posN.x && std::abs(posC.x) == border) return false;
  if (posC.z == posN.z && std::abs(posC.z) == border) return false;
  return (cy & ny) == 0;
}

glm::vec3 CalcJointOffset(const glm::vec3& v0, const glm::vec3& v1, float lineWidth) {
  const glm::vec3 middle = v0 + v1;
  const float cosineOfHalf = glm::length(middle) / 2;  // the cosine of half the turn
  if (cosineOfHalf < 1e-5f) return glm::vec3(0);       // the second edge goes straight back
  return middle * (lineWidth / (2 * cosineOfHalf * std::max(.5f, cosineOfHalf)));
}

float DeltaAngleRad(float radCurrent, float radTarget) {
  constexpr float degrees = 57.29578f;
  return engine::DeltaAngle(radCurrent * degrees, radTarget * degrees);
}

}  // namespace field::MapUtilities
