#pragma once

#include <functional>
#include <optional>

#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "field/world/tile_grid.h"

namespace field {

// Owns the game centre, the location that world positions are counted from. It stays near the camera, as
// those are floats: whenever the camera has come to rest far from the origin, the centre moves there, and
// everything placed in the world shifts by the same amount within the same frame. Where floats are too coarse
// to draw anything, the centre doesn't wait for that. Must run first in the late update, or a frame would be
// drawn from the wrong place.
class MapLocationObserver : public engine::Component {
 public:
  using GeoPoint = engine::GeoPoint;

  float checkDistance = 1000;  // along x or z
  float restartTime = 1;       // seconds without checks after a move
  engine::Event<MapLocationObserver&> onInitialized;

  // Each listener gets what to add to a position in the world. They run in the order in which they were
  // added, as long as their owner lives.
  using ResetListener = std::function<void(const glm::vec3& worldShift)>;
  template <class Owner>
  void AddListenerOfReset(Owner& owner, ResetListener call) {
    onReset_.Add(owner, std::move(call));
  }

  const GeoPoint& centerLocation() const { return gameCenterLocation_; }
  const TileGrid& grid() const { return grid_; }  // around the game centre
  bool isInitialized() const { return initialized_; }

  // Where the player is; none where nobody knows, or nobody plays yet. Only the first call counts.
  void OnInitializeGPSManager(const std::optional<GeoPoint>& location);
  // What the camera looks at; none from afar.
  void SetCamera(engine::Object* lookedAt, bool rests) {
    camera_ = lookedAt;
    rests_ = rests;
  }
  // The player's character; none while it isn't on the map.
  void SetPlayer(engine::Object* character) { player_ = character; }
  const engine::Object* player() const { return player_.get(); }
  std::optional<GeoPoint> playerLocation() const;

  // Moves the centre to this point of the world, x and z.
  void ResetGameCenter(const glm::vec2& currentCameraPosition);

  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  void SetCentre(const GeoPoint& location);

  GeoPoint gameCenterLocation_;
  TileGrid grid_;
  engine::Ref<engine::Object> camera_, player_;
  bool rests_ = false;  // the camera
  bool checkPosition_ = true;
  bool initialized_ = false;
  float elapsedTime_ = 0;
  engine::Event<glm::vec3> onReset_;
};

}  // namespace field
