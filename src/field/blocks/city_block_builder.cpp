#include "field/blocks/city_block_builder.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "field/blocks/aurora_manager.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/meshes/edge_mesh.h"
#include "field/meshes/ground_mesh.h"
#include "field/world/map.h"

namespace field {

namespace {

constexpr float kOutlineWidth = 2;

}  // namespace

void CityBlockBuilder::OnCreate() {
  m_Collider = object().Add<BlockCollider>();
  m_PropBuilder = std::make_unique<CityBlockPropBuilder>(m_Map, object(), m_Tables);
}

void CityBlockBuilder::OnDestroy() {
  Deactivate();
  DestroyMeshes();
  m_PropBuilder.reset();
}

void CityBlockBuilder::Initialize(std::shared_ptr<const tiles::TileBlock> block,
                                  CityBlockPropBuilder::Things things, float tileWidth,
                                  const glm::ivec3& tileCoordAndZoom,
                                  std::function<void(CityBlockBuilder&)> onBuilded) {
  DestroyMeshes();
  m_Block = std::move(block);
  m_PropBuilder->SetThings(std::move(things));
  m_TileWidth = tileWidth;
  m_TileCoordAndZoom = tileCoordAndZoom;
  m_OnBuilded = std::move(onBuilded);
  m_Map.builders->Add(*this, BuildQueue::Priority::High);
}

std::size_t CityBlockBuilder::Build() {
  const auto block = std::exchange(m_Block, nullptr);
  if (block == nullptr) return 0;
  m_Plan = std::make_shared<const MeshPlan>(CreatePlan(*block, false));
  m_GroundMeshDataList = CreateGrounds(*m_Plan, false);
  m_OutlineMeshDataList = CreateOutlines(*m_Plan, m_TileWidth, kOutlineWidth);
  for (const MeshData& data : m_GroundMeshDataList) {
    m_BlockGroundRendererList.emplace_back(std::make_unique<CityBlockGroundRenderer>(object()))
        ->Initialize(data);
    m_BlockSelectedRendererList.emplace_back(std::make_unique<CityBlockSelectedRenderer>(object()))
        ->Initialize(data);
  }
  for (const MeshData& data : m_OutlineMeshDataList) {
    m_BlockOutlineRendererList.emplace_back(std::make_unique<CityBlockOutlineRenderer>(object()))
        ->Initialize(data);
  }
  m_Collider->SetMesh(m_Plan);
  m_Shown = {};
  std::size_t vertices = m_Plan->vertices.size();
  for (const MeshData& data : m_OutlineMeshDataList) vertices += data.vertices.size();
  if (const auto onBuilded = std::exchange(m_OnBuilded, nullptr)) onBuilded(*this);
  return vertices;
}

void CityBlockBuilder::Deactivate() {
  if (m_Map.builders) m_Map.builders->Remove(this);
  m_PropBuilder->RemoveBuild();
  object().SetActive(false);
}

void CityBlockBuilder::DestroyMeshes() {
  m_OnBuilded = nullptr;
  m_Plan = nullptr;
  if (m_Collider) {
    m_Collider->RemoveEventListeners();
    m_Collider->SetMesh(nullptr);
  }
  m_PropBuilder->DestroyMeshes();
  m_BlockGroundRendererList.clear();
  m_BlockSelectedRendererList.clear();
  m_BlockOutlineRendererList.clear();
  m_GroundMeshDataList.clear();
  m_OutlineMeshDataList.clear();
}

void CityBlockBuilder::SetGroundParameters(int value, const glm::vec3& clickedPosition, bool tap) {
  m_Shown.ground = value != 0;
  m_Shown.baseOutlineColor = CityBlockOutlineRenderer::GetOutLineColor(value);
  for (const auto& renderer : m_BlockGroundRendererList) renderer->SetGround(value, clickedPosition, tap);
}

void CityBlockBuilder::SetPropParameters(int value, const std::string& blockId, bool tap, bool instant) {
  if (m_Plan != nullptr) m_PropBuilder->Startup(value, blockId, m_Plan, tap, instant);
}

void CityBlockBuilder::SetSelectedParameters(bool value, const glm::vec4& color) {
  if (value == m_Shown.selected && color == m_Shown.selectedColor) return;
  m_Shown.selected = value;
  m_Shown.selectedColor = color;
  for (const auto& renderer : m_BlockSelectedRendererList) renderer->SetParameters(value, color);
}

void CityBlockBuilder::SetRemoteModeParameters(bool value) {
  for (const auto& renderer : m_BlockGroundRendererList) renderer->SetRemoteMode(value);
}

void CityBlockBuilder::UpdateRenderer(const CityBlockUpdateParameters& updateParameters) {
  if (m_Shown.ground) {
    for (const auto& renderer : m_BlockGroundRendererList) renderer->UpdateRenderer(updateParameters);
  }
  if (m_Shown.selected) {
    for (const auto& renderer : m_BlockSelectedRendererList) renderer->UpdateRenderer(updateParameters);
  }
  ShowOutline(OutlineColour(updateParameters));
  m_PropBuilder->UpdateRenderer(updateParameters);
}

std::optional<glm::vec4> CityBlockBuilder::OutlineColour(
    const CityBlockUpdateParameters& updateParameters) const {
  switch (m_Shown.edgeMode) {
    case EdgeMode::PaintedHarvested:
      return updateParameters.harvestedOutLineColor;
    case EdgeMode::PaintedVisited:
      return updateParameters.paintedOutLineColor;
    case EdgeMode::Visited:
      return updateParameters.visitedOutLineColor;
    case EdgeMode::None:
      break;
  }
  if (updateParameters.remoteMode) {
    return m_Shown.selected ? std::optional(updateParameters.remoteOutLineColor) : std::nullopt;
  }
  return m_Shown.ground ? m_Shown.baseOutlineColor * m_Shown.environmentColor : KerbColour(updateParameters);
}

// Farther away, the drawn map is fine enough.
std::optional<glm::vec4> CityBlockBuilder::KerbColour(
    const CityBlockUpdateParameters& updateParameters) const {
  constexpr float kReach = 500, kFade = 100;
  if (!updateParameters.kerbColor || m_Plan == nullptr) return std::nullopt;
  const glm::vec2 middle = (m_Plan->minVertex + m_Plan->maxVertex) * .5f;
  const glm::vec3 place = object().position() + glm::vec3(middle.x, 0, middle.y);
  const float shown = std::min((kReach - glm::distance(place, updateParameters.eye)) / kFade, 1.f);
  if (!(shown > 0)) return std::nullopt;
  return glm::vec4(glm::vec3(*updateParameters.kerbColor), shown);
}

void CityBlockBuilder::ShowOutline(const std::optional<glm::vec4>& color) {
  if (color == m_Shown.outlineColor) return;
  m_Shown.outlineColor = color;
  for (const auto& renderer : m_BlockOutlineRendererList) {
    if (color) {
      renderer->SetRendererEnabled(*color);
    } else {
      renderer->SetRendererDisabled();
    }
  }
}

bool CityBlockBuilder::isVisible() const {
  const auto seen = [](const auto& renderer) { return renderer->isVisible(); };
  return std::ranges::any_of(m_BlockGroundRendererList, seen) ||
         std::ranges::any_of(m_BlockOutlineRendererList, seen);
}

void CityBlockBuilder::PutEnergyBall(EnergyBallManager::Kind kind) {
  if (!m_Map.energyBalls) return;
  for (const MeshData& data : m_GroundMeshDataList) {
    m_Map.energyBalls->Put(data, object().position(), kind);
  }
}

void CityBlockBuilder::PutAurora() {
  auto* aurora = m_Map.auroras.get();
  if (aurora == nullptr) return;
  for (const MeshData& data : m_OutlineMeshDataList) aurora->Put(data, object().position());
}

}  // namespace field
