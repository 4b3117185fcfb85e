#include "field/regions/region_sparks.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <limits>

#include "engine/render/draw_source.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "field/blocks/block_renderer.h"
#include "field/camera/camera_controller.h"
#include "field/camera/main_camera.h"
#include "field/camera/place_of_map.h"
#include "field/environment/environment.h"
#include "field/labels/taken_places.h"
#include "field/regions/region_block_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "state/game/game.h"
#include "state/game/session/block_paint.h"
#include "tiles/convert.h"
#include "ui/theme/look.h"

namespace field {

using engine::ValueId;

namespace {

constexpr float kRadius = 4.4f / 960;     // radius of the smallest spark, as a share of the picture's height
constexpr float kRim = 1.35f, kGlow = 5;  // how far a spark reaches by day and by night, in radii

// All corners of a spark are in its middle; its texture coordinates lead outwards from there.
constexpr char kVertex[] = R"(
uniform float _Radius;
uniform float _Reach;
out vec2 at;
void main() {
  at = sign(uv) * _Reach;
  Project(position + vec3(uv.x, 0.0, uv.y) * _Radius * _Reach);
}
)";
constexpr char kFragment[] = R"(
uniform vec4 _Color;
uniform vec4 _Rim;
uniform float _Reach;
uniform float _Glow;
in vec2 at;
void main() {
  float far = length(at), soft = fwidth(far);
  float core = smoothstep(1.0 + soft, 1.0 - soft, far);
  float rim = smoothstep(1.35 + soft, 1.35 - soft, far) * (1.0 - _Glow);
  float air = max(1.0 - far / _Reach, 0.0);
  pixel = vec4(mix(_Rim.rgb, _Color.rgb, core), max(max(core, rim), _Glow * air * air));
}
)";

}  // namespace

void AddSparkShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kVertex;
  shader.fragment = kFragment;
  shader.blend = engine::Shader::Blend::Alpha;
  shader.depth = false;
  renderer.AddShader("RegionSparks", shader);
}

RegionSparks::RegionSparks(const Map& map, const state::Game& game) : map_(map), game_(game) {
  material_->shader = "RegionSparks";
  material_->queue = static_cast<int>(BlockLayer::Region) + 90;  // drawn over all regions
}

void RegionSparks::OnEnable() {
  drawing_ = engine::AddDrawSource(
      [this](const engine::Camera&, std::vector<engine::DrawItem>& items) { Draw(items); });
}

float RegionSparks::AddTo(engine::Mesh& mesh, float radius, float grown) const {
  constexpr float kTouches = 3, kIsApart = 4.5f;         // radii from a larger spark: hidden, visible
  constexpr float kTouchesHead = 1, kIsBesideIt = 2.5f;  // radii from the player's head: hidden, visible
  const glm::mat4 place = PlaceOfMap(map_);
  const std::vector<LabelBox> heads = map_.takenPlaces->Before(TakenPlaces::NamesOfThings);
  const auto besideHeads = [&](const Spark& spark) {
    const glm::vec2 at = map_.mainCamera->cacheCamera().WorldToScreen(place * glm::vec4(spark.at, 1));
    const float pixels = kRadius * static_cast<float>(engine::Screen::size().y) * spark.size;
    float part = 1;
    for (const LabelBox& head : heads) {
      const glm::vec2 beyond = glm::abs(at - head.centre) - head.size / 2.f;
      part =
          std::min(part, glm::smoothstep(kTouchesHead, kIsBesideIt, std::max(beyond.x, beyond.y) / pixels));
    }
    return part;
  };
  float count = 0;
  for (const Spark& spark : sparks_) {
    float part = grown * glm::smoothstep(kTouches, kIsApart, spark.room / (radius * spark.size));
    if (part > 0) part *= besideHeads(spark);
    if (part == 0) continue;
    count += part;
    const auto first = static_cast<std::uint32_t>(mesh.positions.size());
    for (const glm::vec2 corner : {glm::vec2(-1, -1), {-1, 1}, {1, 1}, {1, -1}}) {
      mesh.positions.push_back(spark.at);
      mesh.uvs.push_back(corner * spark.size * part);
    }
    for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);
  }
  mesh.RecomputeBounds();
  return count;
}

// Draws the sparks, which appear and disappear with the layer of the country.
void RegionSparks::Draw(std::vector<engine::DrawItem>& items) {
  const auto* rig = map_.rig.get();
  const float grown = map_.regions.back() ? map_.regions.back()->fade() : 0;
  if (rig == nullptr || !map_.centre || grown == 0) return;
  Read();
  const glm::vec2 picture = engine::Screen::size();
  const float radius = kRadius * GroundSeenFrom(-rig->zoom().amountZ(), picture.x / picture.y).y;
  auto mesh = std::make_shared<engine::Mesh>();
  const float count = AddTo(*mesh, radius, grown);
  if (count == 0) return;
  // The more sparks there are, the smaller is the glow of each.
  constexpr float kFew = 40, kLeast = kRim + .15f;
  const float glow = std::max(kLeast, kGlow * std::sqrt(std::min(1.f, kFew / count)));
  const float night = map_.environment ? map_.environment->lamps() : 0;
  engine::Values& values = material_->values;
  values.Set(ValueId("_Radius"), radius * rig->target().mapScale());
  values.Set(ValueId("_Reach"), glm::mix(kLeast, glow, night));
  values.Set(ValueId("_Glow"), night);
  values.Set(ValueId("_Color"), glm::mix(ui::theme::Rgb(0xee5585), ui::theme::Rgb(0xfff3c9), night));
  values.Set(ValueId("_Rim"), glm::mix(ui::theme::Rgb(0xffffff), ui::theme::Rgb(0xffb648), night));
  engine::DrawItem& item = items.emplace_back();
  item.mesh = std::move(mesh);
  item.material = material_;
  item.layer = object().layer();
  item.place = PlaceOfMap(map_);
}

// Reads the painted places. The most painted one comes first, and each of the next ones is the farthest from
// all before it. The first sparks are therefore spread over the whole country, at any zoom.
void RegionSparks::Read() {
  const state::BlockPaints& paints = game_.work.blockPaints();
  const engine::GeoPoint& centre = map_.centre->centerLocation();
  if (paints_ == paints.insideVersion() && centre_ == centre) return;
  paints_ = paints.insideVersion();
  centre_ = centre;
  sparks_.clear();
  paints.ForEachPlace([&](const state::BlockPaints::Place& place) {
    const float size = std::min(1.8f, 1 + .2f * std::log10(static_cast<float>(std::max(1, place.painted))));
    sparks_.push_back({tiles::Convert::CalculateWorldPosition(centre, place.at), size,
                       std::numeric_limits<float>::infinity()});
  });
  for (std::size_t next = 0; next < sparks_.size(); ++next) {
    const auto rank = [](const Spark& spark) { return std::pair(spark.room, spark.size); };
    std::swap(sparks_[next], *std::ranges::max_element(sparks_.begin() + next, sparks_.end(), {}, rank));
    for (std::size_t i = next + 1; i < sparks_.size(); ++i)
      sparks_[i].room = std::min(sparks_[i].room, glm::distance(sparks_[i].at, sparks_[next].at));
  }
}

}  // namespace field
