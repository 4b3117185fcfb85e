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

// Where in the country the player has painted, as shapes there would be too small to be seen: a blossom on
// the meadow by day, a light by night. Sparks that would touch a larger one, or the player's head, wait until
// one looks from nearer.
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
  void Draw(std::vector<engine::DrawItem>& items);
  void Read();
  // Adds the sparks that have room. Returns how many they are; a spark that still grows counts in part.
  float AddTo(engine::Mesh& mesh, float radius, float grown) const;

  const Map& map_;
  const state::Game& game_;
  const std::shared_ptr<engine::Material> material_ = std::make_shared<engine::Material>();
  std::vector<Spark> sparks_;
  int paints_ = 0;  // the version that they were read from
  engine::GeoPoint centre_;
  std::shared_ptr<void> drawing_;
};

}  // namespace field
