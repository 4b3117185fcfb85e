#pragma once

#include <memory>
#include <vector>

#include "field/blocks/block_renderer.h"
#include "field/camera/place_of_map.h"
#include "framework/objects/singleton.h"

namespace field {

// A short curtain of light along the outline of a block whose painting has just been asked for.
class AuroraManager : public framework::SingletonBehaviour<AuroraManager> {
 public:
  // The outline as its strip is made: pairs of a boundary point and the point beside it.
  void Put(const MeshData& outline, const glm::vec3& relativeShift);

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override { object().Add<StaysOnMap>(); }

 private:
  struct Curtain {
    std::unique_ptr<BlockRenderer> renderer;
    float timer = 0;  // seconds left
  };
  std::vector<Curtain> m_Curtains;
};

}  // namespace field
