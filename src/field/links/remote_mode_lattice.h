#pragma once

#include "engine/render/drawable.h"

namespace field {

struct Map;

// Fine lines over the whole field while the player paints from afar. Lies before the camera whose object it
// is added to.
class RemoteModeLattice : public engine::Drawable {
 public:
  explicit RemoteModeLattice(const Map& map) : m_Map(map) {}

  void OnCreate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  const Map& m_Map;
  std::shared_ptr<engine::Mesh> m_Mesh;
  std::shared_ptr<engine::Material> m_Material;
};

}  // namespace field
