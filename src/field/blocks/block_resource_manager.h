#pragma once

#include <map>
#include <memory>

#include "field/blocks/block_materials.h"
#include "field/meshes/props.h"
#include "framework/objects/singleton.h"

namespace field {

// What all blocks draw with: materials and prop models. The map loads nothing before it is ready.
class BlockResourceManager : public framework::SingletonBehaviour<BlockResourceManager> {
 public:
  bool ready() const { return m_Materials != nullptr; }
  BlockMaterials& materials() const { return *m_Materials; }
  // Whether the camera is so near that grounds need all their details: they are drawn at the first time.
  void SetNear(bool isNear);
  // None for an unknown id.
  const PropMesh* GetPropMesh(int id) const;

 protected:
  void OnCreateSingleton() override;

 private:
  std::unique_ptr<BlockMaterials> m_Materials;
  std::shared_ptr<engine::Texture> m_FineGrounds;
  bool m_IsNear = false, m_IsDrawn = false;
  std::map<int, PropMesh> m_PropMeshDictionary;
};

}  // namespace field
