#include "field/world/map_location_observer.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/engine.h"
#include "tiles/convert.h"

namespace field {

namespace {

constexpr engine::GeoPoint kFirstCentre{38.313144, 137.331477};

}  // namespace

void MapLocationObserver::SetCentre(const GeoPoint& location) {
  gameCenterLocation_ = location;
  grid_.SetCentre(location);
}

void MapLocationObserver::OnInitializeGPSManager(const std::optional<GeoPoint>& location) {
  if (initialized_) return;
  initialized_ = true;
  SetCentre(location.value_or(kFirstCentre));
  onInitialized.Raise(*this);
}

std::optional<engine::GeoPoint> MapLocationObserver::playerLocation() const {
  if (!player_) return std::nullopt;
  return tiles::Convert::WorldPositionToLocation(gameCenterLocation_, player_->position());
}

void MapLocationObserver::OnEnable() { checkPosition_ = true; }

void MapLocationObserver::OnLateUpdate() {
  if (!checkPosition_) {
    elapsedTime_ += engine::Engine::Current().clock().delta;
    checkPosition_ = restartTime <= elapsedTime_;
    return;
  }
  if (!camera_) return;
  constexpr float kCoarse = 20'000;
  const glm::vec3 camera = camera_->position();
  if (std::max(std::abs(camera.x), std::abs(camera.z)) >= (rests_ ? checkDistance : kCoarse))
    ResetGameCenter({camera.x, camera.z});
}

void MapLocationObserver::ResetGameCenter(const glm::vec2& currentCameraPosition) {
  elapsedTime_ = 0;
  checkPosition_ = false;
  SetCentre(tiles::Convert::WorldPositionToLocation(gameCenterLocation_, currentCameraPosition));
  onReset_.Raise({-currentCameraPosition.x, 0, -currentCameraPosition.y});
}

}  // namespace field
