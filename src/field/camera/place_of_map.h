#pragma once

#include <glm/mat4x4.hpp>

#include "engine/scene/component.h"

namespace field {

struct Map;

// Returns the transformation for drawing everything that has a place in the world. On region maps, the map
// shrinks around the point that the camera looks at, with everything on it. Things that don't use this
// transformation must be hidden there. It doesn't apply to the stage on which a player is created.
glm::mat4 PlaceOfMap(const Map& map);

// Moves and shrinks the children of its object with the map, so that they stay at their places on it.
class StaysOnMap : public engine::Component {
 public:
  explicit StaysOnMap(const Map& map) : map_(map) {}

  void OnLateUpdate() override;

 private:
  const Map& map_;
};

}  // namespace field
