#include "field/environment/street_lamps.h"

#include <glm/geometric.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/camera.h"
#include "field/blocks/block_resource_manager.h"
#include "field/city/city_block_manager.h"
#include "field/effects/effect_look.h"
#include "field/environment/environment.h"
#include "field/loading/zoom_level_observer.h"
#include "field/look/prop_models.h"
#include "field/look/shadows.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "tiles/constants.h"

namespace field {

using glm::vec3;

namespace {

constexpr float kDistance = 110;  // distance from lamp to lamp
constexpr float kKerb = 2.4f;     // distance from the edge of the block to the middle of its kerb
constexpr float kReach = 600;     // lamps farther away are hidden by the fog
constexpr float kPoolRadius = 15, kHaloRadius = 5;
constexpr std::uint32_t kPoolColour = 0x8058ACFF, kHaloColour = 0xA068BCFF;  // RGBA, red in the lowest byte

std::shared_ptr<engine::Mesh> Posts(std::span<const vec3> places) {
  static const PropMesh lamp = BuildStreetLamp();
  auto mesh = std::make_shared<engine::Mesh>();
  for (const vec3& place : places) {
    const auto first = static_cast<std::uint32_t>(mesh->positions.size());
    for (const vec3& v : lamp.vertices) mesh->positions.push_back(v + place);
    mesh->normals.insert(mesh->normals.end(), lamp.normals.begin(), lamp.normals.end());
    mesh->colours.insert(mesh->colours.end(), lamp.colours.begin(), lamp.colours.end());
    for (const std::uint32_t index : lamp.triangles) mesh->indices.push_back(first + index);
  }
  mesh->RecomputeBounds();
  return mesh;
}

std::shared_ptr<engine::Mesh> Shadows(std::span<const vec3> places) {
  static const float radius = ShadowRadius(BuildStreetLamp());
  std::vector<Shadow> shadows;
  for (const vec3& place : places) shadows.push_back({place, radius});
  return ShadowMeshes(shadows).front();  // one mesh is enough for the lamps of a block
}

// Creates the light of lamps: a pool on the ground, and two upright pictures that cross each other around the
// lamp.
std::shared_ptr<engine::Mesh> Light(std::span<const vec3> places) {
  const glm::vec4 cell = *FindShape("spot");
  auto mesh = std::make_shared<engine::Mesh>();
  const auto add = [&](const vec3& middle, const vec3& right, const vec3& up, std::uint32_t colour) {
    const auto first = static_cast<std::uint32_t>(mesh->positions.size());
    for (const vec3& corner : {-right - up, -right + up, right + up, right - up})
      mesh->positions.push_back(middle + corner);
    for (const glm::vec2 uv :
         {glm::vec2(cell.x, cell.y), {cell.x, cell.w}, {cell.z, cell.w}, {cell.z, cell.y}})
      mesh->uvs.push_back(uv);
    mesh->colours.insert(mesh->colours.end(), 4, colour);
    for (const std::uint32_t index : {0, 1, 2, 0, 2, 3}) mesh->indices.push_back(first + index);
  };
  for (const vec3& place : places) {
    add(place + vec3(0, .1f, 0), {kPoolRadius, 0, 0}, {0, 0, kPoolRadius}, kPoolColour);
    const vec3 lamp = place + vec3(0, kLampHeight, 0);
    add(lamp, {kHaloRadius, 0, 0}, {0, kHaloRadius, 0}, kHaloColour);
    add(lamp, {0, 0, kHaloRadius}, {0, kHaloRadius, 0}, kHaloColour);
  }
  mesh->RecomputeBounds();
  return mesh;
}

}  // namespace

std::vector<vec3> StreetLamps::PlacesAround(const tiles::TileBlock& block) {
  std::vector<vec3> places;
  for (const tiles::TilePolygon& polygon : block.polygons) {
    if (polygon.segments.empty()) continue;
    const std::span ring(polygon.vertices.data(), polygon.segments.front());  // the outer ring
    const auto at = [&](std::size_t i) {
      return vec3(ring[i].x, 0, ring[i].y) * tiles::Constants::GameBaseSize;
    };
    float area = 0;
    for (std::size_t i = 1; i < ring.size(); ++i) area += at(i - 1).x * at(i).z - at(i).x * at(i - 1).z;
    const float in = area > 0 ? -1 : 1;  // the side of an edge on which the block lies
    float left = kDistance / 2;
    for (std::size_t i = 1; i < ring.size(); ++i) {
      const vec3 from = at(i - 1), along = at(i) - from;
      const float length = glm::length(along);
      // There is no street where the tile's border cuts the block.
      const bool isCut = (ring[i].flag_x != 0 && ring[i].flag_x == ring[i - 1].flag_x) ||
                         (ring[i].flag_y != 0 && ring[i].flag_y == ring[i - 1].flag_y);
      if (isCut || length == 0) continue;
      const vec3 aside = vec3(along.z, 0, -along.x) * (in * kKerb / length);
      for (; left < length; left += kDistance) places.push_back(from + along * (left / length) + aside);
      left -= length;
    }
  }
  return places;
}

void StreetLamps::OnStart() {
  light_ = std::make_shared<engine::Material>(*EffectMaterial(true));
  CityBlockManager& city = *map_.city;
  city.onTileApplied.Add(*this, [this](const tiles::TileData& tile, const glm::ivec3& coord) {
    std::vector<Lamps>& lamps = tiles_[coord];
    lamps.clear();
    for (const tiles::TileBlock& block : tile.blocks) {
      const auto places = PlacesAround(block);
      if (!places.empty()) lamps.push_back({block.block_id, Posts(places), Shadows(places), Light(places)});
    }
  });
  city.onTileDestroyed.Add(*this, [this](const glm::ivec3& coord) { tiles_.erase(coord); });
  drawing_ = engine::AddDrawSource([this](const engine::Camera& camera, auto& items) {
    if ((camera.cullingMask >> object().layer() & 1) != 0) Draw(camera.object().position(), items);
  });
}

void StreetLamps::Draw(const vec3& eye, std::vector<engine::DrawItem>& items) {
  using Level = ZoomLevelObserver::VisualLevel;
  if (map_.levels->visualLevel() != Level::BlocksObject3d) return;
  const auto* environment = map_.environment.get();
  const auto* resources = BlockResourceManager::instance();
  const auto* city = map_.city.get();
  if (environment == nullptr || resources == nullptr || city == nullptr) return;
  const float brightness = environment->lamps();
  light_->values.Set(engine::ValueId("_Color"), glm::vec4(1, 1, 1, brightness));
  const auto* centre = map_.centre.get();
  for (const auto& [coord, lamps] : tiles_) {
    const glm::mat4 place = glm::translate(glm::mat4(1), centre->grid().CentreOf(coord));
    const auto add = [&](const auto& mesh, const auto& material) {
      engine::DrawItem& item = items.emplace_back();
      item.mesh = mesh;
      item.material = material;
      item.place = place;
    };
    for (const Lamps& lamp : lamps) {
      const vec3 middle = vec3(place[3]) + lamp.posts->bounds.centre();
      if (glm::distance(middle, eye) > kReach || city->IsInvisible(lamp.blockId)) continue;
      add(lamp.posts, resources->materials().thing);
      add(lamp.shadows, ShadowMaterial());
      if (brightness > 0) add(lamp.light, light_);
    }
  }
}

}  // namespace field
