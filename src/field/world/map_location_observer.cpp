#include "field/world/map_location_observer.h"

#include <cmath>

#include "engine/scene/engine.h"
#include "tiles/convert.h"

namespace field {

namespace {

constexpr engine::GeoPoint m_InitialLocation{38.313144, 137.331477};

}  // namespace

void MapLocationObserver::SetCentre(const GeoPoint& location) {
  m_GameCenterLocation = location;
  m_Grid.SetCentre(location);
}

void MapLocationObserver::OnInitializeGPSManager(const std::optional<GeoPoint>& location) {
  if (m_Initialized) return;
  m_Initialized = true;
  SetCentre(location.value_or(m_InitialLocation));
  m_OnInitialized.Raise(*this);
}

std::optional<engine::GeoPoint> MapLocationObserver::playerLocation() const {
  if (!m_Player) return std::nullopt;
  return tiles::Convert::WorldPositionToLocation(m_GameCenterLocation, m_Player->position());
}

void MapLocationObserver::OnEnable() { m_CheckPosition = true; }

void MapLocationObserver::OnLateUpdate() {
  if (!m_CheckPosition) {
    m_ElapsedTime += engine::Engine::Current().clock().delta;
    m_CheckPosition = m_RestartTime <= m_ElapsedTime;
    return;
  }
  if (!m_RestingCamera) return;
  const glm::vec3 camera = m_RestingCamera->position();
  if (m_CheckDistance <= std::abs(camera.x) || m_CheckDistance <= std::abs(camera.z)) {
    ResetGameCenter({camera.x, camera.z});
  }
}

void MapLocationObserver::ResetGameCenter(const glm::vec2& currentCameraPosition) {
  m_ElapsedTime = 0;
  m_CheckPosition = false;
  SetCentre(tiles::Convert::WorldPositionToLocation(m_GameCenterLocation, currentCameraPosition));
  m_OnReset.Raise({-currentCameraPosition.x, 0, -currentCameraPosition.y});
}

}  // namespace field
