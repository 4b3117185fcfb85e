#include "field/world/map_location_observer.h"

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
  if (!restingCamera_) return;
  const glm::vec3 camera = restingCamera_->position();
  if (checkDistance <= std::abs(camera.x) || checkDistance <= std::abs(camera.z)) {
    ResetGameCenter({camera.x, camera.z});
  }
}

void MapLocationObserver::ResetGameCenter(const glm::vec2& currentCameraPosition) {
  elapsedTime_ = 0;
  checkPosition_ = false;
  SetCentre(tiles::Convert::WorldPositionToLocation(gameCenterLocation_, currentCameraPosition));
  onReset_.Raise({-currentCameraPosition.x, 0, -currentCameraPosition.y});
}

}  // namespace field
