#include "field/regions/region_sparks.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

#include "engine/render/renderer.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/screen.h"
#include "field/blocks/block_renderer.h"
#include "field/camera/camera_controller.h"
#include "field/camera/place_of_map.h"
#include "field/environment/environment.h"
#include "field/loading/zoom_level_observer.h"
#include "field/regions/region_kind.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "state/game/game.h"
#include "state/game/session/block_paint.h"
#include "tiles/convert.h"
#include "ui/theme/look.h"

namespace field {

using engine::ValueId;

namespace {

constexpr float kRadius = 4.4f / 960;     // of the least one, in heights of the picture
constexpr float kRim = 1.35f, kGlow = 5;  // how far it reaches by day and by night, in radii

// All corners of a spark lie in its middle; its texture coordinates lead from there outwards.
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

RegionSparks::RegionSparks(const Map& map, const state::Game& game)
    : m_Map(map), m_Game(game), m_Material(std::make_shared<engine::Material>()) {
  m_Material->shader = "RegionSparks";
  m_Material->queue = static_cast<int>(BlockLayer::Region) + 90;  // over all of them
}

void RegionSparks::OnEnable() {
  m_Drawing = engine::AddDrawSource(
      [this](const engine::Camera&, std::vector<engine::DrawItem>& items) { Draw(items); });
}

void RegionSparks::Draw(std::vector<engine::DrawItem>& items) {
  const auto* rig = m_Map.rig.get();
  const auto now = m_Map.levels ? m_Map.levels->visualLevel() : ZoomLevelObserver::VisualLevel::None;
  const auto kind = std::ranges::find(kRegionKinds, now, &RegionKind::shownAt);
  if (rig == nullptr || kind == kRegionKinds.end() || !m_Map.centre) return;
  const Version version{kind->level, m_Game.work.blockPaints().placesVersion(),
                        m_Map.centre->centerLocation()};
  if (version != m_Version) Build(kind->level);
  m_Version = version;
  if (m_Mesh == nullptr) return;

  const glm::vec2 picture = engine::Screen::size();
  const float height = GroundSeenFrom(-rig->zoom().amountZ(), picture.x / picture.y).y;
  const float night = m_Map.environment ? m_Map.environment->lamps() : 0;
  // Many lights side by side share what one would fill.
  constexpr float kFew = 40;
  const float crowd = std::sqrt(std::min(1.f, kFew * 4 / static_cast<float>(m_Mesh->positions.size())));
  engine::Values& values = m_Material->values;
  values.Set(ValueId("_Radius"), kRadius * height * rig->target().mapScale());
  values.Set(ValueId("_Reach"), glm::mix(kRim + .15f, std::max(kRim + .15f, kGlow * crowd), night));
  values.Set(ValueId("_Glow"), night);
  values.Set(ValueId("_Color"), glm::mix(ui::theme::Rgb(0xee5585), ui::theme::Rgb(0xfff3c9), night));
  values.Set(ValueId("_Rim"), glm::mix(ui::theme::Rgb(0xffffff), ui::theme::Rgb(0xffb648), night));
  engine::DrawItem& item = items.emplace_back();
  item.mesh = m_Mesh;
  item.material = m_Material;
  item.layer = object().layer();
  item.place = PlaceOfMap(m_Map);
}

void RegionSparks::Build(int level) {
  m_Mesh = nullptr;
  auto mesh = std::make_shared<engine::Mesh>();
  const engine::GeoPoint centre = m_Map.centre->centerLocation();
  m_Game.work.blockPaints().ForEachPlace(level, [&](const state::BlockPaints::Place& place) {
    const glm::vec3 at = tiles::Convert::CalculateWorldPosition(centre, place.at);
    const float size = std::min(1.8f, 1 + .2f * std::log10(static_cast<float>(std::max(1, place.painted))));
    const auto first = static_cast<std::uint32_t>(mesh->positions.size());
    for (const glm::vec2 corner : {glm::vec2(-1, -1), {-1, 1}, {1, 1}, {1, -1}}) {
      mesh->positions.push_back(at);
      mesh->uvs.push_back(corner * size);
    }
    for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh->indices.push_back(first + corner);
  });
  if (mesh->positions.empty()) return;
  mesh->RecomputeBounds();
  m_Mesh = std::move(mesh);
}

}  // namespace field
