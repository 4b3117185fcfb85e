#include "field/camera/camera_turning.h"

#include <algorithm>

#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "field/camera/camera_settings.h"
#include "field/camera/cross_fade_camera.h"
#include "field/world/map.h"

namespace field {

using engine::Lerp;

namespace {

constexpr PivotSetting kTurningSetting;

// Returns the equivalent of `angle` that lies within half a turn of `to`.
float NearestTurn(float angle, float to) {
  while (to - angle > 180) angle += 360;
  while (angle - to > 180) angle -= 360;
  return angle;
}

}  // namespace

void CameraTurning::ResetRotation() {
  streetYaw_.reset();
  const int yaw = static_cast<int>(engine::RoundHalfEven(pose_.idealAngle.y));
  const int rest = yaw % 360;
  pose_.idealAngle.y = static_cast<float>(yaw - rest + (rest > 180 ? 360 : rest < -180 ? -360 : 0));
}

bool CameraTurning::compassTurns() const {
  return compassAndGyroMode_ && !isFromAfar_ && rig_.zoom().nearViewLock() == ViewLockMode::Normal;
}

// ---- Each frame

void CameraTurning::Update(float delta) {
  const bool isLocked = rig_.zoom().nearViewLock() != ViewLockMode::Normal;
  const float farness = isLocked ? 1 : rig_.zoom().FarnessTo(ViewpointSetting().amountMid);
  UpdateHeight(farness, delta);
  const AngleLimits pitch = UpdateLimits(farness);
  UpdateNorth();
  FollowFingers(pitch);
  if (compassTurns()) {
    const engine::Object* followed = followUpMode_ ? rig_.target().followUpTransform() : nullptr;
    const glm::quat rotation = followed != nullptr ? followed->rotation() : followUpRotation_;
    pose_.idealAngle.y = NearestTurn(engine::ToEuler(rotation).y, pose_.idealAngle.y);
  }
  smooth_ = std::min(smooth_ + kTurningSetting.angleSmoothGain * delta, kTurningSetting.angleSmooth);
  if (!pose_.EaseAngle(smooth_ * delta, pitch)) return;
  rig_.pivot().SetLocalRotation(engine::FromEuler({pose_.angle, 0}));
  onRotationChanged_.Raise(pose_.angle);
}

void CameraTurning::UpdateHeight(float farness, float delta) {
  const float smooth = kTurningSetting.amountSmooth * delta;
  const bool raised = rig_.target().raisesPivot() || pose_.angle.x < kTurningSetting.angleMin0;
  amountMin_ = Lerp(amountMin_, raised ? kTurningSetting.amountMin : 0, smooth);
  amountMax_ = Lerp(amountMax_, raised ? kTurningSetting.amountMax : 0, smooth);
  const glm::vec3 before = pose_.amount;
  pose_.idealAmount.y = pose_.amount.y = Lerp(amountMin_, amountMax_, farness);
  pose_.EaseAmount(smooth);
  if (pose_.amount != before) rig_.pivot().SetLocalPosition(pose_.amount);
}

// Returns the limits of the pitch. Outside the near view, the camera looks straight down; on returning to the
// near view, it gets its earlier pitch back. Both changes come a frame late, so that a picture of the old
// view can fade over the new one.
AngleLimits CameraTurning::UpdateLimits(float farness) {
  const auto fade = [this] {
    constexpr float kSeconds = .25f;
    if (auto* camera = rig_.map().crossFade.get()) camera->BeginCrossfade(kSeconds);
  };
  if (farness < 1) {
    if (!std::exchange(changeAngle_, true) && pose_.angle.x > kTurningSetting.angleMax) {
      fade();
      return {kTurningSetting.angleMin2, kTurningSetting.angleMax2};
    }
    if (const auto pitch = std::exchange(nearPitch_, std::nullopt)) pose_.idealAngle.x = *pitch;
    return {kTurningSetting.angleMin, kTurningSetting.angleMax};
  }
  if (!changeAngle_) return {kTurningSetting.angleMin2, kTurningSetting.angleMax2};
  if (!nearPitch_) {
    nearPitch_ = pose_.idealAngle.x;
    fade();
    return {kTurningSetting.angleMin, kTurningSetting.angleMax};
  }
  changeAngle_ = false;
  pose_.idealAngle.x = kTurningSetting.angleMax2;
  return {kTurningSetting.angleMax2, kTurningSetting.angleMax2};
}

// Turns north up when the region maps appear. Back on the street, restores the yaw, unless the player has
// turned the map in the meantime.
void CameraTurning::UpdateNorth() {
  const MainCamera* camera = rig_.map().mainCamera.get();
  const bool isFromAfar = camera != nullptr && camera->IsMode(MainCamera::Percent);
  if (std::exchange(isFromAfar_, isFromAfar) == isFromAfar) return;
  const float yaw = pose_.idealAngle.y;
  smooth_ = 0;
  if (isFromAfar) {
    ResetRotation();
    streetYaw_ = yaw;
  } else {
    pose_.idealAngle.y = std::exchange(streetYaw_, std::nullopt).value_or(yaw);
  }
}

void CameraTurning::FollowFingers(const AngleLimits& pitch) {
  GestureInput& fingers = rig_.gestures();
  if (!fingers.twist && !fingers.rotation) return;
  smooth_ = kTurningSetting.angleSmooth;
  streetYaw_.reset();
  glm::vec2& angle = pose_.idealAngle;
  if (const auto twist = std::exchange(fingers.twist, std::nullopt)) {
    angle.y += *twist * kTurningSetting.angleScaling1;
    fingers.rotation.reset();
  } else if (const auto rotation = std::exchange(fingers.rotation, std::nullopt)) {
    angle.x = std::clamp(angle.x + rotation->x * kTurningSetting.angleScaling.x, pitch.min, pitch.max);
    angle.y += rotation->y * kTurningSetting.angleScaling.y;
  }
}

}  // namespace field
