#include "field/blocks/block_resource_manager.h"

#include "field/look/ground_atlas.h"
#include "field/look/prop_models.h"
#include "framework/objects/background.h"
#include "framework/objects/call.h"

namespace field {

void BlockResourceManager::OnCreateSingleton() {
  for (int id = 1; id <= kPropModels; ++id) propMeshes_[id] = BuildPropModel(id);
  materials_ = std::make_unique<BlockMaterials>();
}

void BlockResourceManager::SetNear(bool isNear) {
  if (std::exchange(isNear_, isNear) == isNear) return;
  materials_->ShowFine(isNear ? fineGrounds_ : nullptr);
  if (!isNear || std::exchange(isDrawn_, true)) return;
  constexpr int kFine = 512;  // pixels along each pattern in the finer picture
  framework::Background::Run(
      [] { return DrawGroundAtlas(false, kFine); },
      framework::WhileAlive(*this, [this](const std::shared_ptr<engine::Texture>& drawn) {
        fineGrounds_ = drawn;
        if (isNear_) materials_->ShowFine(drawn);
      }));
}

const PropMesh* BlockResourceManager::GetPropMesh(int id) const {
  const auto found = propMeshes_.find(id);
  return found != propMeshes_.end() ? &found->second : nullptr;
}

}  // namespace field
