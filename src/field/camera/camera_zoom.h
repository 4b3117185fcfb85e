#pragma once

#include <array>
#include <optional>

#include "field/camera/transform_parameter.h"
#include "field/camera/zoom_levels.h"

namespace field {

// Controls the distance of the viewpoint behind the pivot. The zoom buttons choose a row of kZoomLevels,
// where higher rows are nearer to the ground; a pinch sets any distance. Part of the camera rig.
class CameraZoom {
 public:
  // -- Rows
  void ChangeZoomLevel(bool up);
  void SetZoomLevelIndex(int zoomLevelIndex);
  int zoomLevelIndex() const { return zoomLevelIndex_; }
  int dispZoomLevelIndex() const { return maxZoomLevelIndex() - zoomLevelIndex_; }  // as shown to the player
  static constexpr int maxZoomLevelIndex() { return static_cast<int>(kZoomLevels.size()) - 1; }
  static constexpr int minZoomLevelIndex() { return 0; }
  const std::array<int, 3>& tiles() const;
  // Limits the zoom to the rows that a mode of the map allows.
  void SetNearViewLock(ViewLockMode value, bool force);
  ViewLockMode nearViewLock() const { return nearViewLockMode_; }
  int GetNearLimit() const { return LimitsOf(nearViewLockMode_).near; }
  int GetFarLimit() const { return LimitsOf(nearViewLockMode_).far; }
  bool isZoomLevelMax() const { return idealAmountZ() >= kZoomLevels[GetNearLimit()].distance; }
  bool isZoomLevelMin() const { return idealAmountZ() <= kZoomLevels[GetFarLimit()].distance; }

  // -- The distance, as a negative number
  float idealAmountZ() const { return pose_.idealAmount.z; }
  void SetIdealAmountZ(float z);
  float amountZ() const { return pose_.amount.z; }  // the current value, which moves to the ideal one
  bool isViewpointStopped() const;
  // Returns 0 at the smallest distance, and 1 from `distance` on.
  float FarnessTo(float distance) const;

  // -- For the rig
  void Begin(const engine::Object& viewpoint) { pose_ = TransformParameter(viewpoint); }
  // Follows the zoom buttons. `closer` is true while the button that leads closer is held, false for the
  // other one, and nullopt for none. Even a very short press leads to the next row. Called every frame.
  void FollowButton(std::optional<bool> closer, float delta);
  // Moves the viewpoint, and returns whether the distance has changed. A `pinch` above 0 leads away from the
  // ground. `staged` means that a screen moves the camera, which is then slower and may go beyond the rows.
  bool Update(std::optional<float> pinch, bool staged, float delta);

 private:
  struct Button {
    bool closer;
    int row;     // the row that the zoom reaches at least
    float pace;  // zoom speed until that row is reached
  };

  float& ideal() { return pose_.idealAmount.z; }
  int NextRow(bool closer) const;
  void SetRow(int row);
  void KeepToRows(bool pinched);

  TransformParameter pose_;
  std::optional<Button> button_;  // set while a zoom button is held
  int zoomLevelIndex_ = kFirstZoom;
  ViewLockMode nearViewLockMode_ = ViewLockMode::Normal;
};

}  // namespace field
