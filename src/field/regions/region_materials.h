#pragma once

#include <memory>

#include "engine/geo/geo_point.h"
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
  // What the picture of the mountains covers. That of the lights begins half a degree farther east.
  static constexpr engine::GeoBox kRelief{{24, 122}, {46, 149}};

  explicit RegionMaterials(const RegionKind& kind);
  // How much is seen of them. What is painted stays while coarser layers take the place of its ground.
  void SetFade(float grounds, float edges, float painted);
  // Where the corners of that picture lie now, and how strongly it is seen: 0 costs nothing.
  void SetRelief(const glm::vec3& southWest, const glm::vec3& northEast, float strength);
  // The towns of the whole country by night.
  void SetLights(float strength);

  // How much is seen of the streets between parts, and of parts that nobody has begun. `pixel`: what one
  // covers of the world.
  void SetStreets(float shown, float pixel);
  float streetsShown() const { return streetsShown_; }

  // Parts are ground, too: "_IsPart" is 1, and "_Color" that of the ground that they lie on.
  std::shared_ptr<engine::Material> ground, parts, streets, edge;

 private:
  std::shared_ptr<engine::Texture> mountains_, lights_;
  float streetsShown_ = 0;
};

}  // namespace field
