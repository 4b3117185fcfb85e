#pragma once

#include "engine/render/drawable.h"

namespace field {

struct Map;

// Fine lines over the whole field while the player paints from afar. Lies before the camera whose object it
// is added to.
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
