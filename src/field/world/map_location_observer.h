#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>

#include "engine/geo/geo_point.h"
#include "engine/scene/event.h"
#include "framework/objects/singleton.h"

namespace field {

// Owns the game centre, the location that world positions are counted from. It stays near the camera, as
// those are floats: whenever the camera has come to rest far from the origin, the centre moves there, and
// everything placed in the world shifts by the same amount within the same frame. Must run first in the late
// update, or a frame would be drawn from the wrong place.
class MapLocationObserver : public framework::SingletonBehaviour<MapLocationObserver> {
 public:
  using GeoPoint = engine::GeoPoint;

  // What layers above tell the game centre. Filled at start-up, for the whole run of the app.
  struct Sources {
    std::function<bool()> hasPlayer;                          // the local save holds a player
    std::function<std::optional<glm::vec3>()> restingCamera;  // where it looks; none while it moves
    std::function<void(const glm::vec3& worldShift, const GeoPoint& location)> beforeReset;  // tiles first
  };
  static inline Sources sources;

  float m_CheckDistance = 1000;  // along x or z
  float m_RestartTime = 1;       // seconds without checks after a move
  engine::Event<MapLocationObserver&> m_OnInitialized;

  // Each listener gets what to add to a position in the world. They run in the order in which they were
  // added, as long as their owner lives.
  using ResetListener = std::function<void(const glm::vec3& worldShift)>;
  template <class Owner>
  static void AddListenerOfReset(Owner& owner, ResetListener call) {
    if (MapLocationObserver* self = instance()) self->m_OnReset.Add(owner, std::move(call));
  }

  const GeoPoint& centerLocation() const { return m_GameCenterLocation; }
  bool isInitialized() const { return m_Initialized; }

  // The location service has started, or failed to, and then has no location. Only the first call counts.
  void OnInitializeGPSManager(const std::optional<GeoPoint>& location);

  // Moves the centre to this point of the world, x and z.
  void ResetGameCenter(const glm::vec2& currentCameraPosition);

  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  GeoPoint m_GameCenterLocation;
  bool m_CheckPosition = true;
  bool m_Initialized = false;
  float m_ElapsedTime = 0;
  engine::Event<glm::vec3> m_OnReset;
};

}  // namespace field
