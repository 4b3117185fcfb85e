#include "field/regions/region_parts.h"

#include <algorithm>
#include <glm/ext/matrix_transform.hpp>

#include "engine/scene/engine.h"
#include "engine/text/colour.h"
#include "field/camera/place_of_map.h"
#include "field/environment/environment.h"
#include "field/meshes/map_utilities.h"
#include "field/meshes/mesh_plan.h"
#include "field/regions/region_materials.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "network/services/blocks_download.h"
#include "tiles/convert.h"

namespace field {

namespace {

std::uint64_t FrameNow() { return engine::Engine::Current().clock().frame; }

}  // namespace

void RegionParts::Show(const std::string& id, const engine::GeoPoint& middle, const glm::vec4& ground,
                       const state::BlockPaints::Inside& inside) {
  if (ground.a == 0 || (inside.parts.empty() && !m_Regions.contains(id))) return;
  Region& region = m_Regions[id];
  region.frame = FrameNow();
  region.middle = middle;
  region.own.Set(engine::ValueId("_Color"), ground);
  if (!std::exchange(region.isAsked, true)) {
    region.own.Set(engine::ValueId("_IsPart"), 1.f);
    Ask(id);
  }
  const float night = m_Map.environment ? m_Map.environment->lamps() : 0;
  if (region.shapes == nullptr || (region.version == inside.version && region.night == night)) return;
  region.version = inside.version;
  region.night = night;
  Build(region, inside);
}

void RegionParts::Ask(const std::string& id) {
  std::make_shared<network::services::RegionShapes>()->Request(
      id, framework::WhileAlive(*this, [this, id](const std::shared_ptr<const tiles::TileData>& shapes) {
        const auto region = m_Regions.find(id);
        if (region != m_Regions.end()) region->second.shapes = shapes;
      }));
}

void RegionParts::Build(Region& region, const state::BlockPaints::Inside& inside) {
  std::map<std::string_view, float> shares;
  for (const auto& part : inside.parts) shares[part.id] = part.share;
  auto mesh = std::make_shared<engine::Mesh>();
  for (const tiles::TileBlock& block : region.shapes->blocks) {
    const auto share = shares.find(block.block_id);
    if (share == shares.end()) continue;
    const auto colourBy = [&](const MapColorSetting& light) {
      return MapUtilities::CalcAreaColor(light, std::max(share->second, kLeastShare), true);
    };
    const glm::vec4 colour =
        glm::mix(colourBy(kSectionColors.day), colourBy(kSectionColors.night), region.night);
    const MeshPlan plan = CreatePlan(block, true);
    const auto first = static_cast<std::uint32_t>(mesh->positions.size());
    mesh->positions.insert(mesh->positions.end(), plan.vertices.begin(), plan.vertices.end());
    mesh->colours.resize(mesh->positions.size(), engine::PackColour(colour));
    for (const int corner : plan.triangles) mesh->indices.push_back(first + corner);
  }
  mesh->RecomputeBounds();
  region.mesh = mesh->indices.empty() ? nullptr : std::move(mesh);
}

void RegionParts::Draw(int layer, std::vector<engine::DrawItem>& items) const {
  if (!m_Map.centre) return;
  for (const auto& [id, region] : m_Regions) {
    if (region.mesh == nullptr || region.frame != FrameNow()) continue;
    engine::DrawItem& item = items.emplace_back();
    item.mesh = region.mesh;
    item.material = m_Materials.ground;
    item.own = &region.own;
    item.layer = layer;
    item.order = 1;  // over the ground of all regions
    item.place = glm::translate(PlaceOfMap(m_Map), tiles::Convert::CalculateWorldPosition(
                                                       m_Map.centre->centerLocation(), region.middle));
  }
}

void RegionParts::DropHidden() {
  // This frame may not have come to them yet.
  std::erase_if(m_Regions, [](const auto& region) { return region.second.frame + 1 < FrameNow(); });
}

}  // namespace field
