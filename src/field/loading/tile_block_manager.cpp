#include "field/loading/tile_block_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <glm/common.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/trigonometric.hpp>

#include "engine/render/camera.h"
#include "engine/render/draw_source.h"
#include "engine/render/light.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/scene/maths.h"
#include "field/blocks/block_renderer.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"
#include "field/world/seen_ground.h"
#include "tiles/open_water.h"
#include "ui/theme/look.h"

namespace field {

namespace {

constexpr int kBluish = 24;  // least difference between blue and red in water

constexpr char kVertex[] = R"(
out vec2 at;
void main() { at = uv; Project(position); }
)";
// A cheaper shader for tiles without shores, used by day and without fog.
constexpr char kPlainFragment[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 _Land;
in vec2 at;
void main() {
  vec3 map = texture(_MainTex, at).rgb;
  pixel = vec4(map * (map.b - map.r < 0.09 ? _Land : _Color).rgb, 1.0);
}
)";
// The shader for tiles with shores. A tile's picture contains wide, soft shallows, of which only the part
// next to the land is shown, so that they have the same width on the screen at every zoom. By night, dark
// colours of the land are darkened further; otherwise blocks and streets would look alike.
constexpr char kFragment[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 _Land;
uniform vec4 _Shores;
uniform float _Contrast;
uniform float _Narrower;
uniform vec4 _Deep;
uniform vec4 _ToShore;
in vec2 at;
void main() {
  vec3 map = texture(_MainTex, at).rgb;
  float shallow = clamp((map.r - _Deep.r) / _ToShore.r, 0.0, 1.0);  // 1 on land
  map -= min((1.0 - shallow) * (_Narrower - 1.0), shallow) * _ToShore.rgb;
  float land = clamp(1.2 - 7.0 * (map.b - map.r), 0.0, 1.0);  // in between only where both meet
  vec3 light = mix(_Color.rgb, _Land.rgb, land);
#ifdef NIGHT
  light *= mix(1.0, map.g * map.g * map.g, _Contrast * land);
  // Land gets the colour of the regions that cover it in more distant views.
  vec3 shine = mix(_Shores.rgb, vec3(0.29, 0.31, 0.33) * _Shores.b, land);
  pixel = vec4(Fogged(map * light + max(map.r - _Deep.r, 0.0) * shine), 1.0);
#elif defined(FOG)
  pixel = vec4(Fogged(map * light), 1.0);
#else
  pixel = vec4(map * light, 1.0);
#endif
}
)";

// Returns the factor by which the shallows in a tile's picture must be narrowed, up to `most`. Closer up,
// they look wider.
float NarrowerShallows(const engine::Camera& camera, float tileWidth, float most) {
  constexpr float kWidth = .011f;  // width of shallows, as a share of the screen's height
  const float distance = std::max(1.f, camera.object().position().y);
  const float seen = 2 * distance * std::tan(glm::radians(camera.fieldOfView / 2));
  return std::clamp(tiles::kShallows * tileWidth / seen / kWidth, 1.f, most);
}

}  // namespace

void AddRasterShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kVertex;
  shader.blend = engine::Shader::Blend::Never;
  shader.depth = false;
  shader.fragment = kPlainFragment;
  renderer.AddShader("PlainRasterTile", shader);
  const glm::vec4 deep = ui::theme::Rgb(tiles::kOpenWater);
  shader.defaults.Set(engine::ValueId("_Deep"), deep);
  shader.defaults.Set(engine::ValueId("_ToShore"), ui::theme::Rgb(tiles::kShore) - deep);
  shader.fragment = kFragment;
  renderer.AddShader("RasterTile", shader);
  shader.fragment = fmt::format("#define FOG\n{}", kFragment);
  renderer.AddShader("FoggyRasterTile", shader);
  shader.fragment = fmt::format("#define NIGHT\n{}", kFragment);
  renderer.AddShader("NightRasterTile", shader);
}

void TileBlockManager::Create(const glm::ivec3& tileCoord, std::shared_ptr<engine::Texture> texture) {
  if (texture == nullptr) return;
  Tile& tile = tiles_[tileCoord];
  if (tile.users++ > 0) return;
  hasChanged_ = true;
  tile.material = std::make_shared<engine::Material>();
  tile.material->queue = static_cast<int>(BlockLayer::Raster);
  FindWater(*texture, tile);
  tile.picture = texture;
  tile.material->values.Set(engine::ValueId("_MainTex"), std::move(texture));
}

bool TileBlockManager::Destroy(const glm::ivec3& tileCoord) {
  const auto tile = tiles_.find(tileCoord);
  if (tile == tiles_.end() || --tile->second.users > 0) return false;
  tiles_.erase(tile);
  return hasChanged_ = true;
}

void TileBlockManager::OnEnable() {
  drawing_ = engine::AddDrawSource(
      [this](const engine::Camera& camera, std::vector<engine::DrawItem>& items) { Draw(camera, items); });
}

// Finds the patches with only water or only land. The pixels next to a patch count too, because they are
// blended into its edge.
void TileBlockManager::FindWater(const engine::Texture& texture, Tile& tile) {
  if (texture.pixels.size() < std::size_t{4} * texture.width * texture.height) return;
  for (int patch = 0; patch < kPatches * kPatches; ++patch) {
    const glm::ivec2 size(texture.width, texture.height),
        at(patch % kPatches, kPatches - 1 - patch / kPatches);
    const glm::ivec2 from = glm::max(at * size / kPatches - 1, 0);
    const glm::ivec2 to = glm::min((at + 1) * size / kPatches + 1, size);
    bool isWater = true, isLand = true;
    for (int y = from.y; y < to.y && (isWater || isLand); ++y) {
      for (int x = from.x; x < to.x; ++x) {
        const std::uint8_t* pixel = &texture.pixels[4 * (static_cast<std::size_t>(y) * size.x + x)];
        isWater = isWater && (pixel[0] << 16 | pixel[1] << 8 | pixel[2]) == tiles::kOpenWater;
        isLand = isLand && pixel[2] - pixel[0] < kBluish;
      }
    }
    tile.water[patch] = isWater;
    tile.land[patch] = isLand;
  }
}

glm::ivec2 TileBlockManager::PlaceOf(int patch, const glm::ivec3& tileCoord) {
  return glm::ivec2(tileCoord) * kPatches + glm::ivec2(patch % kPatches, kPatches - 1 - patch / kPatches);
}

// Finds the patches that nobody sees under finer pictures. Those along the edge of these pictures count as
// seen, because a gap could open there.
void TileBlockManager::FindCovered() {
  constexpr int kFiner = std::countr_zero(unsigned{kPatches});  // levels between a tile and its patches
  for (auto& [coord, tile] : tiles_) {
    const auto isCovered = [&, z = coord.z](const glm::ivec2& at) {
      for (int finer = 1; finer <= kFiner; ++finer)
        if (tiles_.contains({at >> (kFiner - finer), z + finer})) return true;
      return false;
    };
    for (int patch = 0; patch < kPatches * kPatches; ++patch) {
      const glm::ivec2 at = PlaceOf(patch, coord);
      tile.covered[patch] = isCovered(at) && isCovered(at + glm::ivec2(-1, -1)) &&
                            isCovered(at + glm::ivec2(-1, 1)) && isCovered(at + glm::ivec2(1, -1)) &&
                            isCovered(at + glm::ivec2(1, 1));
    }
  }
}

// Returns a square, one unit wide, with its origin in the south-west corner. It has `side` quads along each
// side, but only those in the patches `shown`.
std::shared_ptr<const engine::Mesh> TileBlockManager::Square(int side, const Patches& shown) {
  auto mesh = std::make_shared<engine::Mesh>();
  for (int z = 0; z <= side; ++z) {
    for (int x = 0; x <= side; ++x) {
      mesh->uvs.push_back(glm::vec2(x, z) / static_cast<float>(side));
      mesh->positions.emplace_back(mesh->uvs.back().x, 0, mesh->uvs.back().y);
      if (x == side || z == side) continue;
      const int row = z * kPatches / side, column = x * kPatches / side;
      if (!shown[row * kPatches + column]) continue;
      const std::uint32_t at = z * (side + 1) + x, north = at + side + 1;
      for (const std::uint32_t corner : {at, north, north + 1, at, north + 1, at + 1})
        mesh->indices.push_back(corner);
    }
  }
  mesh->RecomputeBounds();
  return mesh;
}

TileBlockManager::Patches TileBlockManager::HiddenOf(const glm::ivec3& tileCoord, const Tile& tile,
                                                     bool isLowest) const {
  Patches hidden = tile.covered;
  if (isWaterBehind_ && isLowest) hidden |= tile.water;
  if (coveredLand_.empty() || tile.land.none()) return hidden;
  for (int patch = 0; patch < kPatches * kPatches; ++patch) {
    if (!tile.land[patch] || hidden[patch]) continue;
    const glm::ivec3 at(PlaceOf(patch, tileCoord), tileCoord.z + std::countr_zero(unsigned{kPatches}));
    hidden[patch] = std::ranges::any_of(coveredLand_, [&](const glm::ivec3& tile) {
      const int finer = at.z - tile.z;
      return finer >= 0 && at.x >> finer == tile.x && at.y >> finer == tile.y;
    });
  }
  return hidden;
}

bool TileBlockManager::IsThere(const glm::vec3& place) const {
  const auto* map = map_.tiles.get();
  if (wasLandCovered_) return true;
  return map != nullptr && std::ranges::any_of(tiles_, [&](const auto& tile) {
           const TileRect rect = map->RectOf(tile.first);
           const glm::vec2 at = (glm::vec2(place.x, place.z) - rect.min) / rect.width;
           return glm::clamp(at, 0.f, 1.f) == at;
         });
}

bool TileBlockManager::IsWater(const glm::vec3& place) const {
  const auto* map = map_.tiles.get();
  for (auto tile = tiles_.rbegin(); map != nullptr && tile != tiles_.rend(); ++tile) {  // the finest first
    const TileRect rect = map->RectOf(tile->first);
    const glm::vec2 at = (glm::vec2(place.x, place.z) - rect.min) / rect.width;
    if (glm::clamp(at, 0.f, 1.f) != at) continue;
    const engine::Texture& picture = *tile->second.picture;
    const glm::ivec2 size(picture.width, picture.height);
    const glm::ivec2 pixel = glm::min(glm::ivec2(glm::vec2(at.x, 1 - at.y) * glm::vec2(size)), size - 1);
    const std::size_t first = std::size_t{4} * (pixel.y * size.x + pixel.x);
    return first + 4 <= picture.pixels.size() && picture.pixels[first + 2] - picture.pixels[first] >= kBluish;
  }
  return false;
}

// Draws the tiles. Coarse pictures are only needed where finer ones don't cover the view yet.
void TileBlockManager::Draw(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  const auto* map = map_.tiles.get();
  if (map == nullptr || !isActiveAndEnabled() || isHidden_ || tiles_.empty()) return;
  if (std::exchange(hasChanged_, false)) FindCovered();
  const int finest = tiles_.rbegin()->first.z;
  SeenGround seen(camera);
  for (const auto& [coord, tile] : tiles_) {
    const TileRect rect = map->RectOf(coord);
    const glm::vec2 end = rect.min + rect.width;
    if (coord.z == finest)
      seen.Cover(std::array<glm::vec2, 4>{rect.min, {end.x, rect.min.y}, end, {rect.min.x, end.y}});
  }
  const float fog = engine::Ambience::Current().fog;
  const bool isNight = contrast_ > 0 || glm::vec3(shoreColor_) != glm::vec3(0);
  const int coarsest = seen.isCovered() ? finest : tiles_.begin()->first.z;
  for (auto& [coord, tile] : tiles_) {
    if (coord.z < coarsest) continue;
    const Patches shown = ~HiddenOf(coord, tile, coord.z == coarsest);
    if (shown.none()) continue;
    const TileRect rect = map->RectOf(coord);
    const bool isPlain = (tile.land | tile.water).all();
    tile.material->shader = isNight   ? "NightRasterTile"
                            : fog > 0 ? "FoggyRasterTile"
                            : isPlain ? "PlainRasterTile"
                                      : "RasterTile";
    // On the street, coarser tiles are seen behind the finest ones, and a coast continues from one to the
    // other.
    const float most = engine::Lerp(5.f, std::ldexp(2.5f, finest - coord.z), fog);
    tile.material->values.Set(engine::ValueId("_Narrower"), NarrowerShallows(camera, rect.width, most));
    tile.material->values.Set(engine::ValueId("_Contrast"), contrast_);
    tile.material->values.Set(engine::ValueId("_Color"), environmentColor_);
    tile.material->values.Set(engine::ValueId("_Land"), landColor_);
    tile.material->values.Set(engine::ValueId("_Shores"), shoreColor_);
    // Fog is computed at the corners of the quads, so that coarser tiles, which are larger, need more of
    // them.
    const int side = std::clamp(4 << (finest - coord.z) / 2, kPatches, 16);
    if (side != tile.side || shown != tile.shown) tile.mesh = Square(tile.side = side, tile.shown = shown);
    engine::DrawItem& item = items.emplace_back();
    item.mesh = tile.mesh;
    item.material = tile.material;
    item.order = coord.z;
    item.layer = object().layer();
    item.place =
        glm::scale(glm::translate(glm::mat4(1), {rect.min.x, 0, rect.min.y}), {rect.width, 1, rect.width});
  }
}

}  // namespace field
