#include "field/world/map_location_observer.h"

#include <cmath>

#include "engine/scene/engine.h"
#include "tiles/convert.h"

namespace field {

namespace {

constexpr engine::GeoPoint m_InitialLocation{38.313144, 137.331477};

}  // namespace

void MapLocationObserver::OnInitializeGPSManager(const std::optional<GeoPoint>& location) {
  if (m_Initialized) return;
  m_Initialized = true;
  const bool hasPlayer = sources.hasPlayer && sources.hasPlayer();
  m_GameCenterLocation = hasPlayer ? location.value_or(m_InitialLocation) : m_InitialLocation;
  m_OnInitialized.Raise(*this);
}

void MapLocationObserver::OnEnable() { m_CheckPosition = true; }

void MapLocationObserver::OnLateUpdate() {
  if (!m_CheckPosition) {
    m_ElapsedTime += engine::Engine::Current().clock().delta;
    m_CheckPosition = m_RestartTime <= m_ElapsedTime;
    return;
  }
  const auto camera = sources.restingCamera ? sources.restingCamera() : std::nullopt;
  if (camera && (m_CheckDistance <= std::abs(camera->x) || m_CheckDistance <= std::abs(camera->z))) {
    ResetGameCenter({camera->x, camera->z});
  }
}

void MapLocationObserver::ResetGameCenter(const glm::vec2& currentCameraPosition) {
  m_ElapsedTime = 0;
  m_CheckPosition = false;
  m_GameCenterLocation = tiles::Convert::WorldPositionToLocation(m_GameCenterLocation, currentCameraPosition);
  const glm::vec3 worldShift(-currentCameraPosition.x, 0, -currentCameraPosition.y);
  if (sources.beforeReset) sources.beforeReset(worldShift, m_GameCenterLocation);
  m_OnReset.Raise(worldShift);
}

}  // namespace field
