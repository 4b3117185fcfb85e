#include "engine/canvas/image.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/render/texture.h"

namespace engine {

namespace {

// Shrinks a border until it fits into the area. Both axes shrink by the same factor, so that round corners
// stay round.
glm::vec4 FitBorders(const glm::vec4& border, glm::vec2 size) {
  const glm::vec2 sum(border.x + border.z, border.y + border.w);
  return border * std::min({1.f, size.x / std::max(sum.x, 1e-6f), size.y / std::max(sum.y, 1e-6f)});
}

Area UvOf(const Sprite& sprite, glm::vec2 low, glm::vec2 high) {
  if (sprite.texture == nullptr) return {{0, 0}, {1, 1}};
  const glm::vec2 size(sprite.texture->width, sprite.texture->height);
  const glm::vec2 min(sprite.rect.x, sprite.rect.y);
  return {(min + low) / size, (min + sprite.size() - high) / size};
}

}  // namespace

Area OuterUv(const Sprite& sprite) { return UvOf(sprite, {0, 0}, {0, 0}); }

Area InnerUv(const Sprite& sprite) {
  const glm::vec4& b = sprite.border;
  return UvOf(sprite, {b.x, b.y}, {b.z, b.w});
}

// ---- Settings

void Image::SetSprite(std::shared_ptr<Sprite> sprite) {
  if (sprite == sprite_) return;
  sprite_ = std::move(sprite);
  SetAllDirty();
}

template <class T>
void Image::Change(T& value, T to) {
  if (std::exchange(value, to) != to) SetDirty();
}
void Image::SetType(Type type) { Change(type_, type); }
void Image::SetFillsCentre(bool fill) { Change(fillsCentre_, fill); }
void Image::SetFillAmount(float amount) { Change(fillAmount_, glm::clamp(amount, 0.f, 1.f)); }
void Image::SetFillWay(FillWay way, bool fromFarEnd) {
  Change(fillWay_, way);
  Change(fromFarEnd_, fromFarEnd);
}

std::shared_ptr<Texture> Image::texture() const { return sprite_ != nullptr ? sprite_->texture : nullptr; }

void Image::SetNativeSize() {
  if (sprite_ == nullptr) return;
  rect().SetAnchorMax(rect().anchorMin());
  rect().SetSizeDelta(sprite_->size() * UnitsPerPixel(sprite_->pixelsPerUnit));
}

LayoutLength Image::LengthOn(int axis) const {
  if (sprite_ == nullptr) return {.minimum = 0, .preferred = 0};
  const float scale = UnitsPerPixel(sprite_->pixelsPerUnit);
  const glm::vec4& b = sprite_->border;
  const bool sliced = type_ == Type::Sliced;
  return {.minimum = 0, .preferred = (sliced ? b[axis] + b[axis + 2] : sprite_->size()[axis]) * scale};
}

// ---- Shape

void Image::OnPopulateMesh(Geometry& geometry) {
  const Area area = rect().area();
  if (sprite_ == nullptr) {
    FillPart(geometry, area, {{0, 0}, {1, 1}});
    return;
  }
  const Sprite& sprite = *sprite_;
  if (type_ == Type::Sliced && sprite.sliced()) {
    FillSliced(geometry, sprite);
    return;
  }
  FillPart(geometry, area, OuterUv(sprite));
}

void Image::FillSliced(Geometry& geometry, const Sprite& sprite) const {
  const Area area = rect().area(), outer = OuterUv(sprite), inner = InnerUv(sprite);
  const glm::vec4 border =
      FitBorders(sprite.border * UnitsPerPixel(sprite.pixelsPerUnit), {area.width(), area.height()});
  const std::array<glm::vec2, 4> at{area.min, area.min + glm::vec2(border.x, border.y),
                                    area.max - glm::vec2(border.z, border.w), area.max};
  const std::array<glm::vec2, 4> uv{outer.min, inner.min, inner.max, outer.max};
  for (int x = 0; x < 3; ++x) {
    for (int y = 0; y < 3; ++y) {
      if (x == 1 && y == 1 && !fillsCentre_) continue;
      const Area cell{{at[x].x, at[y].y}, {at[x + 1].x, at[y + 1].y}};
      if (cell.width() <= 0 || cell.height() <= 0) continue;
      geometry.AddQuad(cell, {{uv[x].x, uv[y].y}, {uv[x + 1].x, uv[y + 1].y}}, packedColour());
    }
  }
}

void Image::FillPart(Geometry& geometry, const Area& area, const Area& uv) const {
  if (type_ != Type::Filled || fillAmount_ >= 1) {
    geometry.AddQuad(area, uv, packedColour());
    return;
  }
  if (fillAmount_ <= 0) return;
  if (fillWay_ == FillWay::Radial) {
    FillRadial(geometry, area, uv);
    return;
  }
  const int axis = fillWay_ == FillWay::Horizontal ? 0 : 1;
  glm::vec2 from(0), to(1);
  (fromFarEnd_ ? from : to)[axis] = fromFarEnd_ ? 1 - fillAmount_ : fillAmount_;
  geometry.AddQuad({area.PointAt(from), area.PointAt(to)}, {uv.PointAt(from), uv.PointAt(to)},
                   packedColour());
}

// Builds a triangle fan around the centre. Its outer points follow the edge from the top, with one at each
// corner on the way.
void Image::FillRadial(Geometry& geometry, const Area& area, const Area& uv) const {
  const auto add = [&](glm::vec2 ratio) {
    if (fromFarEnd_) ratio.x = 1 - ratio.x;
    geometry.vertices.push_back({area.PointAt(ratio), uv.PointAt(ratio), packedColour()});
  };
  const auto onEdge = [](float turn) {
    const float angle = turn * 2 * std::numbers::pi_v<float>;
    const glm::vec2 way(std::sin(angle), std::cos(angle));
    return glm::vec2(.5f) + way * .5f / std::max(std::abs(way.x), std::abs(way.y));
  };
  add({.5f, .5f});
  add(onEdge(0));
  for (float corner : {.125f, .375f, .625f, .875f}) {
    if (corner < fillAmount_) add(onEdge(corner));
  }
  add(onEdge(fillAmount_));
  for (std::uint32_t i = 1; i + 1 < geometry.vertices.size(); ++i) {
    geometry.indices.insert(geometry.indices.end(), {0, fromFarEnd_ ? i + 1 : i, fromFarEnd_ ? i : i + 1});
  }
}

// ---- RawImage

void RawImage::SetTexture(std::shared_ptr<Texture> texture) {
  texture_ = std::move(texture);
  SetDirty();
}

void RawImage::SetNativeSize() {
  if (texture_ == nullptr) return;
  rect().SetAnchorMax(rect().anchorMin());
  rect().SetSizeDelta(glm::vec2(texture_->width, texture_->height));
}

void RawImage::OnPopulateMesh(Geometry& geometry) {
  geometry.AddQuad(rect().area(), {{0, 0}, {1, 1}}, packedColour());
}

}  // namespace engine
