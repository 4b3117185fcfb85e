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

// Marks the places in the country where the player has painted, because shapes would be too small to see
// there: with a blossom by day, and a light by night. A spark that would touch a larger one, or the player's
// head, appears only after zooming in.
class RegionSparks : public engine::Component {
 public:
  RegionSparks(const Map& map, const state::Game& game);

  void OnEnable() override;
  void OnDisable() override { drawing_.reset(); }

 private:
  struct Spark {
    glm::vec3 at{0};
    float size = 1, room = 0;  // `room`: distance to the nearest earlier spark, in units of the world
  };
  void Draw(std::vector<engine::DrawItem>& items);
  void Read();
  // Adds the sparks that have room, and returns their number. A spark that is still growing counts in part.
  float AddTo(engine::Mesh& mesh, float radius, float grown) const;

  const Map& map_;
  const state::Game& game_;
  const std::shared_ptr<engine::Material> material_ = std::make_shared<engine::Material>();
  std::vector<Spark> sparks_;
  int paints_ = 0;  // the version that the sparks were read from
  engine::GeoPoint centre_;
  std::shared_ptr<void> drawing_;
};

}  // namespace field
