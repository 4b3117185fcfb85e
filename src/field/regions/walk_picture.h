#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/render/material.h"
#include "engine/scene/object.h"
#include "tiles/tile_data.h"

namespace engine {
class Renderer;
}

namespace field {

struct Map;

void AddWalkShader(engine::Renderer& renderer);

// Shows the painted blocks along a recorded walk over the towns, so that all of it can be seen in one
// picture. From so far away, no other blocks are loaded. Towns and quarters have quieter colours meanwhile.
class WalkPicture : public engine::Component {
 public:
  // What the player's circle has reached, in world units seen from the start of the walk.
  struct Circle {
    glm::vec3 middle;
    float radius;
  };

  explicit WalkPicture(const Map& map);

  // Loads the painted blocks in these circles. The last walk vanishes.
  void Load(const engine::GeoPoint& start, std::vector<Circle> way);
  void Forget();
  bool isLoaded() const { return mesh_ != nullptr; }
  // Whether it is still to appear.
  bool isAwaited() const { return isWanted_ && (!reading_.ended() || (isLoaded() && fade_ < 1)); }
  // Shows them whenever the map is so far away, until it returns to the player.
  void Show() { isWanted_ = true; }
  float shown() const;  // opacity
  // Returns the place of the walk that is nearest to a position.
  glm::vec3 NearestTo(const glm::vec3& position) const;

  void OnEnable() override;
  void OnDisable() override { drawing_.reset(); }
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  using Tile = std::shared_ptr<const tiles::TileData>;

  std::vector<glm::ivec3> FindTiles() const;
  engine::Steps Read();
  glm::mat4 place() const;
  void Draw(std::vector<engine::DrawItem>& items);

  const Map& map_;
  const std::shared_ptr<engine::Material> material_ = std::make_shared<engine::Material>();
  engine::GeoPoint start_;
  std::vector<Circle> way_;
  std::shared_ptr<const engine::Mesh> mesh_;
  engine::Routine reading_;
  bool isWanted_ = false;
  float fade_ = 0;
  std::shared_ptr<void> drawing_;
};

}  // namespace field
