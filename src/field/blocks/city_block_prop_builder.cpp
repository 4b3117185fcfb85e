#include "field/blocks/city_block_prop_builder.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/scene/maths.h"
#include "field/blocks/block_resource_manager.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/look/shadows.h"
#include "field/look/solids.h"
#include "field/world/map.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/places.h"

namespace field {

namespace {

constexpr float kSpeed = 10;  // phases of growing or shrinking per second
constexpr float kHighest = 2;
constexpr float kClearing = 17;  // distance between props and other things on a block

}  // namespace

void CityBlockPropBuilder::Startup(int prefabId, const std::string& blockId,
                                   std::shared_ptr<const MeshPlan> plan, bool tap, bool instant) {
  const bool isThere = (conditions_ & Activation) != 0 && prefabId == prefabId_ && plan == plan_;
  if (isThere) {  // building the same props anew would hide them for some frames
    if (tap && isVisible() && phase_ == Phase::None) phase_ = Phase::Hop;
    return;
  }
  prefabId_ = prefabId;
  blockId_ = blockId;
  plan_ = std::move(plan);
  nextPhase_ = phase_ = Phase::None;
  isReplaced_ = false;
  ratio_ = 0;
  if (instant && !tap) {
    Clear();
    if (prefabId != 0) AddBuild();
    return;
  }
  if (prefabId == 0) {
    Clear();
    return;
  }
  if (isVisible()) {
    isReplaced_ = true;
    phase_ = Phase::Close;
  } else {
    Clear();
    AddBuild();
    nextPhase_ = Phase::Open;
  }
}

std::size_t CityBlockPropBuilder::Build() {
  const auto* resources = BlockResourceManager::instance();
  if (resources == nullptr || plan_ == nullptr) return 0;
  // An id without a row in the tables, or without a model, shows no props.
  const PropMesh* model = resources->GetPropMesh(prefabId_);
  const auto row = tables_.GetBlockProps(prefabId_);
  renderers_.clear();
  std::size_t vertices = 0;
  if (model != nullptr && row != nullptr) {
    const PropSettings settings{row->amountRate,     row->scaleWidthMin,  row->scaleWidthMax,
                                row->scaleHeightMin, row->scaleHeightMax, row->widthHeightRatioEqual};
    auto layouts = ScatterProps(blockId_, *plan_, settings);
    std::erase_if(layouts, [&](const PropLayout& prop) {
      return things_ != nullptr && std::ranges::any_of(*things_, [&](const glm::vec3& thing) {
               return glm::distance(thing, prop.position) < kClearing;
             });
    });
    for (PropMesh& mesh : CreateProps(*model, layouts)) {
      vertices += mesh.vertices.size();
      renderers_.push_back(std::make_unique<CityBlockPropRenderer>(parent_));
      renderers_.back()->Initialize(ToMesh(std::move(mesh)));
    }
    const float radius = ShadowRadius(*model);
    std::vector<Shadow> shadows;
    for (const PropLayout& prop : layouts) shadows.push_back({prop.position, prop.scale.x * radius});
    for (auto& mesh : ShadowMeshes(shadows)) {
      renderers_.push_back(std::make_unique<BlockRenderer>(parent_, ShadowMaterial()));
      renderers_.back()->Initialize(std::move(mesh));
    }
  }
  phase_ = std::exchange(nextPhase_, Phase::None);
  SetScale(phase_ == Phase::None ? 1 : 0);
  SetVisible(Activation, true);
  return vertices;
}

void CityBlockPropBuilder::UpdateRenderer(const CityBlockUpdateParameters& frame) {
  if (!isVisible() || phase_ == Phase::None) return;
  ratio_ = std::clamp(ratio_ + frame.deltaTime * kSpeed, 0.f, 1.f);
  const bool ended = ratio_ == 1;
  switch (phase_) {
    case Phase::Close:
      SetScale(1 - ratio_);
      if (!ended) return;
      Clear();
      phase_ = Phase::None;
      if (!isReplaced_) return;
      AddBuild();
      nextPhase_ = Phase::Open;
      break;
    case Phase::Open:
    case Phase::Hop:
      SetScale(engine::Lerp(phase_ == Phase::Hop ? 1.f : 0.f, kHighest, ratio_));
      if (ended) phase_ = Phase::Settle;
      break;
    default:
      SetScale(kHighest - ratio_);
      if (ended) phase_ = Phase::None;
  }
  if (ended) ratio_ = 0;
}

void CityBlockPropBuilder::SetVisible(VisibleFlag flag, bool value) {
  conditions_ = value ? conditions_ | flag : conditions_ & ~flag;
  for (const auto& renderer : renderers_) renderer->SetEnabled(isVisible());
}

void CityBlockPropBuilder::SetScale(float height) {
  for (const auto& renderer : renderers_) renderer->SetScale({1, height, 1});
}

void CityBlockPropBuilder::AddBuild() { map_.builders->Add(*this, BuildQueue::Priority::Medium); }

void CityBlockPropBuilder::RemoveBuild() {
  SetVisible(Activation, false);
  if (map_.builders) map_.builders->Remove(this);
}

void CityBlockPropBuilder::Clear() {
  DestroyMeshes();
  RemoveBuild();
}

}  // namespace field
