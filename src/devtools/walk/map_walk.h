#pragma once

#include "devtools/walk/guide.h"
#include "engine/canvas/pointer.h"
#include "framework/objects/singleton.h"

namespace field {
struct Map;
}

namespace devtools {

// Shift + click on the map, and the player walks there. Drags and everything on the screen work as ever.
class MapWalk : public framework::SingletonBehaviour<MapWalk>, public engine::ClickHandler {
 public:
  explicit MapWalk(const field::Map& map) : map_(map) {}

  bool everyClick = false;    // without Shift too
  bool leaps = false;         // there at once
  float metresPerSecond = 4;  // as fast as the arrow keys with Shift

  Guide& guide() { return *guide_; }

  void OnUpdate() override;
  void OnPointerClick(engine::PointerEvent& event) override;

 protected:
  void OnCreateSingleton() override;

 private:
  std::optional<engine::GeoPoint> PlaceAt(const glm::vec2& screen) const;

  const field::Map& map_;
  Guide* guide_ = nullptr;  // the location service's own from now on
  std::shared_ptr<void> cast_;
};

}  // namespace devtools
