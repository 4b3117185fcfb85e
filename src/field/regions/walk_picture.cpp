#include "field/regions/walk_picture.h"

#include <algorithm>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <map>
#include <utility>

#include "engine/render/draw_source.h"
#include "engine/render/renderer.h"
#include "engine/scene/engine.h"
#include "field/blocks/block_resource_manager.h"
#include "field/camera/camera_controller.h"
#include "field/camera/main_camera.h"
#include "field/camera/place_of_map.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/labels/taken_places.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/meshes/mesh_plan.h"
#include "field/regions/region_block_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/maths/collision_utilities.h"
#include "network/services/blocks.h"
#include "tiles/convert.h"

namespace field {

using engine::ValueId;
using VisualLevel = ZoomLevelObserver::VisualLevel;

namespace {

// Grounds, and lines around them that are equally wide from any height. The vertices of a line are on the
// border, and are moved outwards along their normals. uv.x is the place across the line, uv.y half its width
// in pixels.
constexpr char kWalkVertex[] = R"(
uniform float _Pixel;
uniform vec4 _EnvColor;
flat out vec3 tint;
flat out float reach;
out float across;
void main() {
  tint = colour.rgb * _EnvColor.rgb;
  reach = uv.y;
  across = uv.x * uv.y;
  Project(position + normal * (sqrt(2.0) * abs(across) * _Pixel));  // a corner of the line's end
}
)";
constexpr char kWalkFragment[] = R"(
uniform float _Fade;
flat in vec3 tint;
flat in float reach;
in float across;
void main() { pixel = vec4(tint, _Fade * min(reach - abs(across), 1.0)); }
)";

constexpr std::uint32_t kRimOfWalk = 0xfff8ffff;  // around the whole walk; red in the lowest byte

// What one tile contains of a block.
struct Part {
  MeshPlan plan;
  glm::vec3 middle;  // of the tile, seen from the start of the walk
};

// Waits for an answer in a routine.
template <class T>
struct Answer {
  std::shared_ptr<std::optional<T>> value = std::make_shared<std::optional<T>>();
  void operator()(const T& answer) const { *value = answer; }
  engine::Until arrived() const {
    return {[value = value] { return value->has_value(); }};
  }
};

void AddGround(engine::Mesh& mesh, const Part& part, std::uint32_t colour) {
  const auto first = static_cast<std::uint32_t>(mesh.positions.size());
  for (const glm::vec3& vertex : part.plan.vertices) mesh.positions.push_back(part.middle + vertex);
  mesh.normals.resize(mesh.positions.size(), {0, 1, 0});
  mesh.uvs.resize(mesh.positions.size(), {0, 1});
  mesh.colours.resize(mesh.positions.size(), colour);
  for (const int corner : part.plan.triangles) mesh.indices.push_back(first + corner);
}

void AddLine(engine::Mesh& mesh, const Part& part, std::uint32_t colour, float reach) {
  const auto& [vertices, triangles, flags, segments, min, max] = part.plan;
  int start = 0;
  for (const int end : segments) {
    for (int i = start; i + 1 < end; ++i) {
      const glm::vec3 from = part.middle + vertices[i], to = part.middle + vertices[i + 1], way = to - from;
      if (framework::CollisionUtilities::IsCuttingEdge(flags, i, i + 1) || from == to) continue;
      const glm::vec3 left(-way.z, 0, way.x);
      const auto first = static_cast<std::uint32_t>(mesh.positions.size());
      mesh.positions.insert(mesh.positions.end(), {from, from, to, to});
      mesh.normals.insert(mesh.normals.end(), {-way - left, -way + left, way - left, way + left});
      mesh.uvs.insert(mesh.uvs.end(), {{-1, reach}, {1, reach}, {-1, reach}, {1, reach}});
      for (const int corner : {0, 1, 2, 2, 1, 3}) mesh.indices.push_back(first + corner);
    }
    start = end;
  }
  mesh.colours.resize(mesh.positions.size(), colour);
}

}  // namespace

void AddWalkShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kWalkVertex;
  shader.fragment = kWalkFragment;
  shader.blend = engine::Shader::Blend::Alpha;
  shader.depth = false;
  shader.bothSides = true;
  renderer.AddShader("WalkPicture", shader);
}

WalkPicture::WalkPicture(const Map& map) : map_(map) {
  material_->shader = "WalkPicture";
  material_->queue = static_cast<int>(BlockLayer::Region) + 80;  // over all regions
}

void WalkPicture::Forget() {
  reading_.Stop();
  mesh_ = nullptr;
  isWanted_ = false;
  fade_ = 0;
}

void WalkPicture::Load(const engine::GeoPoint& start, std::vector<Circle> way) {
  Forget();
  start_ = start;
  way_ = std::move(way);
  reading_ = Run(Read());
}

// Returns the tiles that contain the blocks along the way, in its order.
std::vector<glm::ivec3> WalkPicture::FindTiles() const {
  constexpr float kBlock = 100;  // the part of a block that the way doesn't reach may lie in another tile
  std::vector<glm::ivec3> tiles;
  for (const Circle& circle : way_) {
    for (const glm::vec3 side : {glm::vec3(-1, 0, -1), {-1, 0, 1}, {1, 0, -1}, {1, 0, 1}}) {
      const glm::vec3 corner = circle.middle + side * (circle.radius + kBlock);
      const glm::ivec3 tile =
          tiles::TileAt(tiles::Convert::WorldPositionToLocation(start_, corner), tiles::kCityBlocksZoom);
      if (std::ranges::find(tiles, tile) == tiles.end()) tiles.push_back(tile);
    }
  }
  return tiles;
}

engine::Steps WalkPicture::Read() {
  constexpr std::size_t kStatesInOneRequest = 128;
  TileGrid grid;
  grid.SetCentre(start_);
  std::map<std::string, std::vector<Part>> blocks;
  std::vector<std::string> reached;
  for (const glm::ivec3& coord : FindTiles()) {
    const Answer<Tile> tile;
    map_.tiles->Fetch(coord, tile);
    co_await engine::NextFrame{};  // one tile in a frame, however quickly they come
    co_await tile.arrived();
    if (**tile.value == nullptr) continue;
    for (const tiles::TileBlock& block : (**tile.value)->blocks) {
      std::vector<Part>& parts = blocks[block.block_id];
      parts.push_back({CreatePlan(block, true), grid.CentreOf(coord)});
      const auto isReached = [&](const Circle& circle) {
        return IsInCircle(parts.back().plan, circle.middle - parts.back().middle, circle.radius);
      };
      if (std::ranges::any_of(way_, isReached)) reached.push_back(block.block_id);
    }
  }
  std::ranges::sort(reached);
  reached.erase(std::unique(reached.begin(), reached.end()), reached.end());

  std::vector<std::pair<const Part*, std::uint32_t>> painted;  // with their colours
  const auto& colours = BlockResourceManager::instance()->materials().means;
  for (auto from = reached.begin(); from != reached.end();) {
    const auto to = from + std::min<std::ptrdiff_t>(kStatesInOneRequest, reached.end() - from);
    const Answer<std::vector<network::records::Block::StateResponse>> states;
    std::make_shared<network::services::Block::States>()->Get({from, to}, false, states);
    co_await states.arrived();
    for (const auto& state : **states.value) {
      const std::size_t ground = map_.city->states().GroundOf(state) - 1;
      if (ground >= colours.size()) continue;
      for (const Part& part : blocks[state.blockId])
        painted.emplace_back(&part, engine::PackColour({colours[ground], 1}));
    }
    from = to;
  }
  if (painted.empty()) co_return;  // after a ride
  const auto mesh = std::make_shared<engine::Mesh>();
  for (const auto& [part, colour] : painted) AddLine(*mesh, *part, kRimOfWalk, 3.5f);
  for (const auto& [part, colour] : painted) {
    AddGround(*mesh, *part, colour);
    AddLine(*mesh, *part, colour, 1.5f);
  }
  mesh->RecomputeBounds();
  mesh_ = mesh;
}

void WalkPicture::OnEnable() {
  drawing_ = engine::AddDrawSource(
      [this](const engine::Camera&, std::vector<engine::DrawItem>& items) { Draw(items); });
}

// Ends when the map has returned to the player, or shows blocks for painting from afar. A screen that shows a
// street from close up doesn't end it.
void WalkPicture::OnUpdate() {
  constexpr float kFade = .4f;  // seconds
  const bool isNear = map_.levels->visualLevel() <= VisualLevel::BlocksObject2d;
  const bool isBack = map_.rig->target().isLookAtMode() && (isNear || map_.rig->zoom().isViewpointStopped());
  if (isBack || (isNear && map_.city->selection().remoteMode())) isWanted_ = false;
  const float step = engine::Engine::Current().clock().delta / kFade;
  if (isLoaded()) fade_ = std::clamp(fade_ + (isWanted_ ? step : -step), 0.f, 1.f);
}

// The picture appears before the towns cover the blocks themselves, and ends where larger regions replace the
// towns.
float WalkPicture::shown() const {
  return fade_ * std::min(1.f, 3 * map_.regions[1]->fade()) * (1 - map_.regions[2]->fade());
}

glm::vec3 WalkPicture::NearestTo(const glm::vec3& position) const {
  const glm::vec3 start = tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), start_);
  const auto nearest = std::ranges::min_element(
      way_, {}, [&](const Circle& circle) { return glm::distance(start + circle.middle, position); });
  return nearest == way_.end() ? position : start + nearest->middle;
}

void WalkPicture::Draw(std::vector<engine::DrawItem>& items) {
  if (shown() == 0) return;
  material_->values.Set(ValueId("_Fade"), shown());
  const CameraTarget& target = map_.rig->target();
  material_->values.Set(ValueId("_Pixel"), target.pixel() * target.mapScale());
  const glm::vec4 light = glm::mix(map_.city->environment().ground, glm::vec4(1), .5f);  // glows by night
  material_->values.Set(ValueId("_EnvColor"), light);
  engine::DrawItem& item = items.emplace_back();
  item.mesh = mesh_;
  item.material = material_;
  item.layer = object().layer();
  item.place = place();
}

glm::mat4 WalkPicture::place() const {
  return glm::translate(PlaceOfMap(map_),
                        tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), start_));
}

// Keeps the names of towns and quarters clear of the walk.
void WalkPicture::OnLateUpdate() {
  constexpr float kSide = 40;   // most pixels along a side of a box
  constexpr float kBlock = 40;  // how far blocks extend beyond the circle
  if (shown() == 0) return map_.takenPlaces->Set(TakenPlaces::Walk, {});
  std::vector<std::pair<glm::vec2, glm::vec2>> corners;
  const glm::mat4 place = this->place();
  for (const Circle& circle : way_) {
    const glm::vec2 at(map_.mainCamera->cacheCamera().WorldToScreen(place * glm::vec4(circle.middle, 1)));
    const float radius = (circle.radius + kBlock) / map_.rig->target().pixel();
    const glm::vec2 from = at - radius, to = at + radius;
    if (!corners.empty()) {
      auto& last = corners.back();
      const glm::vec2 low = glm::min(last.first, from), high = glm::max(last.second, to);
      if (std::max(high.x - low.x, high.y - low.y) <= kSide) {
        last = {low, high};
        continue;
      }
    }
    corners.emplace_back(from, to);
  }
  std::vector<LabelBox> boxes;
  for (const auto& [low, high] : corners) boxes.push_back({.centre = (low + high) / 2.f, .size = high - low});
  map_.takenPlaces->Set(TakenPlaces::Walk, std::move(boxes));
}

}  // namespace field
