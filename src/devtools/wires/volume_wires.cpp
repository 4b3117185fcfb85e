#include "devtools/wires/volume_wires.h"

#include "devtools/wires/primitive_renderer.h"
#include "engine/render/volume.h"

namespace devtools {

using namespace engine;

void VolumeWires::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  if (!camera.isMain) return;
  m_Mesh->Clear();
  for (const auto& root : Engine::Current().roots()) {
    for (const Volume* volume : root->GetAllInChildren<Volume>())
      AddWires(*m_Mesh, camera, volume->PlaceSeenFrom(camera.object().position()),
               {PrimitiveType::CAPSULE, volume->centre, {volume->radius, volume->height, volume->radius}});
  }
  if (m_Mesh->positions.empty()) return;
  m_Mesh->RecomputeBounds();
  m_Mesh->Changed();
  items.emplace_back(Item(m_Mesh, PlainBlended())).place = glm::mat4(1);
}

}  // namespace devtools
