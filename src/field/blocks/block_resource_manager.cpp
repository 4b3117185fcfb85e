#include "field/blocks/block_resource_manager.h"

#include "field/look/prop_models.h"

namespace field {

void BlockResourceManager::OnCreateSingleton() {
  for (int id = 1; id <= kPropModels; ++id) m_PropMeshDictionary[id] = BuildPropModel(id);
  m_Materials = std::make_unique<BlockMaterials>();
}

const PropMesh* BlockResourceManager::GetPropMesh(int id) const {
  const auto found = m_PropMeshDictionary.find(id);
  return found != m_PropMeshDictionary.end() ? &found->second : nullptr;
}

}  // namespace field
