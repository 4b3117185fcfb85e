#pragma once

#include "engine/render/drawable.h"

namespace field {

struct Map;

// A grid of fine lines over the whole view while the player paints from afar. It is a component of a camera's
// object, and lies just in front of that camera.
class RemoteModeLattice : public engine::Drawable {
 public:
  explicit RemoteModeLattice(const Map& map) : map_(map) {}

  void OnCreate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  const Map& map_;
  std::shared_ptr<engine::Mesh> mesh_;
  std::shared_ptr<engine::Material> material_;
};

}  // namespace field
