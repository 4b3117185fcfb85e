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
  explicit MapWalk(const field::Map& map) : m_Map(map) {}

  bool everyClick = false;    // without Shift too
  bool leaps = false;         // there at once
  float metresPerSecond = 4;  // as fast as the arrow keys with Shift

  Guide& guide() { return *m_Guide; }

  void OnUpdate() override;
  void OnPointerClick(engine::PointerEvent& event) override;

 protected:
  void OnCreateSingleton() override;

 private:
  std::optional<engine::GeoPoint> PlaceAt(const glm::vec2& screen) const;

  const field::Map& m_Map;
  Guide* m_Guide = nullptr;  // the location service's own from now on
  std::shared_ptr<void> m_Cast;
};

}  // namespace devtools
