#pragma once

#include <glm/mat4x4.hpp>

#include "engine/scene/component.h"

namespace field {

struct Map;

// Where everything in the world is drawn: from afar the map, with all that is on it, shrinks around the point
// that the camera looks at. Whatever has a place in the world is drawn through this, or not at all from afar.
// The stage on which a player is made isn't on the map.
glm::mat4 PlaceOfMap(const Map& map);

// On an object whose children stand at places in the world: they stay on the map as it shrinks.
class StaysOnMap : public engine::Component {
 public:
  explicit StaysOnMap(const Map& map) : map_(map) {}

  void OnLateUpdate() override;

 private:
  const Map& map_;
};

}  // namespace field
