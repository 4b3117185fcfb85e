#pragma once

#include <memory>

#include "engine/geo/geo_point.h"
#include "engine/render/material.h"
#include "field/regions/region_kind.h"

namespace engine {
class Renderer;
}

namespace field {

// Adds the shaders of region maps. Called once, after the renderer has been created.
void AddRegionShaders(engine::Renderer& renderer);

// The materials of all regions of one layer. Coarser layers are drawn over finer ones, so that they can fade
// in while the finer ones still fill the picture.
class RegionMaterials {
 public:
  // The area of the picture of the mountains. The picture of the lights begins half a degree farther east.
  static constexpr engine::GeoBox kRelief{{24, 122}, {46, 149}};

  explicit RegionMaterials(const RegionKind& kind);
  // Sets the opacity of grounds, edges and painted parts. Painted parts stay while a coarser layer replaces
  // the ground around them.
  void SetFade(float grounds, float edges, float painted);
  // Sets how far painted parts and lit streets step back behind what lies over them, 0 to 1.
  void SetQuiet(float quiet);
  // Sets the current places of the corners of the mountains' picture, and its strength. A strength of 0 costs
  // nothing.
  void SetRelief(const glm::vec3& southWest, const glm::vec3& northEast, float strength);
  // Sets how bright the lights of all towns are by night.
  void SetLights(float strength);

  // Sets the opacity of the streets between parts, and of unpainted parts. `pixel` is the size of a pixel in
  // units of the world.
  void SetStreets(float shown, float pixel);
  float streetsShown() const { return streetsShown_; }

  // Parts use the same shader as the ground, with an "_IsPart" of 1. Their "_Color" is the colour of the
  // ground below them.
  std::shared_ptr<engine::Material> ground, parts, streets, edge;

 private:
  std::shared_ptr<engine::Texture> mountains_, lights_;
  float streetsShown_ = 0;
};

}  // namespace field
