#include "field/blocks/block_resource_manager.h"

#include "field/look/ground_atlas.h"
#include "field/look/prop_models.h"
#include "framework/objects/background.h"
#include "framework/objects/call.h"

namespace field {

void BlockResourceManager::OnCreateSingleton() {
  for (int id = 1; id <= kPropModels; ++id) m_PropMeshDictionary[id] = BuildPropModel(id);
  m_Materials = std::make_unique<BlockMaterials>();
}

void BlockResourceManager::SetNear(bool isNear) {
  if (std::exchange(m_IsNear, isNear) == isNear) return;
  m_Materials->ShowFine(isNear ? m_FineGrounds : nullptr);
  if (!isNear || std::exchange(m_IsDrawn, true)) return;
  constexpr int kFine = 512;  // pixels along a cell
  framework::Background::Run(
      [] { return DrawGroundAtlas(false, kFine); },
      framework::WhileAlive(*this, [this](const std::shared_ptr<engine::Texture>& drawn) {
        m_FineGrounds = drawn;
        if (m_IsNear) m_Materials->ShowFine(drawn);
      }));
}

const PropMesh* BlockResourceManager::GetPropMesh(int id) const {
  const auto found = m_PropMeshDictionary.find(id);
  return found != m_PropMeshDictionary.end() ? &found->second : nullptr;
}

}  // namespace field
