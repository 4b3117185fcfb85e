#pragma once

#include <memory>

#include "engine/render/material.h"
#include "field/regions/region_kind.h"

namespace engine {
class Renderer;
}

namespace field {

// The shaders of region maps; once, after the renderer was made.
void AddRegionShaders(engine::Renderer& renderer);

// What all regions of one layer are drawn with. Coarser layers lie over finer ones, so that they can fade in
// while those still fill the picture.
class RegionMaterials {
 public:
  explicit RegionMaterials(const RegionKind& kind);
  void SetFade(float grounds, float edges);

  std::shared_ptr<engine::Material> ground, edge;
};

}  // namespace field
