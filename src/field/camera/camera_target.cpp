#include "field/camera/camera_target.h"

#include <limits>

#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "field/camera/camera_settings.h"
#include "field/world/map_location_observer.h"
#include "framework/maths/mathd.h"
#include "tiles/convert.h"

namespace field {

using engine::GeoPoint;
using engine::Lerp;

namespace {

constexpr RootSetting kSetting;
constexpr float kTileShiftSmooth = 10;
constexpr float kFarthestDrag = 1200;  // distance from which on a drag moves the ground the most

// What the map's source covers, less a margin.
constexpr engine::GeoBox kCovered{{-8.8f, 87.8f}, {64.7f, 185.f}};

// How far a range must move to lie between two limits; a larger one is pushed from both sides.
double Push(double low, double high, double min, double max) {
  constexpr double kLeast = 1e-5;
  const double up = framework::Mathd::DeltaAngle(low, min);
  const double down = framework::Mathd::DeltaAngle(high, max);
  return (up > kLeast ? up : 0) + (down < -kLeast ? down : 0);
}

// Where the line through both points meets the ground.
glm::vec3 IntersectOnGround(const glm::vec3& from, const glm::vec3& to) {
  return from + (to - from) * (-from.y / (to.y - from.y));
}

}  // namespace

void CameraTarget::Release() {
  m_LookAtTransform = m_FollowUpTransform = m_PivotRotationThresholdTransform = nullptr;
  m_PivotOffsetEnable = true;
}

void CameraTarget::LookAt(engine::Object& lookAtTransform, engine::Object* followUpTransform,
                          engine::Object* pivotRotationThresholdTransform) {
  m_LookAtTransform = lookAtTransform;
  m_FollowUpTransform = followUpTransform;
  m_PivotRotationThresholdTransform = pivotRotationThresholdTransform;
  m_PivotOffsetEnable = true;
  m_PhasePositionGap = lookAtTransform.position();
  m_TileShiftCurrent = m_TileShiftDestinationValue = glm::vec3(0);
}

void CameraTarget::LookAt() { Release(); }

void CameraTarget::SetRootAmount(const glm::vec3& position, bool shift) {
  Release();
  m_Rig.root().SetPosition(position);
  m_Parameter.idealAmount = m_Parameter.amount = position;
  if (shift) m_TileShiftDestinationValue = position - m_PhasePositionGap;
}

glm::vec3 CameraTarget::rootRelativePosition() const {
  return m_RelativeMode ? m_PhasePositionGap + m_TileShiftCurrent : glm::vec3(0);
}

void CameraTarget::OnResetPosition() {
  m_Rig.root().SetPosition(glm::vec3(0));
  m_Parameter.idealAmount = m_Parameter.amount = glm::vec3(0);
  m_TileShiftDestinationValue = -m_PhasePositionGap;
}

// ---- Region maps

void CameraTarget::SetMapScale(float scale) {
  m_MapScale = scale;
  UpdatePercentMode();
  PlaceRoot();
}

void CameraTarget::UpdatePercentMode() {
  const MainCamera* camera = MainCamera::instance();
  const bool percent = camera != nullptr && camera->IsMode(MainCamera::Percent);
  if (std::exchange(m_RelativeMode, percent) == percent) return;
  if (!percent) {  // the view goes on where the map was moved to
    m_Parameter.amount = m_PhasePositionGap + m_TileShiftCurrent;
    m_Parameter.idealAmount = m_PhasePositionGap + m_TileShiftDestinationValue;
  }
  m_PhasePositionGap = percent ? m_Parameter.amount : glm::vec3(0);
  m_TileShiftCurrent = m_TileShiftDestinationValue = glm::vec3(0);
}

void CameraTarget::PlaceRoot() {
  const glm::vec3& amount = m_Parameter.amount;
  m_Rig.root().SetPosition(m_RelativeMode ? glm::vec3(0, amount.y, 0) : amount);
}

// ---- Each frame

void CameraTarget::Update(float delta) {
  if (m_Rig.gestures().groundMove) m_LookAtTransform = m_PivotRotationThresholdTransform = nullptr;
  UpdatePercentMode();
  float smooth = kSetting.AmountSmooth;
  if (m_LookAtTransform) {
    smooth = kSetting.AmountSmooth1;
    m_Parameter.idealAmount = m_LookAtTransform->position();
  } else if (const auto move = std::exchange(m_Rig.gestures().groundMove, std::nullopt)) {
    MoveRoot(*move);
  }
  if (!m_StagedMode) PushBack();

  const glm::vec3 before = m_Parameter.amount;
  m_Parameter.EaseAmount(smooth * delta);
  PlaceRoot();
  const glm::vec3 now = m_Rig.root().position();
  m_RootStopped = now.x == before.x && now.z == before.z;
  if (auto* centre = MapLocationObserver::instance())
    centre->SetRestingCamera(m_RootStopped ? &m_Rig.root() : nullptr);
  m_TileShiftCurrent = Lerp(m_TileShiftCurrent, m_TileShiftDestinationValue, kTileShiftSmooth * delta);
}

void CameraTarget::MoveRoot(const glm::vec2& move) {
  const float farness = m_Rig.zoom().FarnessTo(kFarthestDrag);
  const glm::vec2 way = move * Lerp(kSetting.AmountScalingMin, kSetting.AmountScalingMax, farness);
  if (m_RelativeMode) {
    m_TileShiftDestinationValue += glm::vec3(way.x, 0, way.y) / m_MapScale;
  } else {
    m_TileShiftCurrent = m_TileShiftDestinationValue = glm::vec3(0);
  }
  m_Parameter.idealAmount += glm::vec3(way.x, 0, way.y);
}

// Keeps the view over the part of the world that the map covers.
void CameraTarget::PushBack() {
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

engine::GeoBox CameraTarget::ViewedArea(const GeoPoint& centre) const {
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
