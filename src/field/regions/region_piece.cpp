#include "field/regions/region_piece.h"

#include <algorithm>
#include <array>

#include "engine/render/frustum.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/meshes/edge_mesh.h"
#include "field/meshes/ground_mesh.h"
#include "field/world/map.h"
#include "field/world/seen_ground.h"
#include "framework/maths/collision_utilities.h"

namespace field {

RegionPiece::RegionPiece(const Map& map, const RegionKind& kind, const RegionMaterials& materials,
                         const Place& place, std::shared_ptr<const tiles::TileBlock> block)
    : map_(map), kind_(kind), materials_(materials), place_(place), block_(std::move(block)) {
  map_.builders->Add(*this, BuildQueue::Priority::Low);
}

RegionPiece::~RegionPiece() {
  if (map_.builders) map_.builders->Remove(this);
}

std::size_t RegionPiece::Build() {
  const auto block = std::exchange(block_, nullptr);
  if (block == nullptr) return 0;
  const bool fine = kind_.drawsEdgesEarlier;
  plan_ = CreatePlan(*block, !fine);
  grounds_ = MakeRenderers(CreateGrounds(plan_, false), materials_.ground);
  edges_ =
      MakeRenderers(fine ? CreateInnerEdges(plan_, place_.tileWidth, kind_.lineWidth)
                         : CreateRoundEdges(plan_, place_.tileWidth, kind_.lineWidth, kind_.borderWidth > 1),
                    materials_.edge);
  Colour();
  Show();
  return 4 * plan_.vertices.size();  // estimate: one vertex for the ground, three for the borders
}

RegionPiece::Renderers RegionPiece::MakeRenderers(const std::vector<MeshData>& meshes,
                                                  const std::shared_ptr<engine::Material>& material) const {
  Renderers renderers;
  for (const MeshData& mesh : meshes) {
    if (mesh.triangles.empty()) continue;
    renderers.push_back(std::make_unique<Renderer>(place_.tile, material));
    renderers.back()->Initialize(mesh);
  }
  return renderers;
}

void RegionPiece::SetVisible(bool ground, bool edge) {
  if (ground == groundVisible_ && edge == edgeVisible_) return;
  // Somebody waits for it now, and shouldn't wait for thousands of painted blocks before it.
  if (ground && block_ != nullptr) map_.builders->Add(*this, BuildQueue::Priority::High);
  groundVisible_ = ground;
  edgeVisible_ = edge;
  Show();
}

void RegionPiece::Show() {
  for (const auto& ground : grounds_) ground->SetEnabled(groundVisible_);
  for (const auto& edge : edges_) edge->SetEnabled(edgeVisible_);
}

void RegionPiece::SetColours(const glm::vec4& ground, const glm::vec4& edge) {
  if (ground == groundColour_ && edge == edgeColour_) return;
  groundColour_ = ground;
  edgeColour_ = edge;
  Colour();
}

void RegionPiece::Colour() {
  for (const auto& renderer : grounds_) renderer->SetColour(groundColour_);
  for (const auto& renderer : edges_) renderer->SetColour(edgeColour_);
}

bool RegionPiece::IsIn(const engine::Frustum& picture) const {
  const auto corner = [](glm::vec2 point) { return glm::vec3(point.x, 0, point.y); };
  return !grounds_.empty() &&
         picture.Sees({corner(plan_.minVertex), corner(plan_.maxVertex)}, place_.tile.localToWorld());
}

void RegionPiece::Cover(SeenGround& seen) const {
  if (groundColour_.a < 1) return;
  const glm::vec3 place = place_.tile.position(), scale = place_.tile.localScale();
  const auto at = [&](std::size_t index) {
    const glm::vec3 point = place + scale * plan_.vertices[plan_.triangles[index]];
    return glm::vec2(point.x, point.z);
  };
  for (std::size_t i = 0; i + 2 < plan_.triangles.size(); i += 3)
    seen.Cover(std::array{at(i), at(i + 1), at(i + 2)});
}

bool RegionPiece::Contains(const glm::vec3& point) const {
  if (point.x < plan_.minVertex.x || point.x > plan_.maxVertex.x || point.z < plan_.minVertex.y ||
      point.z > plan_.maxVertex.y) {
    return false;
  }
  return framework::CollisionUtilities::IsInMeshXZ(plan_.vertices, plan_.triangles, point);
}

}  // namespace field
