#include "field/loading/tile_block_manager.h"

#include <algorithm>
#include <array>
#include <bit>
#include <glm/common.hpp>
#include <glm/ext/matrix_transform.hpp>

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_drawer.h"
#include "field/blocks/block_renderer.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"
#include "field/world/seen_ground.h"

namespace field {

namespace {

constexpr char kVertex[] = R"(
out vec2 at;
void main() { at = uv; Project(position); }
)";
// Without fog and shores that shine, this fills the picture for less.
constexpr char kPlainFragment[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 at;
void main() { pixel = vec4(texture(_MainTex, at).rgb * _Color.rgb, 1.0); }
)";
constexpr char kFragment[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 _Shores;
in vec2 at;
void main() {
  vec3 map = texture(_MainTex, at).rgb;
  const float deep = 0.416;  // the red of open water: the shallower, the more
  pixel = vec4(Fogged(map * _Color.rgb + max(map.r - deep, 0.0) * _Shores.rgb), 1.0);
}
)";

// One unit wide, from its south-west corner. Fog is worked out at the corners of its quads: 4 × 4 of them,
// and twice as many a side for each step by which a tile is coarser, and thus larger, than the finest ones.
std::shared_ptr<const engine::Mesh> Square(int coarser) {
  const auto make = [](std::uint32_t side) {
    auto mesh = std::make_shared<engine::Mesh>();
    for (std::uint32_t z = 0; z <= side; ++z) {
      for (std::uint32_t x = 0; x <= side; ++x) {
        mesh->uvs.push_back(glm::vec2(x, z) / static_cast<float>(side));
        mesh->positions.emplace_back(mesh->uvs.back().x, 0, mesh->uvs.back().y);
        if (x == side || z == side) continue;
        const std::uint32_t at = z * (side + 1) + x, north = at + side + 1;
        for (const std::uint32_t corner : {at, north, north + 1, at, north + 1, at + 1})
          mesh->indices.push_back(corner);
      }
    }
    mesh->RecomputeBounds();
    return std::shared_ptr<const engine::Mesh>(std::move(mesh));
  };
  static const std::array squares{make(4), make(8), make(16)};
  return squares[std::min<std::size_t>(coarser, squares.size() - 1)];
}

// Of a square with as many quads a side, those that are shown.
template <std::size_t kCount>
std::shared_ptr<const engine::Mesh> PartOf(const engine::Mesh& square, const std::bitset<kCount>& shown) {
  auto mesh = std::make_shared<engine::Mesh>(square);
  mesh->indices.clear();
  for (std::size_t i = 0; i < kCount; ++i) {
    const auto quad = square.indices.begin() + 6 * i;
    if (shown[i]) mesh->indices.insert(mesh->indices.end(), quad, quad + 6);
  }
  return mesh;
}

}  // namespace

void AddRasterShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kVertex;
  shader.blend = engine::Shader::Blend::Never;
  shader.depth = false;
  shader.fragment = kPlainFragment;
  renderer.AddShader("PlainRasterTile", shader);
  shader.fragment = kFragment;
  renderer.AddShader("RasterTile", shader);
}

void TileBlockManager::Create(const glm::ivec3& tileCoord, std::shared_ptr<engine::Texture> texture) {
  if (texture == nullptr) return;
  Work& work = m_WorkDictionary[tileCoord];
  if (work.referenceCounter++ > 0) return;
  work.material = std::make_shared<engine::Material>();
  work.material->queue = static_cast<int>(BlockLayer::Raster);
  FindWater(*texture, work);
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

// Pixels count for the patches beside them, too, into which they are blended.
void TileBlockManager::FindWater(const engine::Texture& texture, Work& work) {
  if (texture.pixels.size() < std::size_t{4} * texture.width * texture.height) return;
  constexpr int kBluish = 24;  // more blue than red, as only water is
  for (int patch = 0; patch < kPatches * kPatches; ++patch) {
    const glm::ivec2 size(texture.width, texture.height),
        at(patch % kPatches, kPatches - 1 - patch / kPatches);
    const glm::ivec2 from = glm::max(at * size / kPatches - 1, 0);
    const glm::ivec2 to = glm::min((at + 1) * size / kPatches + 1, size);
    bool isWater = true, isLand = true;
    for (int y = from.y; y < to.y && (isWater || isLand); ++y) {
      for (int x = from.x; x < to.x; ++x) {
        const std::uint8_t* pixel = &texture.pixels[4 * (static_cast<std::size_t>(y) * size.x + x)];
        isWater = isWater && (pixel[0] << 16 | pixel[1] << 8 | pixel[2]) == kOpenWater;
        isLand = isLand && pixel[2] - pixel[0] < kBluish;
      }
    }
    work.water[patch] = isWater;
    work.land[patch] = isLand;
  }
}

TileBlockManager::Patches TileBlockManager::HiddenOf(const glm::ivec3& tileCoord, const Work& work,
                                                     bool isLowest) const {
  Patches hidden;
  if (m_IsWaterBehind && isLowest) hidden = work.water;
  if (m_CoveredLand.empty() || work.land.none()) return hidden;
  for (int patch = 0; patch < kPatches * kPatches; ++patch) {
    if (!work.land[patch]) continue;
    const glm::ivec3 at(tileCoord.x * kPatches + patch % kPatches,
                        tileCoord.y * kPatches + kPatches - 1 - patch / kPatches,
                        tileCoord.z + std::countr_zero(unsigned{kPatches}));
    hidden[patch] = std::ranges::any_of(m_CoveredLand, [&](const glm::ivec3& tile) {
      const int finer = at.z - tile.z;
      return finer >= 0 && at.x >> finer == tile.x && at.y >> finer == tile.y;
    });
  }
  return hidden;
}

// Coarse pictures are only seen while finer ones are on their way, or beyond them.
void TileBlockManager::Draw(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  const auto* map = m_Map.tiles.get();
  if (map == nullptr || !isActiveAndEnabled() || m_IsHidden || m_WorkDictionary.empty()) return;
  const int finest = m_WorkDictionary.rbegin()->first.z;
  SeenGround seen(camera);
  for (const auto& [coord, work] : m_WorkDictionary) {
    const TileRect rect = map->RectOf(coord);
    const glm::vec2 end = rect.min + rect.width;
    if (coord.z == finest)
      seen.Cover(std::array<glm::vec2, 4>{rect.min, {end.x, rect.min.y}, end, {rect.min.x, end.y}});
  }
  const bool hasFog = engine::Ambience::Current().fog;
  const bool isPlain = !hasFog && glm::vec3(m_ShoreColor) == glm::vec3(0);
  const int coarsest = seen.isCovered() ? finest : m_WorkDictionary.begin()->first.z;
  for (auto& [coord, work] : m_WorkDictionary) {
    if (coord.z < coarsest) continue;
    const Patches hidden = HiddenOf(coord, work, coord.z == coarsest);
    if (hidden.all()) continue;
    const TileRect rect = map->RectOf(coord);
    work.material->shader = isPlain ? "PlainRasterTile" : "RasterTile";
    work.material->values.Set(engine::ValueId("_Color"), m_EnvironmentColor);
    work.material->values.Set(engine::ValueId("_Shores"), m_ShoreColor);
    engine::DrawItem& item = items.emplace_back();
    item.mesh = Square(hasFog ? (finest - coord.z) / 2 : 0);
    if (hidden.any()) {
      if (work.mesh == nullptr || work.shown != ~hidden) work.mesh = PartOf(*Square(1), work.shown = ~hidden);
      item.mesh = work.mesh;
    }
    item.material = work.material;
    item.order = coord.z;
    item.layer = object().layer();
    item.place =
        glm::scale(glm::translate(glm::mat4(1), {rect.min.x, 0, rect.min.y}), {rect.width, 1, rect.width});
  }
}

}  // namespace field
