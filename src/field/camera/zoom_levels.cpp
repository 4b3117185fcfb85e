#include "field/camera/zoom_levels.h"

#include <algorithm>
#include <cmath>
#include <glm/trigonometric.hpp>

#include "tiles/convert.h"

namespace field {

namespace {

constexpr float kFarthest = -kZoomLevels[kFarthestZoom].distance;
constexpr float kWiderFrom = kFarthest / 8;  // beyond this distance, the field of view grows

float HeightTo(const glm::vec2& ground, float aspectRatio) {
  return std::max(ground.y, ground.x / aspectRatio);
}
float HeightFrom(float distance) { return 2 * distance * std::tan(glm::radians(kMapFieldOfView / 2)); }

// Far from the ground, the field of view grows with the distance. Returns the exponent by which the visible
// ground therefore grows faster than the distance.
float Widening(float aspectRatio) {
  return std::log(HeightToSeeCountry(aspectRatio, 0) / HeightFrom(kFarthest)) /
         std::log(kFarthest / kWiderFrom);
}

}  // namespace

glm::vec2 SizeTurned(const glm::vec2& size, float yaw) {
  const float turn = glm::radians(yaw), along = std::abs(std::cos(turn)), across = std::abs(std::sin(turn));
  return {along * size.x + across * size.y, across * size.x + along * size.y};
}

float HeightToSeeCountry(float aspectRatio, float yaw) {
  constexpr glm::vec2 kFree(.98f, .8f);  // share of the picture between the controls at its edges
  const glm::vec3 size = tiles::Convert::CalculateWorldPosition(kCountry.southWest, kCountry.northEast);
  return HeightTo(SizeTurned({size.x, size.z}, yaw) / kFree, aspectRatio);
}

glm::vec2 GroundSeenFrom(float distance, float aspectRatio) {
  const float farther = std::max(1.f, distance / kWiderFrom);
  return glm::vec2(aspectRatio, 1) * (HeightFrom(distance) * std::pow(farther, Widening(aspectRatio)));
}

float DistanceToSee(const glm::vec2& ground, float aspectRatio) {
  const float farther = HeightTo(ground, aspectRatio) / HeightFrom(kWiderFrom);
  return kWiderFrom * (farther > 1 ? std::pow(farther, 1 / (1 + Widening(aspectRatio))) : farther);
}

float FieldOfViewFrom(float distance, float aspectRatio) {
  if (distance <= kWiderFrom) return kMapFieldOfView;
  return glm::degrees(2 * std::atan(GroundSeenFrom(distance, aspectRatio).y / (2 * distance)));
}

ZoomLimits LimitsOf(ViewLockMode mode) {
  switch (mode) {
    case ViewLockMode::NearViewLock:
      return {kFarthestZoom, kNearViewLastZoom};
    case ViewLockMode::NoteViewLock:
      return {kFarViewLastZoom, kFarViewFirstZoom};
    default:
      return {kFarthestZoom, kNearestZoom};
  }
}

int RowOnEntering(ViewLockMode mode, int row) {
  switch (mode) {
    case ViewLockMode::NearViewLock:
      return std::min(row, kNearViewFirstZoom);
    case ViewLockMode::NoteViewLock:
      return std::clamp(row, kFarViewLastZoom, kFarViewFirstZoom);
    default:
      return row;
  }
}

int CalculateZoomLevelIndex(float idealAmountZ) {
  const auto nearest = std::ranges::min_element(
      kZoomLevels, {}, [=](const ZoomLevelInfo& row) { return std::abs(row.distance - idealAmountZ); });
  return std::max(1, static_cast<int>(nearest - kZoomLevels.begin()));
}

}  // namespace field
