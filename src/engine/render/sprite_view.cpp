#include "engine/render/sprite_view.h"

#include <algorithm>
#include <array>

#include "engine/render/ribbon.h"

namespace engine {

namespace {

// Along one axis: where the four lines lie that cut the picture in three, and what they show of it.
struct Cuts {
  std::array<float, 4> at, uv;
};

Cuts CutsOf(float length, float pivot, float texture, float first, float pixels, float low, float high,
            float unit) {
  const float from = -pivot * length;
  const float squeeze = std::min(1.f, length * unit / std::max(low + high, 1e-6f));  // too short for both
  const float a = low / unit * squeeze, b = high / unit * squeeze;
  return {{from, from + a, from + length - b, from + length},
          {first / texture, (first + low) / texture, (first + pixels - high) / texture,
           (first + pixels) / texture}};
}

}  // namespace

void SpriteView::Build() {
  const Sprite& s = *sprite;
  const glm::vec2 extent = size != glm::vec2(0) ? size : s.size() / s.pixelsPerUnit;
  const Cuts x = CutsOf(extent.x, s.pivot.x, s.texture->width, s.rect.x, s.rect.z, s.border.x, s.border.z,
                        s.pixelsPerUnit);
  const Cuts y = CutsOf(extent.y, s.pivot.y, s.texture->height, s.rect.y, s.rect.w, s.border.y, s.border.w,
                        s.pixelsPerUnit);
  Mesh& mesh = *mesh_;
  mesh.Clear();
  for (std::uint32_t i = 0; i < 16; ++i) {
    mesh.positions.push_back({x.at[i % 4], y.at[i / 4], 0});
    mesh.uvs.push_back({x.uv[i % 4], y.uv[i / 4]});
    if (i % 4 < 3 && i < 12) mesh.indices.insert(mesh.indices.end(), {i, i + 4, i + 5, i, i + 5, i + 1});
  }
  mesh.RecomputeBounds();
}

void SpriteView::AddItems(const Camera&, std::vector<DrawItem>& items) {
  if (sprite == nullptr || sprite->texture == nullptr) return;
  Build();
  values_.Set(ValueId("_MainTex"), sprite->texture);
  values_.Set(ValueId("_Color"), colour);
  DrawItem& item = items.emplace_back(Item(mesh_, material != nullptr ? material : PlainBlended()));
  item.own = &values_;
  item.place = object().localToWorld();
}

}  // namespace engine
