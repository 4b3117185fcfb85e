#include "field/camera/camera_zoom.h"

#include <algorithm>
#include <cmath>

#include "field/camera/camera_settings.h"

namespace field {

namespace {

constexpr ViewpointSetting kZoomSetting;

}  // namespace

// ---- Rows

void CameraZoom::SetRow(int row) {
  zoomLevelIndex_ = row;
  SetIdealAmountZ(kZoomLevels[row].distance);
}

int CameraZoom::NextRow(bool closer) const {
  return closer ? std::min(zoomLevelIndex_ + 1, GetNearLimit())
                : std::max(zoomLevelIndex_ - 1, GetFarLimit());
}

void CameraZoom::ChangeZoomLevel(bool up) { SetRow(NextRow(up)); }

void CameraZoom::SetZoomLevelIndex(int zoomLevelIndex) {
  SetRow(std::clamp(zoomLevelIndex, kFarthestZoom, kNearestZoom));
}

void CameraZoom::SetNearViewLock(ViewLockMode value, bool force) {
  if (!force && value == nearViewLockMode_) return;
  nearViewLockMode_ = value;
  const int row = RowOnEntering(value, zoomLevelIndex_);
  if (row != zoomLevelIndex_) SetRow(row);
}

const std::array<int, 3>& CameraZoom::tiles() const {
  return kZoomLevels[std::clamp(zoomLevelIndex_, minZoomLevelIndex(), maxZoomLevelIndex())].tileZooms;
}

// ---- The distance

// Also ends the effect of a held zoom button, which would otherwise override the new distance.
void CameraZoom::SetIdealAmountZ(float z) {
  ideal() = z;
  button_.reset();
}

bool CameraZoom::isViewpointStopped() const {
  const float now = amountZ(), ideal = idealAmountZ();
  return std::abs(now - ideal) <= .005f * std::max(std::abs(now), std::abs(ideal));
}

float CameraZoom::FarnessTo(float distance) const {
  return std::clamp((-amountZ() - kZoomSetting.amountMin) / (distance - kZoomSetting.amountMin), 0.f, 1.f);
}

void CameraZoom::FollowButton(std::optional<bool> closer, float delta) {
  const auto isBefore = [this](float z) {
    const float end = kZoomLevels[button_->row].distance;
    return button_->closer ? z < end : z > end;
  };
  if (button_ && closer != button_->closer) {  // the button was released
    if (isBefore(amountZ())) SetRow(button_->row);
    button_.reset();
  }
  if (!closer) return;
  if (!button_) {
    const int row = NextRow(*closer);
    const float way = std::abs(std::log(kZoomLevels[row].distance / ideal()));
    button_ = {*closer, row, std::max(way / kZoomSetting.buttonClick, kZoomSetting.buttonPace)};
  }
  const float pace = isBefore(ideal()) ? button_->pace : kZoomSetting.buttonPace;
  ideal() = std::clamp(ideal() * std::exp((*closer ? -1 : 1) * pace * delta),
                       kZoomLevels[GetFarLimit()].distance, kZoomLevels[GetNearLimit()].distance);
}

bool CameraZoom::Update(std::optional<float> pinch, bool staged, float delta) {
  if (pinch) {
    // A pinch changes the distance by a factor, so that a quick pinch doesn't lead from the whole country
    // onto the street.
    const float distance = std::max(1.f, -idealAmountZ() - kZoomSetting.amountMin);
    ideal() = -kZoomSetting.amountMin - distance * std::exp(*pinch * kZoomSetting.amountScaling);
  }
  if (!staged) KeepToRows(pinch.has_value());
  zoomLevelIndex_ = CalculateZoomLevelIndex(idealAmountZ());
  const float before = amountZ();
  if (!pose_.EaseAmount((staged ? kZoomSetting.amountSmooth1 : kZoomSetting.amountSmooth) * delta))
    return false;
  // Stops for one frame at the limit of the near view, however fast the camera leaves it, because
  // CameraTurning needs a picture from there.
  if (before > -kZoomSetting.amountMid) pose_.amount.z = std::max(amountZ(), -kZoomSetting.amountMid);
  return true;
}

void CameraZoom::KeepToRows(bool pinched) {
  const float far = kZoomLevels[GetFarLimit()].distance, near = kZoomLevels[GetNearLimit()].distance;
  float z = idealAmountZ();
  if (!pinched) z = nearViewLockMode_ == ViewLockMode::Normal ? std::max(far, z) : std::min(near, z);
  z = std::clamp(z, -10000 - kZoomSetting.amountMax, 1 - kZoomSetting.amountMin);
  // Beyond the limits, the distance gives way like a spring, and returns by a tenth in every frame.
  if (z < far) {
    z = far + .9f * (z - far);
  } else if (z > near) {
    z = near + .9f * (z - near);
  }
  ideal() = z;
}

}  // namespace field
