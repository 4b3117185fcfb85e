#include "devtools/wires/volume_wires.h"

#include "devtools/wires/primitive_renderer.h"
#include "engine/render/camera.h"
#include "engine/render/volume.h"

namespace devtools {

using namespace engine;

void VolumeWires::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  if (!camera.isMain) return;
  mesh_->Clear();
  for (const auto& root : Engine::Current().roots()) {
    for (const Volume* volume : root->GetAllInChildren<Volume>())
      AddWires(*mesh_, camera, volume->PlaceSeenFrom(camera.object().position()),
               {PrimitiveType::CAPSULE, volume->centre, {volume->radius, volume->height, volume->radius}});
  }
  if (mesh_->positions.empty()) return;
  mesh_->RecomputeBounds();
  mesh_->Changed();
  items.emplace_back(Item(mesh_, PlainBlended())).place = glm::mat4(1);
}

}  // namespace devtools
