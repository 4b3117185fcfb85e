#pragma once

#include <array>
#include <optional>

#include "field/camera/transform_parameter.h"
#include "field/camera/zoom_levels.h"

namespace field {

// How far the viewpoint lies behind the pivot: by rows, of which a higher one is nearer to the ground, or as
// a pinch leaves it. Part of the camera rig.
class CameraZoom {
 public:
  // -- Rows
  void ChangeZoomLevel(bool up);
  void SetZoomLevelIndex(int zoomLevelIndex);
  int zoomLevelIndex() const { return zoomLevelIndex_; }
  int dispZoomLevelIndex() const { return maxZoomLevelIndex() - zoomLevelIndex_; }  // as the player reads it
  static constexpr int maxZoomLevelIndex() { return static_cast<int>(kZoomLevels.size()) - 1; }
  static constexpr int minZoomLevelIndex() { return 0; }
  const std::array<int, 3>& tiles() const;
  // Some modes of the map keep to a part of the rows.
  void SetNearViewLock(ViewLockMode value, bool force);
  ViewLockMode nearViewLock() const { return nearViewLockMode_; }
  int GetNearLimit() const { return LimitsOf(nearViewLockMode_).near; }
  int GetFarLimit() const { return LimitsOf(nearViewLockMode_).far; }
  bool isZoomLevelMax() const { return idealAmountZ() >= kZoomLevels[GetNearLimit()].distance; }
  bool isZoomLevelMin() const { return idealAmountZ() <= kZoomLevels[GetFarLimit()].distance; }

  // -- The distance, as a negative number
  float idealAmountZ() const { return pose_.idealAmount.z; }
  void SetIdealAmountZ(float z);
  float amountZ() const { return pose_.amount.z; }  // on the way there
  bool isViewpointStopped() const;
  // 1 from this distance on, 0 at the nearest.
  float FarnessTo(float distance) const;

  // -- For the rig
  void Begin(const engine::Object& viewpoint) { pose_ = TransformParameter(viewpoint); }
  // In each frame: whether the button that leads closer is held, or the other one, or none. However short the
  // press is, it leads to the next row.
  void FollowButton(std::optional<bool> closer, float delta);
  // Whether the distance has changed. Above 0, a pinch leads away from the ground. A screen that moves the
  // camera does so slowly, and may go beyond the rows.
  bool Update(std::optional<float> pinch, bool staged, float delta);

 private:
  struct Button {
    bool closer;
    int row;     // to which it leads at least
    float pace;  // up to there
  };

  float& ideal() { return pose_.idealAmount.z; }
  int NextRow(bool closer) const;
  void SetRow(int row);
  void KeepToRows(bool pinched);

  TransformParameter pose_;
  std::optional<Button> button_;  // while it is held
  int zoomLevelIndex_ = kFirstZoom;
  ViewLockMode nearViewLockMode_ = ViewLockMode::Normal;
};

}  // namespace field
