#include <algorithm>
#include <cmath>
#include <limits>
#include <random>
#include <tuple>

#include "engine/render/light.h"
#include "engine/scene/engine.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "field/world/map_location_observer.h"
#include "framework/maths/mathd.h"
#include "tiles/convert.h"

// What the rig does in each frame.
namespace field {
using engine::GeoPoint;
using engine::Lerp;

namespace {

constexpr float FogEffectiveThreshold = 40;  // degrees
constexpr float kTileShiftSmooth = 10;
constexpr float kFarthestDrag = -1200;  // distance from which on a drag moves the ground the most

// What the map's source covers, less a margin.
constexpr engine::GeoBox kCovered{{-8.8f, 87.8f}, {64.7f, 185.f}};

// How far a range must move to lie between two limits; a larger one is pushed from both sides.
double Push(double low, double high, double min, double max) {
  constexpr double kLeast = 1e-5;
  const double up = framework::Mathd::DeltaAngle(low, min);
  const double down = framework::Mathd::DeltaAngle(high, max);
  return (up > kLeast ? up : 0) + (down < -kLeast ? down : 0);
}

// The equivalent of an angle that lies within half a turn of another.
float NearestTurn(float angle, float to) {
  while (to - angle > 180) angle += 360;
  while (angle - to > 180) angle -= 360;
  return angle;
}

float Random01() {
  static std::minstd_rand random;
  return std::uniform_real_distribution<float>(0, 1)(random);
}

}  // namespace

float CameraController::GetRatio(float current, float min, float max) {
  return std::clamp((current - min) / (max - min), 0.f, 1.f);
}

glm::vec3 CameraController::IntersectOnGround(const glm::vec3& from, const glm::vec3& to) {
  return from + (to - from) * (-from.y / (to.y - from.y));
}

void CameraController::OnUpdate() {
  const float delta = engine::Engine::Current().clock().delta;
  if (compassTurns()) {
    m_Gestures.twist.reset();
    m_Gestures.rotation.reset();
  }
  if (m_Gestures.groundMove) m_LookAtTransform = m_PivotRotationThresholdTransform = nullptr;

  UpdateViewpointTransform(delta);
  UpdateViewpointShake(delta);
  UpdatePivotTransform(delta);
  UpdateRootTransform(delta);
  engine::Ambience::Current().fog = m_PivotParameter.angle.x < FogEffectiveThreshold;
  m_TileShiftCurrent = Lerp(m_TileShiftCurrent, m_TileShiftDestinationValue, kTileShiftSmooth * delta);
}

void CameraController::UpdateViewpointTransform(float delta) {
  const ViewpointSetting& s = m_ViewpointSetting;
  TransformParameter& p = m_ViewpointParameter;
  const float far = kZoomLevels[GetFarLimit()].distance, near = kZoomLevels[GetNearLimit()].distance;

  float z = p.idealAmount.z;
  if (const auto pinch = std::exchange(m_Gestures.pinch, std::nullopt)) {
    // By a share of what is still to go, or quick fingers would fall from the country onto the street.
    const float distance = std::max(1.f, -z - s.AmountMin);
    z = -s.AmountMin - distance * std::exp(*pinch * s.AmountScaling);
  } else {
    z = m_NearViewLockMode == ViewLockMode::Normal ? std::max(far, z) : std::min(near, z);
  }
  z = std::clamp(z, -10000 - s.AmountMax, 1 - s.AmountMin);
  // Beyond the limits it gives way, and comes back by a tenth in every frame.
  if (z < far) {
    z = far + .9f * (z - far);
  } else if (z > near) {
    z = near + .9f * (z - near);
  }
  p.idealAmount.z = z;

  if (p.EaseAmount((m_StagedMode ? s.AmountSmooth1 : s.AmountSmooth) * delta)) {
    PlaceViewpoint();
    m_ZoomLevelIndex = CalculateZoomLevelIndex(z);
  }
  if (p.EaseAngle(s.AngleSmooth * delta)) {
    viewpoint().SetLocalRotation(engine::FromEuler({p.angle, 0}));
  }
}

// Half as near to a map of half the size: what it shows stays the same.
glm::vec3 CameraController::ViewpointPosition() const {
  const glm::vec3& amount = m_ViewpointParameter.amount;
  return {amount.x, amount.y, std::max(amount.z * m_MapScale, kCameraHeightLimit)};
}

void CameraController::PlaceViewpoint() { viewpoint().SetLocalPosition(ViewpointPosition()); }

void CameraController::SetMapScale(float scale) {
  m_MapScale = scale;
  UpdatePercentMode();
  PlaceRoot();
  PlaceViewpoint();
}

void CameraController::UpdateViewpointShake(float delta) {
  if (m_Shake.left <= 0) return;
  m_Shake.left = std::max(0.f, m_Shake.left - delta);
  m_Shake.elapsedTime += delta;
  if (m_Shake.elapsedTime < m_ShakeSetting.IntervalTime && m_Shake.left > 0) return;
  m_Shake.elapsedTime = 0;
  const float strength = std::min(1.f, m_Shake.left * m_ShakeSetting.Fade);
  const auto step = [](bool& direction) {
    return std::exchange(direction, !direction) ? -Random01() : Random01();
  };
  const float x = step(m_Shake.directionX), y = step(m_Shake.directionY);
  const glm::vec3 still = ViewpointPosition();
  viewpoint().SetLocalPosition(still + strength * glm::vec3(x * m_ShakeSetting.PositionIntenseX,
                                                            y * m_ShakeSetting.PositionIntenseY, 0));
}

void CameraController::UpdatePivotTransform(float delta) {
  const PivotSetting& s = m_PivotSetting;
  TransformParameter& p = m_PivotParameter;
  const float smooth = s.AmountSmooth * delta;

  // 1 from where near view begins, 0 at the nearest.
  const float farness = m_NearViewLockMode == ViewLockMode::Normal
                            ? 1 - GetRatio(viewPointParam_AmountZ(), -m_ViewpointSetting.AmountMid,
                                           -m_ViewpointSetting.AmountMin)
                            : 1;

  const bool raised = m_PivotOffsetEnable || p.angle.x < s.AngleMin0;
  m_PivotAmountMin = Lerp(m_PivotAmountMin, raised ? s.AmountMin : 0, smooth);
  m_PivotAmountMax = Lerp(m_PivotAmountMax, raised ? s.AmountMax : 0, smooth);
  const glm::vec3 before = p.amount;
  p.idealAmount.y = p.amount.y = Lerp(m_PivotAmountMin, m_PivotAmountMax, farness);
  p.EaseAmount(smooth);
  if (p.amount != before) pivot().SetLocalPosition(p.amount);

  AngleLimits pitch{s.AngleMin2, s.AngleMax2};
  if (farness < 1) {
    pitch = {s.AngleMin, s.AngleMax};
    m_ChangeAngle = true;
  } else if (std::exchange(m_ChangeAngle, false)) {
    p.idealAngle.x = s.AngleMax2;
    pitch = {s.AngleMax2, s.AngleMax2};
  }

  if (const auto twist = std::exchange(m_Gestures.twist, std::nullopt)) {
    p.idealAngle.y += *twist * s.AngleScaling1;
    m_Gestures.rotation.reset();
  } else if (const auto rotation = std::exchange(m_Gestures.rotation, std::nullopt)) {
    p.idealAngle.x = std::clamp(p.idealAngle.x + rotation->x * s.AngleScaling.x, pitch.min, pitch.max);
    p.idealAngle.y += rotation->y * s.AngleScaling.y;
  }
  if (compassTurns()) {
    const engine::Object* followed = m_FollowUpMode ? m_FollowUpTransform.get() : nullptr;
    const glm::quat rotation = followed != nullptr ? followed->rotation() : m_FollowUpRotation;
    p.idealAngle.y = NearestTurn(engine::ToEuler(rotation).y, p.idealAngle.y);
  }

  if (p.EaseAngle(s.AngleSmooth * delta, pitch)) {
    pivot().SetLocalRotation(engine::FromEuler({p.angle, 0}));
    if (m_OnRotationChanged) m_OnRotationChanged(p.angle);
  }
}

void CameraController::UpdatePercentMode() {
  const MainCamera* camera = MainCamera::instance();
  const bool percent = camera != nullptr && camera->IsMode(MainCamera::Percent);
  if (std::exchange(m_RelativeMode, percent) == percent) return;
  if (!percent) {  // the view goes on where the map was moved to
    m_RootParameter.amount = m_PhasePositionGap + m_TileShiftCurrent;
    m_RootParameter.idealAmount = m_PhasePositionGap + m_TileShiftDestinationValue;
  }
  m_PhasePositionGap = percent ? m_RootParameter.amount : glm::vec3(0);
  m_TileShiftCurrent = m_TileShiftDestinationValue = glm::vec3(0);
}

void CameraController::PlaceRoot() {
  const glm::vec3& amount = m_RootParameter.amount;
  root().SetPosition(m_RelativeMode ? glm::vec3(0, amount.y, 0) : amount);
}

void CameraController::UpdateRootTransform(float delta) {
  const RootSetting& s = m_RootSetting;
  TransformParameter& p = m_RootParameter;
  UpdatePercentMode();

  float smooth = s.AmountSmooth;
  if (m_LookAtTransform) {
    smooth = s.AmountSmooth1;
    p.idealAmount = m_LookAtTransform->position();
  } else if (const auto move = std::exchange(m_Gestures.groundMove, std::nullopt)) {
    MoveRoot(*move);
  }
  if (!m_StagedMode) PushBack();

  const glm::vec3 before = p.amount;
  p.EaseAmount(smooth * delta);
  PlaceRoot();
  const glm::vec3 now = root().position();
  m_RootStopped = now.x == before.x && now.z == before.z;
  if (auto* centre = MapLocationObserver::instance())
    centre->SetRestingCamera(m_RootStopped ? &root() : nullptr);

  if (p.EaseAngle(s.AngleSmooth * delta)) root().SetRotation(engine::FromEuler({p.angle, 0}));
}

void CameraController::MoveRoot(const glm::vec2& move) {
  const float farness = 1 - GetRatio(viewPointParam_AmountZ(), kFarthestDrag, -m_ViewpointSetting.AmountMin);
  const glm::vec2 way = move * Lerp(m_RootSetting.AmountScalingMin, m_RootSetting.AmountScalingMax, farness);
  if (m_RelativeMode) {
    m_TileShiftDestinationValue += glm::vec3(way.x, 0, way.y) / m_MapScale;
  } else {
    m_TileShiftCurrent = m_TileShiftDestinationValue = glm::vec3(0);
  }
  m_RootParameter.idealAmount += glm::vec3(way.x, 0, way.y);
}

// Keeps the view over the part of the world that the map covers.
void CameraController::PushBack() {
  const MapLocationObserver* observer = MapLocationObserver::instance();
  if (observer == nullptr) return;
  const GeoPoint centre = observer->centerLocation();
  const auto [min, max] = m_RelativeMode ? ViewedArea(centre) : engine::GeoBox{centre, centre};
  const auto& [coveredMin, coveredMax] = kCovered;
  const GeoPoint push{Push(min.latitude, max.latitude, coveredMin.latitude, coveredMax.latitude),
                      Push(min.longitude, max.longitude, coveredMin.longitude, coveredMax.longitude)};
  if (push != GeoPoint{}) {
    m_TileShiftDestinationValue += tiles::Convert::CalculateWorldPosition(centre, centre + push);
  }
}

engine::GeoBox CameraController::ViewedArea(const GeoPoint& centre) const {
  constexpr double kEndless = std::numeric_limits<double>::infinity();
  engine::GeoBox area{{kEndless, kEndless}, {-kEndless, -kEndless}};
  const MainCamera* main = MainCamera::instance();
  if (main == nullptr) return {centre, centre};
  const engine::Camera& camera = main->cacheCamera();
  const auto near = camera.FrustumCorners(camera.nearPlane), far = camera.FrustumCorners(camera.farPlane);
  for (std::size_t i = 0; i < near.size(); ++i) {
    const engine::Object& place = main->cacheTransform();
    const glm::vec3 ground = IntersectOnGround(place.TransformPoint(near[i]), place.TransformPoint(far[i]));
    area.Include(
        tiles::Convert::WorldPositionToLocation(centre, ground / m_MapScale + rootRelativePosition()));
  }
  return area;
}

}  // namespace field
