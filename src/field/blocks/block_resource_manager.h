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
  bool ready() const { return materials_ != nullptr; }
  BlockMaterials& materials() const { return *materials_; }
  // Whether the camera is so near that grounds need all their details: they are drawn at the first time.
  void SetNear(bool isNear);
  // None for an unknown id.
  const PropMesh* GetPropMesh(int id) const;

 protected:
  void OnCreateSingleton() override;

 private:
  std::unique_ptr<BlockMaterials> materials_;
  std::shared_ptr<engine::Texture> fineGrounds_;
  bool isNear_ = false, isDrawn_ = false;
  std::map<int, PropMesh> propMeshes_;
};

}  // namespace field
