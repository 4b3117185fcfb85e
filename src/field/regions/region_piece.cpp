#include "field/regions/region_piece.h"

#include <algorithm>
#include <array>

#include "field/blocks/mesh_builder_director.h"
#include "field/meshes/edge_mesh.h"
#include "field/meshes/ground_mesh.h"
#include "field/world/map.h"
#include "field/world/seen_ground.h"
#include "framework/maths/collision_utilities.h"

namespace field {

RegionPiece::RegionPiece(const Map& map, const RegionKind& kind, const RegionMaterials& materials,
                         const Place& place, std::shared_ptr<const tiles::TileBlock> block)
    : m_Map(map), m_Kind(kind), m_Materials(materials), m_Place(place), m_Block(std::move(block)) {
  m_Map.builders->Add(*this, BuildQueue::Priority::Low);
}

RegionPiece::~RegionPiece() {
  if (m_Map.builders) m_Map.builders->Remove(this);
}

std::size_t RegionPiece::Build() {
  const auto block = std::exchange(m_Block, nullptr);
  if (block == nullptr) return 0;
  const bool fine = m_Kind.drawsEdgesEarlier;
  m_Plan = CreatePlan(*block, !fine);
  m_Grounds = MakeRenderers(CreateGrounds(m_Plan, false), m_Materials.ground);
  m_Edges = MakeRenderers(
      fine ? CreateInnerEdges(m_Plan, m_Place.tileWidth, m_Kind.lineWidth)
           : CreateRoundEdges(m_Plan, m_Place.tileWidth, m_Kind.lineWidth, m_Kind.borderWidth > 1),
      m_Materials.edge);
  Colour();
  Show();
  return 4 * m_Plan.vertices.size();  // three quarters of them in the borders
}

RegionPiece::Renderers RegionPiece::MakeRenderers(const std::vector<MeshData>& meshes,
                                                  const std::shared_ptr<engine::Material>& material) const {
  Renderers renderers;
  for (const MeshData& mesh : meshes) {
    if (mesh.triangles.empty()) continue;
    renderers.push_back(std::make_unique<Renderer>(m_Place.tile, material));
    renderers.back()->Initialize(mesh);
  }
  return renderers;
}

void RegionPiece::SetVisible(bool ground, bool edge) {
  if (ground == m_GroundVisible && edge == m_EdgeVisible) return;
  m_GroundVisible = ground;
  m_EdgeVisible = edge;
  Show();
}

void RegionPiece::Show() {
  for (const auto& ground : m_Grounds) ground->SetEnabled(m_GroundVisible);
  for (const auto& edge : m_Edges) edge->SetEnabled(m_EdgeVisible);
}

void RegionPiece::SetColours(const glm::vec4& ground, const glm::vec4& edge) {
  if (ground == m_GroundColour && edge == m_EdgeColour) return;
  m_GroundColour = ground;
  m_EdgeColour = edge;
  Colour();
}

void RegionPiece::Colour() {
  for (const auto& renderer : m_Grounds) renderer->SetColour(m_GroundColour);
  for (const auto& renderer : m_Edges) renderer->SetColour(m_EdgeColour);
}

bool RegionPiece::isSeen() const {
  return std::ranges::any_of(m_Grounds, [](const auto& ground) { return ground->isVisible(); });
}

void RegionPiece::Cover(SeenGround& seen) const {
  if (m_GroundColour.a < 1) return;
  const glm::vec3 place = m_Place.tile.position(), scale = m_Place.tile.localScale();
  const auto at = [&](std::size_t index) {
    const glm::vec3 point = place + scale * m_Plan.vertices[m_Plan.triangles[index]];
    return glm::vec2(point.x, point.z);
  };
  for (std::size_t i = 0; i + 2 < m_Plan.triangles.size(); i += 3)
    seen.Cover(std::array{at(i), at(i + 1), at(i + 2)});
}

bool RegionPiece::Contains(const glm::vec3& point) const {
  if (point.x < m_Plan.minVertex.x || point.x > m_Plan.maxVertex.x || point.z < m_Plan.minVertex.y ||
      point.z > m_Plan.maxVertex.y) {
    return false;
  }
  return framework::CollisionUtilities::IsInMeshXZ(m_Plan.vertices, m_Plan.triangles, point);
}

}  // namespace field
