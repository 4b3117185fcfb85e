#include "field/camera/zoom_levels.h"

#include <algorithm>
#include <cmath>
#include <glm/trigonometric.hpp>

namespace field {

glm::vec2 GroundSeenFrom(float distance, float aspectRatio) {
  return glm::vec2(aspectRatio, 1) * (2 * distance * std::tan(glm::radians(kMapFieldOfView / 2)));
}

float DistanceToSee(const glm::vec2& ground, float aspectRatio) {
  return std::max(ground.y, ground.x / aspectRatio) / GroundSeenFrom(1, aspectRatio).y;
}

ZoomLimits LimitsOf(ViewLockMode mode) {
  switch (mode) {
    case ViewLockMode::NearViewLock:
      return {ZoomLevel_StopFarIndex, ZoomLevel_NearView_StopIndex};
    case ViewLockMode::NoteViewLock:
      return {ZoomLevel_FarView_StopIndex, ZoomLevel_FarView_InitIndex};
    default:
      return {ZoomLevel_StopFarIndex, ZoomLevel_StopNearIndex};
  }
}

int RowOnEntering(ViewLockMode mode, int row) {
  switch (mode) {
    case ViewLockMode::NearViewLock:
      return std::min(row, ZoomLevel_NearView_InitIndex);
    case ViewLockMode::NoteViewLock:
      return std::clamp(row, ZoomLevel_FarView_StopIndex, ZoomLevel_FarView_InitIndex);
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
