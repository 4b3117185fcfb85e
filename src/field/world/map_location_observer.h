#pragma once

#include <functional>
#include <optional>

#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "field/world/tile_grid.h"

namespace field {

// Keeps the game centre, the location at the origin of the world. It stays near the camera, because world
// positions are floats: whenever the camera has come to rest far from the origin, the centre moves there, and
// everything placed in the world shifts by the same amount within the same frame. At distances where floats
// are too coarse to draw anything, it doesn't wait for the camera to rest. Must run first in the late update;
// otherwise a frame would be drawn from the wrong place.
class MapLocationObserver : public engine::Component {
 public:
  using GeoPoint = engine::GeoPoint;

  float checkDistance = 1000;  // distance from the origin, along x or z, beyond which the centre moves
  float restartTime = 1;       // seconds without checks after a move
  engine::Event<MapLocationObserver&> onInitialized;

  // Adds a listener for moves of the centre. It gets the vector to add to every position in the world.
  // Listeners run in the order in which they were added, as long as their owners live.
  using ResetListener = std::function<void(const glm::vec3& worldShift)>;
  template <class Owner>
  void AddListenerOfReset(Owner& owner, ResetListener call) {
    onReset_.Add(owner, std::move(call));
  }

  const GeoPoint& centerLocation() const { return gameCenterLocation_; }
  const TileGrid& grid() const { return grid_; }  // the tiles around the game centre
  bool isInitialized() const { return initialized_; }

  // Sets the first centre: the player's location, or a default if it is unknown. Only the first call counts.
  void OnInitializeGPSManager(const std::optional<GeoPoint>& location);
  // Sets the object that the camera looks at, and whether it rests. Null while regions are shown, because the
  // map then moves instead of the camera.
  void SetCamera(engine::Object* lookedAt, bool rests) {
    camera_ = lookedAt;
    rests_ = rests;
  }
  // Sets the player's character, or null while it isn't on the map.
  void SetPlayer(engine::Object* character) { player_ = character; }
  const engine::Object* player() const { return player_.get(); }
  std::optional<GeoPoint> playerLocation() const;

  // Moves the centre to a point of the world, given as x and z.
  void ResetGameCenter(const glm::vec2& currentCameraPosition);

  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  void SetCentre(const GeoPoint& location);

  GeoPoint gameCenterLocation_;
  TileGrid grid_;
  engine::Ref<engine::Object> camera_, player_;
  bool rests_ = false;  // whether the camera rests
  bool checkPosition_ = true;
  bool initialized_ = false;
  float elapsedTime_ = 0;
  engine::Event<glm::vec3> onReset_;
};

}  // namespace field
