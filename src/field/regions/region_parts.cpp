#include "field/regions/region_parts.h"

#include <algorithm>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <tuple>

#include "engine/scene/engine.h"
#include "engine/text/colour.h"
#include "field/camera/place_of_map.h"
#include "field/environment/environment.h"
#include "field/meshes/map_utilities.h"
#include "field/meshes/mesh_plan.h"
#include "field/regions/quarter_look.h"
#include "field/regions/region_kind.h"
#include "field/regions/region_materials.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "network/services/blocks_download.h"
#include "tiles/convert.h"

namespace field {

namespace {

constexpr float kPieceWidth = 4000;        // size of a piece, in units of the world
constexpr std::size_t kMostRegions = 200;  // regions in memory, including those out of sight

// The colours of the borders of towns.
constexpr glm::vec4 kBorderByDay(.35f, .35f, .22f, .3f), kBorderByNight(.58f, .66f, .87f, .35f);

std::uint64_t FrameNow() { return engine::Engine::Current().clock().frame; }

}  // namespace

// Builds the meshes of one piece.
class RegionParts::Shape {
 public:
  void AddGround(const MeshPlan& plan, const glm::vec4& colour, bool isLasting) {
    engine::Mesh& mesh = MeshFor(isLasting);
    const auto first = static_cast<std::uint32_t>(mesh.positions.size());
    mesh.positions.insert(mesh.positions.end(), plan.vertices.begin(), plan.vertices.end());
    mesh.colours.resize(mesh.positions.size(), engine::PackColour(colour));
    for (const int corner : plan.triangles) mesh.indices.push_back(first + corner);
  }

  // Adds the streets along the borders of a quarter. Two quarters share a street, and their borders run along
  // it in opposite directions. Only the border that runs north or east draws it, but a lit quarter always
  // adds its light. There are no streets along a shore.
  void AddStreets(const MeshPlan& plan, const QuarterLook& look) {
    int start = 0;
    for (const int end : plan.segments) {
      for (int i = start; i + 1 < end; ++i) {
        const glm::vec3 &from = plan.vertices[i], &to = plan.vertices[i + 1], way = to - from;
        const int* flags = &plan.flags[2 * i];
        const bool isShore = ((flags[0] & flags[2]) | (flags[1] & flags[3])) != 0;
        if (isShore || (way.x + way.z <= 0 && look.lit == 0)) continue;
        AddStreet(from, to, look);
      }
      start = end;
    }
  }

  Layer Finish() {
    for (const auto& mesh : {layer_.lasting, layer_.others}) mesh->RecomputeBounds();
    return {std::move(layer_.lasting), std::move(layer_.others)};
  }

 private:
  engine::Mesh& MeshFor(bool isLasting) { return isLasting ? *layer_.lasting : *layer_.others; }

  void AddStreet(const glm::vec3& from, const glm::vec3& to, const QuarterLook& look) {
    const glm::vec3 way = to - from;
    const float length = glm::length(way);
    if (length == 0) return;
    engine::Mesh& mesh = MeshFor(look.lit > 0);
    const auto first = static_cast<std::uint32_t>(mesh.positions.size());
    mesh.positions.insert(mesh.positions.end(), {from, from, to, to});
    mesh.normals.resize(first + 4, glm::vec3(-way.z, 0, way.x) / length);
    mesh.uvs.insert(mesh.uvs.end(), {{-1, look.lit}, {1, look.lit}, {-1, look.lit}, {1, look.lit}});
    mesh.colours.resize(first + 4, engine::PackColour(look.streets));
    for (const int corner : {0, 1, 2, 2, 1, 3}) mesh.indices.push_back(first + corner);
  }

  struct {
    std::shared_ptr<engine::Mesh> lasting = std::make_shared<engine::Mesh>(),
                                  others = std::make_shared<engine::Mesh>();
  } layer_;
};

void RegionParts::Show(const std::string& id, const glm::vec4& ground,
                       const state::BlockPaints::Inside& inside) {
  const bool isEmpty = inside.parts.empty() && materials_.streetsShown() == 0;
  if (ground.a == 0 || (isEmpty && !regions_.contains(id))) return;
  if (regions_.size() > kMostRegions && !regions_.contains(id)) DropHidden();
  Region& region = regions_[id];
  region.frame = FrameNow();
  region.own.Set(engine::ValueId("_Color"), ground);
  region.own.Set(engine::ValueId("_IsPart"), 1.f);
  Prepare(id);
  const float night = map_.environment ? map_.environment->lamps() : 0;
  if (region.shapes == nullptr || (region.version == inside.version && region.night == night)) return;
  region.version = inside.version;
  region.night = night;
  Build(region, inside);
}

void RegionParts::Ask(const std::string& id) {
  std::make_shared<network::services::RegionShapes>()->Request(
      id, framework::WhileAlive(*this, [this, id](const std::shared_ptr<const tiles::TileData>& shapes) {
        const auto region = regions_.find(id);
        if (region != regions_.end() && shapes != nullptr && !shapes->places.empty())
          region->second.shapes = shapes;
      }));
}

void RegionParts::Build(Region& region, const state::BlockPaints::Inside& inside) const {
  std::map<std::string_view, float> shares;
  for (const auto& part : inside.parts) shares[part.id] = part.share;
  struct Shapes {
    Shape grounds, streets;
  };
  std::map<std::pair<int, int>, Shapes> pieces;
  const MapColours& colours = kind_.partColours;
  region.quarters.clear();
  for (const tiles::TileBlock& block : region.shapes->blocks) {
    const auto known = shares.find(block.block_id);
    const bool isBegun = known != shares.end();
    if (!isBegun && kind_.linesUntil == 0) continue;
    const float share = isBegun ? std::max(known->second, kLeastShare) : 0;
    if (!block.name.empty()) {
      auto& [quarter, painted] = region.quarters[block.name];
      if (quarter == nullptr || share > painted) std::tie(quarter, painted) = std::pair(&block, share);
    }
    const MeshPlan plan = CreatePlan(block, true);
    const glm::ivec2 place(kind_.hasStreets ? (plan.minVertex + plan.maxVertex) / (2 * kPieceWidth)
                                            : glm::vec2(0));
    auto& [grounds, streets] = pieces[{place.x, place.y}];
    if (kind_.hasStreets) {
      const QuarterLook look = LookOfQuarter(block.block_id, share, region.night);
      grounds.AddGround(plan, glm::vec4(glm::vec3(look.ground), isBegun ? (1 + share) / 2 : 0), isBegun);
      streets.AddStreets(plan, look);
    } else {
      const auto mix = [&](const glm::vec4& day, const glm::vec4& dark) {
        return glm::mix(day, dark, region.night);
      };
      if (isBegun) {
        grounds.AddGround(plan,
                          mix(MapUtilities::CalcAreaColor(colours.day, share, true),
                              MapUtilities::CalcAreaColor(colours.night, share, true)),
                          true);
      }
      if (kind_.linesUntil > 0) streets.AddStreets(plan, {{}, mix(kBorderByDay, kBorderByNight), 0});
    }
  }
  region.pieces.clear();
  for (auto& [place, shapes] : pieces)
    region.pieces.push_back({shapes.grounds.Finish(), shapes.streets.Finish()});
}

void RegionParts::Draw(int layer, std::vector<engine::DrawItem>& items) const {
  if (!map_.centre) return;
  for (const auto& entry : regions_) {
    const Region& region = entry.second;
    if (region.frame != FrameNow()) continue;
    if (region.pieces.empty()) continue;
    const engine::GeoPoint& middle = region.shapes->places.front().point;
    const glm::mat4 place = glm::translate(
        PlaceOfMap(map_), tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), middle));
    const auto add = [&](const std::shared_ptr<const engine::Mesh>& mesh,
                         const std::shared_ptr<engine::Material>& material) {
      if (mesh->indices.empty()) return;
      engine::DrawItem& item = items.emplace_back();
      item.mesh = mesh;
      item.material = material;
      item.own = &region.own;
      item.layer = layer;
      item.place = place;
    };
    for (const Piece& piece : region.pieces) {
      add(piece.grounds.lasting, materials_.parts);
      add(piece.streets.lasting, materials_.streets);
      if (materials_.streetsShown() == 0) continue;
      add(piece.grounds.others, materials_.parts);
      add(piece.streets.others, materials_.streets);
    }
  }
}

void RegionParts::ForEachQuarter(
    const std::function<void(const tiles::TileBlock& quarter, float share)>& visit) const {
  for (const auto& [id, region] : regions_) {
    if (region.frame != FrameNow()) continue;
    for (const auto& [name, quarter] : region.quarters) visit(*quarter.first, quarter.second);
  }
}

void RegionParts::DropHidden() {
  // Keeps regions that were in sight in the last frame, because this frame may not have reached them yet.
  std::erase_if(regions_, [](const auto& region) { return region.second.frame + 1 < FrameNow(); });
}

}  // namespace field
