#pragma once

#include "engine/render/ribbon.h"

namespace devtools {

// The solids that take taps in the field, as wires. What lies behind them is paler.
class VolumeWires : public engine::Drawable {
 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  std::shared_ptr<engine::Mesh> m_Mesh = std::make_shared<engine::Mesh>();
};

// A capsule upright along its axis; a sphere, where the axis has no length.
struct Capsule {
  glm::vec3 centre{0}, halfAxis{0, 0, 0};
  float radius = 1;
};
void AddWires(engine::Mesh& mesh, const engine::Camera& camera, const Capsule& capsule);

}  // namespace devtools
