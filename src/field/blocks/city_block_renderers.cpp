#include "field/blocks/city_block_renderers.h"

#include <algorithm>

#include "field/blocks/block_resource_manager.h"

namespace field {

using engine::ValueId;

namespace {

constexpr float kRadius = 30;  // growth of the paint ring's radius on the street, in units per second
constexpr float kRingWidth = 3;
constexpr float kFadeStart = 1.75f, kRingEnd = 2;  // seconds after the tap
constexpr float kNoRing = 3;

constexpr int kOutlines[] = {0x6C4032, 0x70363C, 0x60382C, 0x602E34, 0x80645A, 0x765456, 0x765E56, 0x6A4A4E,
                             0x543048, 0x422832, 0x543648, 0x362838, 0x7C6242, 0x7A5238, 0x6E5A3C, 0xB0697F};

const BlockMaterials& Materials() { return BlockResourceManager::instance()->materials(); }

}  // namespace

// ---- Ground

CityBlockGroundRenderer::CityBlockGroundRenderer(const engine::Object& at)
    : BlockRenderer(at, Materials().ground[0]) {
  isInWorld_ = true;
}

glm::vec4 CityBlockGroundRenderer::GetTextureUV(int kind) {
  if (kind < 1 || kind > 16) return glm::vec4(0);
  return {(kind - 1) % 4 * .25f, .75f - (kind - 1) / 4 * .25f, 0, 0};
}

void CityBlockGroundRenderer::SetGround(int kind, const glm::vec3& center, bool tap) {
  const bool wasOn = isEnabled();
  SetEnabled(kind != 0);
  center_ = center;
  if (kind >= 1 && kind <= 16) values_.Set(ValueId("_UVSelect"), GetTextureUV(kind));
  sinceTap_ = kind != 0 && !wasOn && tap ? 0 : kNoRing;
  UpdateMaterial();
}

void CityBlockGroundRenderer::SetRemoteMode(bool value) {
  remoteMode_ = value;
  UpdateMaterial();
}

void CityBlockGroundRenderer::UpdateMaterial() {
  SetMaterial((sinceTap_ < kRingEnd ? Materials().groundAnimation : Materials().ground)[remoteMode_]);
}

void CityBlockGroundRenderer::UpdateRenderer(const CityBlockUpdateParameters& frame) {
  if (sinceTap_ >= kRingEnd) return;
  sinceTap_ += frame.deltaTime * frame.spread;
  const float radius = sinceTap_ * kRadius;
  values_.Set(ValueId("_WorldXZ_Radius_Intense"),
              glm::vec4(center_.x, center_.z, std::max(0.f, radius - kRingWidth), radius));
  values_.Set(ValueId("_FadeParam"), std::max(0.f, (sinceTap_ - kFadeStart) * .5f));
  UpdateMaterial();
}

// ---- Outline

CityBlockOutlineRenderer::CityBlockOutlineRenderer(const engine::Object& at)
    : BlockRenderer(at, Materials().outline) {
  isInWorld_ = true;
}

void CityBlockOutlineRenderer::Initialize(MeshData outline) {
  constexpr float kOutside = .6f;  // added outside, as a share of the strip's width
  for (std::size_t i = 0; i + 1 < outline.vertices.size(); i += 2) {
    glm::vec3& border = outline.vertices[i];
    const glm::vec3& inside = outline.vertices[i + 1];
    border += glm::vec3(border.x - inside.x, 0, border.z - inside.z) * kOutside;
  }
  BlockRenderer::Initialize(outline);
}

void CityBlockOutlineRenderer::SetRendererEnabled(const glm::vec4& color) {
  values_.Set(ValueId("_Color"), color);
  SetEnabled(true);
}

glm::vec4 CityBlockOutlineRenderer::GetOutlineColor(int kind) {
  if (kind < 1 || kind > static_cast<int>(std::size(kOutlines))) return {1, 0, 0, 1};
  const int rgb = kOutlines[kind - 1];
  return {(rgb >> 16) / 255.f, (rgb >> 8 & 255) / 255.f, (rgb & 255) / 255.f, 1};
}

// ---- Selection

CityBlockSelectedRenderer::CityBlockSelectedRenderer(const engine::Object& at)
    : BlockRenderer(at, Materials().selected) {
  isInWorld_ = true;
}

void CityBlockSelectedRenderer::SetParameters(bool on, const glm::vec4& color) {
  SetEnabled(on);
  values_.Set(ValueId("_Color"), color);
}

void CityBlockSelectedRenderer::UpdateRenderer(const CityBlockUpdateParameters& frame) {
  values_.Set(ValueId("_Alpha"), frame.blink);
}

// ---- Props

CityBlockPropRenderer::CityBlockPropRenderer(const engine::Object& at)
    : BlockRenderer(at, Materials().prop) {}

}  // namespace field
