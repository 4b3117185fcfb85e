#pragma once

#include <map>
#include <memory>

#include "field/blocks/block_materials.h"
#include "field/meshes/props.h"
#include "framework/objects/singleton.h"

namespace field {

// Keeps the materials and prop models of all blocks. The map loads no tiles before they are ready.
class BlockResourceManager : public framework::SingletonBehaviour<BlockResourceManager> {
 public:
  bool ready() const { return materials_ != nullptr; }
  BlockMaterials& materials() const { return *materials_; }
  // Sets whether the camera is so near that grounds need all their details. The detailed picture is drawn
  // when it is first needed.
  void SetNear(bool isNear);
  // Returns null for an unknown id.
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
