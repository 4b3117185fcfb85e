#pragma once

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
  void Initialize(std::shared_ptr<const engine::Mesh> mesh) { m_Item.mesh = std::move(mesh); }

  bool isEnabled() const { return m_Index >= 0; }
  void SetEnabled(bool enabled);
  // Seen by a camera in the last drawn frame.
  bool isVisible() const;
  void SetMaterial(std::shared_ptr<const engine::Material> material) {
    m_Item.material = std::move(material);
  }
  void SetScale(const glm::vec3& scale) { m_Scale = scale; }

 protected:
  engine::Values m_Values;  // of this piece alone

 private:
  struct Source;

  const engine::Object& m_At;
  engine::DrawItem m_Item;
  glm::vec3 m_Scale{1};
  std::uint64_t m_Seen = 0;
  int m_Index = -1;  // among the enabled ones
};

}  // namespace field
