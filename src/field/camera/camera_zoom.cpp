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

// Whoever sets it while a button is held has the last word.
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
  if (button_ && closer != button_->closer) {  // let go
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
    // By a share of what is still to go, or quick fingers would fall from the country onto the street.
    const float distance = std::max(1.f, -idealAmountZ() - kZoomSetting.amountMin);
    ideal() = -kZoomSetting.amountMin - distance * std::exp(*pinch * kZoomSetting.amountScaling);
  }
  if (!staged) KeepToRows(pinch.has_value());
  const float before = amountZ();
  if (!pose_.EaseAmount((staged ? kZoomSetting.amountSmooth1 : kZoomSetting.amountSmooth) * delta))
    return false;
  // However fast it leaves the near view, it is once seen from that one's end: see CameraTurning.
  if (before > -kZoomSetting.amountMid) pose_.amount.z = std::max(amountZ(), -kZoomSetting.amountMid);
  zoomLevelIndex_ = CalculateZoomLevelIndex(idealAmountZ());
  return true;
}

void CameraZoom::KeepToRows(bool pinched) {
  const float far = kZoomLevels[GetFarLimit()].distance, near = kZoomLevels[GetNearLimit()].distance;
  float z = idealAmountZ();
  if (!pinched) z = nearViewLockMode_ == ViewLockMode::Normal ? std::max(far, z) : std::min(near, z);
  z = std::clamp(z, -10000 - kZoomSetting.amountMax, 1 - kZoomSetting.amountMin);
  // Beyond the limits it gives way, and comes back by a tenth in every frame.
  if (z < far) {
    z = far + .9f * (z - far);
  } else if (z > near) {
    z = near + .9f * (z - near);
  }
  ideal() = z;
}

}  // namespace field
