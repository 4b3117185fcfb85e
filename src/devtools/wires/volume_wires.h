#pragma once

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"

namespace devtools {

// Draws the outlines of the solids in the 3D scene that can be tapped.
class VolumeWires : public engine::Drawable {
 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  std::shared_ptr<engine::Mesh> mesh_ = std::make_shared<engine::Mesh>();
};

}  // namespace devtools
