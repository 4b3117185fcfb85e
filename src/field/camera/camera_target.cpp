#include "field/camera/camera_target.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/render/screen.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "field/camera/camera_settings.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "tiles/convert.h"

namespace field {

using engine::Lerp;

namespace {

constexpr RootSetting kTargetSetting;
constexpr float kRows = 960;  // height of the screen that the settings are for

// The area that the map's source covers, less a margin.
constexpr engine::GeoBox kCovered{{-8.8f, 87.8f}, {64.7f, 185.f}};

// Returns the point where the line through both points meets the ground.
glm::vec3 IntersectOnGround(const glm::vec3& from, const glm::vec3& to) {
  return from + (to - from) * (-from.y / (to.y - from.y));
}

}  // namespace

void CameraTarget::LookAt() {
  lookAtTransform_ = followUpTransform_ = pivotRotationThresholdTransform_ = nullptr;
  raisesPivot_ = true;
}

void CameraTarget::LookAt(engine::Object& lookAtTransform, engine::Object* followUpTransform,
                          engine::Object* pivotRotationThresholdTransform) {
  lookAtTransform_ = lookAtTransform;
  followUpTransform_ = followUpTransform;
  pivotRotationThresholdTransform_ = pivotRotationThresholdTransform;
  raisesPivot_ = true;
}

void CameraTarget::SetRootAmount(const glm::vec3& position, bool glides) {
  LookAt();
  pose_.idealAmount = position;
  if (!glides || !isFromAfar()) pose_.amount = position;
  PlaceRoot();
}

void CameraTarget::GlideTo(const glm::vec3& position) {
  LookAt();
  pose_.idealAmount = position;
}

void CameraTarget::OnResetPosition(const glm::vec3& worldShift) {
  pose_.amount += worldShift;
  pose_.idealAmount += worldShift;
  PlaceRoot();
}

void CameraTarget::SetMapScale(float scale) {
  mapScale_ = scale;
  PlaceRoot();
}

bool CameraTarget::isFromAfar() const {
  const MainCamera* camera = rig_.map().mainCamera.get();
  return camera != nullptr && camera->IsMode(MainCamera::Percent);
}

void CameraTarget::PlaceRoot() {
  const glm::vec3& amount = pose_.amount;
  relativeMode_ = isFromAfar();
  shown_ = relativeMode_ ? WithinCountry(amount) : amount;
  rig_.root().SetPosition(relativeMode_ ? glm::vec3(0, amount.y, 0) : amount);
}

// ---- Each frame

void CameraTarget::Update(float delta) {
  if (rig_.gestures().groundMove) lookAtTransform_ = pivotRotationThresholdTransform_ = nullptr;
  const glm::vec3 before = pose_.amount, shown = shown_;
  if (lookAtTransform_ && !relativeMode_) {
    FollowTarget(delta);
  } else {
    if (lookAtTransform_) pose_.idealAmount = lookAtTransform_->position();
    if (const auto move = std::exchange(rig_.gestures().groundMove, std::nullopt)) MoveRoot(*move);
    if (relativeMode_ && !stagedMode_) PushBack();
    pose_.EaseAmount(delta * (lookAtTransform_ ? kTargetSetting.amountSmooth1 : kTargetSetting.amountSmooth));
  }
  rootStopped_ = pose_.amount == before;
  PlaceRoot();
  isGliding_ =
      !lookAtTransform_ && glm::distance(shown, shown_) > kTargetSetting.glideSeenSpeed * delta * pixel();
  if (auto* centre = rig_.map().centre.get())
    centre->SetCamera(relativeMode_ ? nullptr : &rig_.root(), rootStopped_);
}

// Assumes that the target has moved evenly during the frame. The view then follows it smoothly, however long
// each frame takes.
void CameraTarget::FollowTarget(float delta) {
  if (delta <= 0) return;
  const float smooth = kTargetSetting.amountSmooth1 * delta, share = -std::expm1(-smooth);
  const glm::vec3 from = std::exchange(pose_.idealAmount, lookAtTransform_->position());
  pose_.amount = Lerp(pose_.amount, from, share) + (pose_.idealAmount - from) * (1 - share / smooth);
}

void CameraTarget::MoveRoot(const glm::vec2& move) {
  constexpr float kNearest = ViewpointSetting().amountMin;
  const float distance = -rig_.viewpoint().localPosition().z;
  const float farness = (distance - kNearest) / (CameraController::kFarthest - kNearest);
  const glm::vec2 way = move *
                        Lerp(kTargetSetting.amountScalingMin, kTargetSetting.amountScalingMax, farness) *
                        (kRows / static_cast<float>(engine::Screen::size().y));
  const bool sticks = std::exchange(rig_.gestures().groundSticks, false);
  glm::vec3 to = pose_.idealAmount + glm::vec3(way.x, 0, way.y);
  if (relativeMode_) {
    const float wider =
        std::tan(glm::radians(rig_.fieldOfView() / 2)) / std::tan(glm::radians(kMapFieldOfView / 2));
    const glm::vec3 from = WithinCountry(pose_.idealAmount);
    to = WithinCountry(from + glm::vec3(way.x, 0, way.y) * (wider / mapScale_));
    if (to == from) return;
  }
  const glm::vec3 step = to - std::exchange(pose_.idealAmount, to);
  if (sticks) pose_.amount += step;
}

// Moves a place towards the middle of the country. The farther away the camera is, the farther the place is
// moved, so that the farthest picture shows the whole country. If the map is turned and the country therefore
// doesn't fit, the player can still drag each part of it into view. Zooming in leads back to the original
// place.
glm::vec3 CameraTarget::WithinCountry(const glm::vec3& place) const {
  const MapLocationObserver* observer = rig_.map().centre.get();
  if (observer == nullptr || !observer->isInitialized()) return place;
  const glm::vec2 picture = engine::Screen::size();
  const float aspectRatio = picture.x / picture.y;
  const float seen = GroundSeenFrom(-rig_.zoom().amountZ(), aspectRatio).y /
                     HeightToSeeCountry(aspectRatio, rig_.turning().GetPivotAngle().y);
  const auto corner = [&](const engine::GeoPoint& at) {
    return tiles::Convert::CalculateWorldPosition(observer->centerLocation(), at);
  };
  const glm::vec3 southWest = corner(kCountry.southWest), northEast = corner(kCountry.northEast);
  const glm::vec3 middle = (southWest + northEast) / 2.f,
                  reach = (northEast - southWest) / 2.f * std::max(0.f, 1 / seen - 1);
  const glm::vec3 within = glm::clamp(place, middle - reach, middle + reach);
  return {within.x, place.y, within.z};
}

float CameraTarget::pixel() const {
  const glm::vec2 picture = engine::Screen::size();
  return GroundSeenFrom(-rig_.zoom().amountZ(), picture.x / picture.y).y / picture.y;
}

// Keeps the view over the part of the world that the map covers. A view that is larger than the map is pushed
// from both sides.
void CameraTarget::PushBack() {
  const MapLocationObserver* observer = rig_.map().centre.get();
  const MainCamera* main = rig_.map().mainCamera.get();
  if (observer == nullptr || !observer->isInitialized() || main == nullptr) return;
  const auto place = [&](const engine::GeoPoint& corner) {
    return tiles::Convert::CalculateWorldPosition(observer->centerLocation(), corner);
  };
  const glm::vec3 southWest = place(kCovered.southWest), northEast = place(kCovered.northEast);
  const engine::Camera& camera = main->cacheCamera();
  const auto near = camera.FrustumCorners(camera.nearPlane), far = camera.FrustumCorners(camera.farPlane);
  glm::vec3 low(0), high(0);  // shifts that bring the south-western and the north-eastern edge out of view
  for (std::size_t i = 0; i < near.size(); ++i) {
    const engine::Object& eye = main->cacheTransform();
    const glm::vec3 ground = IntersectOnGround(eye.TransformPoint(near[i]), eye.TransformPoint(far[i]));
    const glm::vec3 seen = WithinCountry(pose_.idealAmount) + ground / mapScale_;
    low = glm::max(low, southWest - seen);
    high = glm::min(high, northEast - seen);
  }
  pose_.idealAmount += glm::vec3(low.x + high.x, 0, low.z + high.z);
}

}  // namespace field
