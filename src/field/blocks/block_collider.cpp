#include "field/blocks/block_collider.h"

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "field/blocks/block_renderer.h"
#include "framework/maths/collision_utilities.h"

namespace field {

namespace {

constexpr int kCastOrder = 10;  // gets taps after solid things and before the ground

// Tests taps against the enabled colliders of all blocks.
struct Receiver {
  std::vector<BlockCollider*> colliders;
  std::shared_ptr<void> cast;

  std::optional<engine::Hit> HitAt(glm::vec2 screen) const {
    const engine::Camera* camera = engine::Camera::Main();
    const bool isFromAfar = BlockRenderer::placeOfMap != glm::mat4(1);  // from afar, only regions take taps
    if (camera == nullptr || isFromAfar) return std::nullopt;
    const auto ground = engine::GroundPoint(camera->ScreenRay(screen));
    if (!ground) return std::nullopt;
    for (BlockCollider* collider : colliders) {
      if (collider->Contains(*ground))
        return engine::Hit{.object = collider->object(), .worldPosition = *ground};
    }
    return std::nullopt;
  }
};

Receiver& TheReceiver() {
  static Receiver receiver;
  return receiver;
}

}  // namespace

bool BlockCollider::Contains(const glm::vec3& world) const {
  if (plan_ == nullptr) return false;
  const glm::vec3 p = object().InverseTransformPoint(world);
  if (p.x < plan_->minVertex.x || p.x > plan_->maxVertex.x || p.z < plan_->minVertex.y ||
      p.z > plan_->maxVertex.y) {
    return false;
  }
  return framework::CollisionUtilities::IsInMeshXZ(plan_->vertices, plan_->triangles, p);
}

void BlockCollider::AddEventListener(engine::PointerTrigger::Kind kind,
                                     engine::PointerTrigger::Listener call) {
  object().GetOrAdd<engine::PointerTrigger>().Add(kind, std::move(call));
}

void BlockCollider::RemoveEventListeners() {
  if (auto* trigger = object().Get<engine::PointerTrigger>()) trigger->RemoveAll();
}

void BlockCollider::OnEnable() {
  Receiver& receiver = TheReceiver();
  if (receiver.colliders.empty()) {
    if (auto* events = engine::EventSystem::Find()) {
      receiver.cast =
          events->AddFieldCast(kCastOrder, [&receiver](glm::vec2 screen) { return receiver.HitAt(screen); });
    }
  }
  index_ = receiver.colliders.size();
  receiver.colliders.push_back(this);
}

void BlockCollider::OnDisable() {
  Receiver& receiver = TheReceiver();
  receiver.colliders[index_] = receiver.colliders.back();
  receiver.colliders[index_]->index_ = index_;
  receiver.colliders.pop_back();
  if (receiver.colliders.empty()) receiver.cast.reset();
}

}  // namespace field
