#pragma once

#include "devtools/walk/guide.h"
#include "engine/canvas/pointer.h"
#include "framework/objects/singleton.h"

namespace field {
struct Map;
}

namespace devtools {

// Lets the player walk to a place on the map with Shift + click. Drags and all controls work as usual.
class MapWalk : public framework::SingletonBehaviour<MapWalk>,
                public engine::ClickHandler,
                public engine::PressHandler,
                public engine::ReleaseHandler {
 public:
  explicit MapWalk(const field::Map& map) : map_(map) {}

  bool everyClick = false;    // whether a click without Shift counts, too
  bool leaps = false;         // whether the player arrives immediately
  float metresPerSecond = 4;  // as fast as the arrow keys with Shift

  Guide& guide() { return *guide_; }

  void OnUpdate() override;
  void OnPointerDown(engine::PointerEvent&) override { isPressed_ = true; }
  void OnPointerUp(engine::PointerEvent&) override { isPressed_ = false; }
  void OnPointerClick(engine::PointerEvent& event) override;

 protected:
  void OnCreateSingleton() override;

 private:
  std::optional<engine::GeoPoint> PlaceAt(const glm::vec2& screen) const;

  const field::Map& map_;
  bool isPressed_ = false;  // Shift may be released before the mouse
  Guide* guide_ = nullptr;  // owned by the location service
  std::shared_ptr<void> cast_;
};

}  // namespace devtools
