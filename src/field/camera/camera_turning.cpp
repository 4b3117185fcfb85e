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

// The equivalent of an angle that lies within half a turn of another.
float NearestTurn(float angle, float to) {
  while (to - angle > 180) angle += 360;
  while (angle - to > 180) angle -= 360;
  return angle;
}

}  // namespace

void CameraTurning::ResetRotation() {
  m_StreetYaw.reset();
  const int yaw = static_cast<int>(engine::RoundHalfEven(m_Parameter.idealAngle.y));
  const int rest = yaw % 360;
  m_Parameter.idealAngle.y = static_cast<float>(yaw - rest + (rest > 180 ? 360 : rest < -180 ? -360 : 0));
}

bool CameraTurning::compassTurns() const {
  return m_CompassAndGyroMode && m_Rig.zoom().nearViewLock() == ViewLockMode::Normal;
}

// ---- Each frame

void CameraTurning::Update(float delta) {
  const bool isLocked = m_Rig.zoom().nearViewLock() != ViewLockMode::Normal;
  const float farness = isLocked ? 1 : m_Rig.zoom().FarnessTo(ViewpointSetting().AmountMid);
  UpdateHeight(farness, delta);
  const AngleLimits pitch = UpdateLimits(farness);
  UpdateNorth();
  FollowFingers(pitch);
  if (compassTurns()) {
    const engine::Object* followed = m_FollowUpMode ? m_Rig.target().followUpTransform() : nullptr;
    const glm::quat rotation = followed != nullptr ? followed->rotation() : m_FollowUpRotation;
    m_Parameter.idealAngle.y = NearestTurn(engine::ToEuler(rotation).y, m_Parameter.idealAngle.y);
  }
  m_Smooth = std::min(m_Smooth + kTurningSetting.AngleSmoothGain * delta, kTurningSetting.AngleSmooth);
  if (!m_Parameter.EaseAngle(m_Smooth * delta, pitch)) return;
  m_Rig.pivot().SetLocalRotation(engine::FromEuler({m_Parameter.angle, 0}));
  m_OnRotationChanged.Raise(m_Parameter.angle);
}

void CameraTurning::UpdateHeight(float farness, float delta) {
  const float smooth = kTurningSetting.AmountSmooth * delta;
  const bool raised = m_Rig.target().raisesPivot() || m_Parameter.angle.x < kTurningSetting.AngleMin0;
  m_AmountMin = Lerp(m_AmountMin, raised ? kTurningSetting.AmountMin : 0, smooth);
  m_AmountMax = Lerp(m_AmountMax, raised ? kTurningSetting.AmountMax : 0, smooth);
  const glm::vec3 before = m_Parameter.amount;
  m_Parameter.idealAmount.y = m_Parameter.amount.y = Lerp(m_AmountMin, m_AmountMax, farness);
  m_Parameter.EaseAmount(smooth);
  if (m_Parameter.amount != before) m_Rig.pivot().SetLocalPosition(m_Parameter.amount);
}

// Beyond the near view it looks from above; back there, as before. On both ways it turns a frame later, so
// that the picture from before fades over the cut.
AngleLimits CameraTurning::UpdateLimits(float farness) {
  const auto fade = [this] {
    constexpr float kSeconds = .25f;
    if (auto* camera = m_Rig.map().crossFade.get()) camera->BeginCrossfade(kSeconds);
  };
  if (farness < 1) {
    if (!std::exchange(m_ChangeAngle, true) && m_Parameter.angle.x > kTurningSetting.AngleMax) {
      fade();
      return {kTurningSetting.AngleMin2, kTurningSetting.AngleMax2};
    }
    if (const auto pitch = std::exchange(m_NearPitch, std::nullopt)) m_Parameter.idealAngle.x = *pitch;
    return {kTurningSetting.AngleMin, kTurningSetting.AngleMax};
  }
  if (!m_ChangeAngle) return {kTurningSetting.AngleMin2, kTurningSetting.AngleMax2};
  if (!m_NearPitch) {
    m_NearPitch = m_Parameter.idealAngle.x;
    fade();
    return {kTurningSetting.AngleMin, kTurningSetting.AngleMax};
  }
  m_ChangeAngle = false;
  m_Parameter.idealAngle.x = kTurningSetting.AngleMax2;
  return {kTurningSetting.AngleMax2, kTurningSetting.AngleMax2};
}

// From afar north is up, until the player turns the map there. Back on the street, it lies as before.
void CameraTurning::UpdateNorth() {
  const MainCamera* camera = m_Rig.map().mainCamera.get();
  const bool isFromAfar = camera != nullptr && camera->IsMode(MainCamera::Percent);
  if (std::exchange(m_IsFromAfar, isFromAfar) == isFromAfar) return;
  const float yaw = m_Parameter.idealAngle.y;
  m_Smooth = 0;
  if (isFromAfar) {
    ResetRotation();
    m_StreetYaw = yaw;
  } else {
    m_Parameter.idealAngle.y = std::exchange(m_StreetYaw, std::nullopt).value_or(yaw);
  }
}

void CameraTurning::FollowFingers(const AngleLimits& pitch) {
  GestureInput& fingers = m_Rig.gestures();
  if (!fingers.twist && !fingers.rotation) return;
  m_Smooth = kTurningSetting.AngleSmooth;
  m_StreetYaw.reset();
  glm::vec2& angle = m_Parameter.idealAngle;
  if (const auto twist = std::exchange(fingers.twist, std::nullopt)) {
    angle.y += *twist * kTurningSetting.AngleScaling1;
    fingers.rotation.reset();
  } else if (const auto rotation = std::exchange(fingers.rotation, std::nullopt)) {
    angle.x = std::clamp(angle.x + rotation->x * kTurningSetting.AngleScaling.x, pitch.min, pitch.max);
    angle.y += rotation->y * kTurningSetting.AngleScaling.y;
  }
}

}  // namespace field
