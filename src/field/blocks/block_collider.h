#pragma once

#include <memory>

#include "engine/canvas/pointer.h"
#include "field/meshes/mesh_plan.h"

namespace field {

// Takes the taps on one tile's part of a block. All colliders lie at height 0, so a tap is tested as a point
// against triangles. The events go to the PointerTrigger of the same object.
class BlockCollider : public engine::Component {
 public:
  BlockCollider() { SetEnabled(false); }

  // Sets the shape, which is the plan of the block's builder. Without one, nothing is hit.
  void SetMesh(std::shared_ptr<const MeshPlan> plan) { plan_ = std::move(plan); }
  bool Contains(const glm::vec3& world) const;

  void AddEventListener(engine::PointerTrigger::Kind kind, engine::PointerTrigger::Listener call);
  void RemoveEventListeners();

  void OnEnable() override;
  void OnDisable() override;

 private:
  std::shared_ptr<const MeshPlan> plan_;
  std::size_t index_ = 0;  // index among the enabled colliders
};

}  // namespace field
