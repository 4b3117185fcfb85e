#pragma once

#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/render/material.h"
#include "engine/scene/object.h"
#include "field/meshes/mesh_plan.h"

namespace field {

// In which order the flat pieces of the map are drawn. They lie within a hair's breadth of each other, so the
// order decides and not the depth.
enum class BlockLayer {
  Raster = 100,
  CityGround = 300,
  Selection = 400,
  Outline = 500,
  Region = 600,  // each layer of regions a little above the finer ones
  Thing = 1900,  // hides what stands behind it, so that this costs less
  Solid = 2000,
  Glow = 3000
};

// One visible piece of a block, standing where its builder's object stands. Owned by the builder. There are
// thousands, so pieces are no scene objects: one source hands those that are enabled to the cameras.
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
  // Seen by a camera in the last drawn frame.
  bool isVisible() const;
  void SetMaterial(std::shared_ptr<const engine::Material> material) { item_.material = std::move(material); }
  void SetScale(const glm::vec3& scale) { scale_ = scale; }

  // Where pieces are drawn whose objects stay at their places in the world while the map shrinks.
  static inline glm::mat4 placeOfMap{1};

 protected:
  engine::Values values_;   // of this piece alone
  bool isInWorld_ = false;  // its object is

 private:
  struct Source;

  const engine::Object& at_;
  engine::DrawItem item_;
  glm::vec3 scale_{1};
  std::uint64_t seen_ = 0;
  int index_ = -1;  // among the enabled ones
};

}  // namespace field
