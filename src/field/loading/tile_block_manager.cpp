#include "field/loading/tile_block_manager.h"

#include <array>
#include <glm/ext/matrix_transform.hpp>

#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_drawer.h"
#include "field/blocks/block_renderer.h"
#include "field/loading/map_manager.h"
#include "field/world/seen_ground.h"

namespace field {

namespace {

constexpr char kVertex[] = R"(
out vec2 at;
void main() { at = uv; Project(position); }
)";
constexpr char kFragment[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 at;
void main() { pixel = vec4(Fogged(texture(_MainTex, at).rgb * _Color.rgb), 1.0); }
)";

// One unit wide, from its south-west corner.
std::shared_ptr<const engine::Mesh> Square() {
  static const std::shared_ptr<const engine::Mesh> square = [] {
    auto mesh = std::make_shared<engine::Mesh>();
    mesh->positions = {{0, 0, 0}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}};
    mesh->uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    mesh->indices = {0, 1, 2, 0, 2, 3};
    mesh->RecomputeBounds();
    return mesh;
  }();
  return square;
}

}  // namespace

void AddRasterShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kVertex;
  shader.fragment = kFragment;
  shader.blend = engine::Shader::Blend::Never;
  shader.depth = false;
  renderer.AddShader("RasterTile", shader);
}

void TileBlockManager::Create(const glm::ivec3& tileCoord, std::shared_ptr<engine::Texture> texture) {
  if (texture == nullptr) return;
  Work& work = m_WorkDictionary[tileCoord];
  if (work.referenceCounter++ > 0) return;
  work.material = std::make_shared<engine::Material>();
  work.material->shader = "RasterTile";
  work.material->queue = static_cast<int>(BlockLayer::Raster);
  work.material->values.Set(engine::ValueId("_MainTex"), std::move(texture));
}

bool TileBlockManager::Destroy(const glm::ivec3& tileCoord) {
  const auto work = m_WorkDictionary.find(tileCoord);
  if (work == m_WorkDictionary.end() || --work->second.referenceCounter > 0) return false;
  m_WorkDictionary.erase(work);
  return true;
}

void TileBlockManager::OnEnable() {
  m_Drawing = engine::AddDrawSource(
      [this](const engine::Camera& camera, std::vector<engine::DrawItem>& items) { Draw(camera, items); });
}

// Coarse pictures are only seen while finer ones are on their way, or beyond them.
void TileBlockManager::Draw(const engine::Camera& camera, std::vector<engine::DrawItem>& items) const {
  const auto* map = MapManager::instance();
  if (map == nullptr || !isActiveAndEnabled() || m_IsHidden || m_WorkDictionary.empty()) return;
  const int finest = m_WorkDictionary.rbegin()->first.z;
  SeenGround seen(camera);
  for (const auto& [coord, work] : m_WorkDictionary) {
    const TileRect rect = map->RectOf(coord);
    const glm::vec2 end = rect.min + rect.width;
    if (coord.z == finest)
      seen.Cover(std::array<glm::vec2, 4>{rect.min, {end.x, rect.min.y}, end, {rect.min.x, end.y}});
  }
  for (const auto& [coord, work] : m_WorkDictionary) {
    if (seen.isCovered() && coord.z < finest) continue;
    const TileRect rect = map->RectOf(coord);
    work.material->values.Set(engine::ValueId("_Color"), m_EnvironmentColor);
    engine::DrawItem& item = items.emplace_back();
    item.mesh = Square();
    item.material = work.material;
    item.order = coord.z;
    item.layer = object().layer();
    item.place =
        glm::scale(glm::translate(glm::mat4(1), {rect.min.x, 0, rect.min.y}), {rect.width, 1, rect.width});
  }
}

}  // namespace field
