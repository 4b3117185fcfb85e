#include "field/blocks/city_block_prop_builder.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "field/blocks/block_resource_manager.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/look/shadows.h"
#include "field/look/solids.h"
#include "field/world/map.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/places.h"
#include "ui/widgets/sound_setting.h"

namespace field {

namespace {

constexpr float kSpeed = 10;  // phases per second
constexpr float kHighest = 2;
constexpr float kClearing = 17;  // around what stands on a block

}  // namespace

void CityBlockPropBuilder::Startup(int prefabId, const std::string& blockId,
                                   std::shared_ptr<const MeshPlan> plan, bool tap, bool instant) {
  m_PrefabId = prefabId;
  m_BlockId = blockId;
  m_Plan = std::move(plan);
  m_NextPhase = m_Phase = Phase::None;
  m_Delay = false;
  m_Ratio = 0;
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
    m_Delay = true;
    m_Phase = Phase::Close;
  } else {
    Clear();
    AddBuild();
    m_NextPhase = Phase::Open;
  }
  if (tap) ui::SoundSetting::PlaySound("SE_APPEAR_PROPS");
}

std::size_t CityBlockPropBuilder::Build() {
  const auto* resources = BlockResourceManager::instance();
  if (resources == nullptr || m_Plan == nullptr) return 0;
  // A prop without a row or a model is none.
  const PropMesh* model = resources->GetPropMesh(m_PrefabId);
  const auto row = m_Tables.GetBlockProps(m_PrefabId);
  m_RendererList.clear();
  std::size_t vertices = 0;
  if (model != nullptr && row != nullptr) {
    const PropSettings settings{row->amountRate,     row->scaleWidthMin,  row->scaleWidthMax,
                                row->scaleHeightMin, row->scaleHeightMax, row->widthHeightRatioEqual};
    auto layouts = ScatterProps(m_BlockId, *m_Plan, settings);
    std::erase_if(layouts, [&](const PropLayout& prop) {
      return m_Things != nullptr && std::ranges::any_of(*m_Things, [&](const glm::vec3& thing) {
               return glm::distance(thing, prop.position) < kClearing;
             });
    });
    for (PropMesh& mesh : CreateProps(*model, layouts)) {
      vertices += mesh.vertices.size();
      m_RendererList.push_back(std::make_unique<CityBlockPropRenderer>(m_Parent));
      m_RendererList.back()->Initialize(ToMesh(std::move(mesh)));
    }
    const float radius = ShadowRadius(*model);
    std::vector<Shadow> shadows;
    for (const PropLayout& prop : layouts) shadows.push_back({prop.position, prop.scale.x * radius});
    for (auto& mesh : ShadowMeshes(shadows)) {
      m_RendererList.push_back(std::make_unique<BlockRenderer>(m_Parent, ShadowMaterial()));
      m_RendererList.back()->Initialize(std::move(mesh));
    }
  }
  m_Phase = std::exchange(m_NextPhase, Phase::None);
  SetScale(m_Phase == Phase::None ? 1 : 0);
  SetVisible(Activation, true);
  return vertices;
}

void CityBlockPropBuilder::UpdateRenderer(const CityBlockUpdateParameters& updateParameters) {
  if (!isVisible() || m_Phase == Phase::None) return;
  m_Ratio = std::clamp(m_Ratio + updateParameters.deltaTime * kSpeed, 0.f, 1.f);
  const bool ended = m_Ratio == 1;
  switch (m_Phase) {
    case Phase::Close:
      SetScale((1 - m_Ratio) * kHighest);
      if (!ended) return;
      Clear();
      m_Phase = Phase::None;
      if (!m_Delay) return;
      AddBuild();
      m_NextPhase = Phase::Open;
      break;
    case Phase::Open:
      SetScale(m_Ratio * kHighest);
      if (ended) m_Phase = Phase::OpenR;
      break;
    default:
      SetScale(kHighest - m_Ratio);
      if (ended) m_Phase = Phase::None;
  }
  if (ended) m_Ratio = 0;
}

void CityBlockPropBuilder::SetVisible(VisibleFlag flag, bool value) {
  m_VisibleFlag = value ? m_VisibleFlag | flag : m_VisibleFlag & ~flag;
  for (const auto& renderer : m_RendererList) renderer->SetEnabled(isVisible());
}

void CityBlockPropBuilder::SetScale(float height) {
  for (const auto& renderer : m_RendererList) renderer->SetScale({1, height, 1});
}

void CityBlockPropBuilder::AddBuild() { m_Map.builders->Add(*this, BuildQueue::Priority::Medium); }

void CityBlockPropBuilder::RemoveBuild() {
  SetVisible(Activation, false);
  if (m_Map.builders) m_Map.builders->Remove(this);
}

void CityBlockPropBuilder::Clear() {
  DestroyMeshes();
  RemoveBuild();
}

}  // namespace field
