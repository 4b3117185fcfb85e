#pragma once

#include <array>
#include <glm/vec3.hpp>
#include <memory>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/render/material.h"
#include "engine/scene/object.h"
#include "field/regions/region_kind.h"

namespace engine {
class Camera;
class Renderer;
}  // namespace engine

namespace state {
class Game;
}

namespace field {

struct Map;

void AddSparkShader(engine::Renderer& renderer);

// Where the player has painted, as far as its shape would be too small or too pale to be seen: a blossom on
// the meadow by day, a light by night. They come with the painted shares of the regions. Sparks that
// would touch a larger one, or the player's head, wait until one looks from nearer.
class RegionSparks : public engine::Component {
 public:
  RegionSparks(const Map& map, const state::Game& game);

  void OnEnable() override;
  void OnDisable() override { drawing_.reset(); }

 private:
  struct Spark {
    glm::vec3 at{0};
    float size = 1, room = 0;  // to the nearest one that comes before it, in units of the world
  };
  // The sparks of one kind of regions.
  struct Layer {
    std::shared_ptr<engine::Material> material;
    std::vector<Spark> sparks;
    int paints = 0;  // the version that they were read from
    engine::GeoPoint centre;
  };
  void Draw(std::vector<engine::DrawItem>& items);
  void Read(int level, Layer& layer) const;
  // Adds the sparks that have room. Returns how many they are; a spark that still grows counts in part.
  float AddTo(engine::Mesh& mesh, const std::vector<Spark>& sparks, float radius, float grown) const;

  const Map& map_;
  const state::Game& game_;
  std::array<Layer, kRegionKinds.size()> layers_;
  std::shared_ptr<void> drawing_;
};

}  // namespace field
