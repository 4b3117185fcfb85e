#pragma once

#include <memory>
#include <vector>

#include "engine/scene/object.h"
#include "field/blocks/block_renderer.h"
#include "field/camera/place_of_map.h"

namespace field {

struct Map;

// Shows a short curtain of light along the outline of a block when its painting is requested.
class AuroraManager : public engine::Component {
 public:
  explicit AuroraManager(const Map& map) : map_(map) {}

  // Starts a curtain. `outline` is the strip along the block's border: pairs of a border point and the point
  // beside it.
  void Put(const MeshData& outline, const glm::vec3& relativeShift);

  void OnCreate() override { object().Add<StaysOnMap>(map_); }
  void OnUpdate() override;

 private:
  struct Curtain {
    std::unique_ptr<BlockRenderer> renderer;
    float timer = 0;  // seconds left
  };
  const Map& map_;
  std::vector<Curtain> curtains_;
};

}  // namespace field
