#pragma once

#include <memory>

#include "engine/canvas/pointer.h"
#include "field/meshes/mesh_plan.h"

namespace field {

// The part of a block's ground that takes taps. All of them lie at height 0, so a tap is a point against
// triangles. The events go to the PointerTrigger of the same object.
class BlockCollider : public engine::Component {
 public:
  BlockCollider() { SetEnabled(false); }

  // Without a mesh nothing is hit, enabled or not. The plan is that of the builder.
  void SetMesh(std::shared_ptr<const MeshPlan> plan) { plan_ = std::move(plan); }
  bool Contains(const glm::vec3& world) const;

  void AddEventListener(engine::PointerTrigger::Kind kind, engine::PointerTrigger::Listener call);
  void RemoveEventListeners();

  void OnEnable() override;
  void OnDisable() override;

 private:
  std::shared_ptr<const MeshPlan> plan_;
  std::size_t index_ = 0;  // among the enabled ones
};

}  // namespace field
