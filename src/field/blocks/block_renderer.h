#pragma once

#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/render/material.h"
#include "engine/scene/object.h"
#include "field/meshes/mesh_plan.h"

namespace field {

// The order in which the flat pieces of the map are drawn. They lie so close above each other that depth
// can't decide it.
enum class BlockLayer {
  Raster = 100,
  CityGround = 300,
  Selection = 400,
  Outline = 500,
  Region = 600,  // coarser kinds of regions add a little to this
  Thing = 1900,  // drawn before Solid, because hidden pixels behind a thing cost less
  Solid = 2000,
  Glow = 3000
};

// One visible piece of a block, drawn where its builder's object is. Owned by the builder. There are
// thousands of pieces, so they aren't scene objects; one draw source passes the enabled ones to the cameras.
class BlockRenderer {
 public:
  BlockRenderer(const engine::Object& at, std::shared_ptr<const engine::Material> material);
  virtual ~BlockRenderer();
  BlockRenderer(const BlockRenderer&) = delete;
  BlockRenderer& operator=(const BlockRenderer&) = delete;

  void Initialize(const MeshData& data);
  void Initialize(std::shared_ptr<const engine::Mesh> mesh) { item_.mesh = std::move(mesh); }

  bool isEnabled() const { return index_ >= 0; }
  void SetEnabled(bool enabled);
  // Whether a camera saw the piece in the last drawn frame.
  bool isVisible() const;
  void SetMaterial(std::shared_ptr<const engine::Material> material) { item_.material = std::move(material); }
  void SetScale(const glm::vec3& scale) { scale_ = scale; }

  // The transformation of the map, which shrinks when zoomed out. Applied to pieces whose objects keep their
  // places in the world.
  static inline glm::mat4 placeOfMap{1};

 protected:
  engine::Values values_;   // values for this piece only
  bool isInWorld_ = false;  // whether placeOfMap applies to this piece

 private:
  struct Source;

  const engine::Object& at_;
  engine::DrawItem item_;
  glm::vec3 scale_{1};
  std::uint64_t seen_ = 0;
  int index_ = -1;  // index among the enabled pieces
};

}  // namespace field
