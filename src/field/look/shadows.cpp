#include "field/look/shadows.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/render/mesh.h"
#include "engine/render/texture.h"

namespace field {

namespace {

constexpr int kOnGround = 1000;       // drawing order: before anything that stands on the ground
constexpr int kOnSolids = 2601;       // drawing order: over the player's circle
constexpr float kReach = 400;         // shadows are drawn up to this distance, like props
constexpr std::size_t kAtOnce = 500;  // shadows per mesh; larger meshes would need separate draw calls

std::shared_ptr<engine::Texture> DrawSpot() {
  constexpr int kSize = 32;
  constexpr float kCore = .6f;  // share of the radius that is fully dark
  auto spot = std::make_shared<engine::Texture>(kSize, kSize, engine::PixelFormat::R8);
  for (int y = 0; y < kSize; ++y) {
    for (int x = 0; x < kSize; ++x) {
      const float out = glm::length((glm::vec2(x, y) + .5f) * (2.f / kSize) - 1.f) * (1 + 2.f / kSize);
      spot->pixels[y * kSize + x] = static_cast<std::uint8_t>(255 * (1 - glm::smoothstep(kCore, 1.f, out)));
    }
  }
  return spot;
}

}  // namespace

std::vector<std::shared_ptr<engine::Mesh>> ShadowMeshes(std::span<const Shadow> shadows) {
  constexpr std::uint32_t kColour = 0x60302820;  // 0xAABBGGRR
  constexpr float kClearance = .06f, kSoft = 1.35f;
  std::vector<std::shared_ptr<engine::Mesh>> meshes;
  for (std::size_t i = 0; i < shadows.size(); ++i) {
    if (i % kAtOnce == 0) meshes.push_back(std::make_shared<engine::Mesh>());
    engine::Mesh& mesh = *meshes.back();
    const auto first = static_cast<std::uint32_t>(mesh.positions.size());
    for (const glm::vec2 corner : {glm::vec2(-1, -1), {-1, 1}, {1, 1}, {1, -1}}) {
      const glm::vec2 way = corner * shadows[i].radius * kSoft;
      mesh.positions.push_back(shadows[i].place + glm::vec3(way.x, kClearance, way.y));
      mesh.uvs.push_back(corner * .5f + .5f);
      mesh.colours.push_back(kColour);
    }
    for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);
  }
  for (const auto& mesh : meshes) mesh->RecomputeBounds();
  return meshes;
}

std::shared_ptr<engine::Mesh> ShadowMesh(float radius) {
  const Shadow shadow{.radius = radius};
  return ShadowMeshes({&shadow, 1}).front();
}

const std::shared_ptr<const engine::Material>& ShadowMaterial(bool onSolids) {
  const auto make = [](const char* shader, int queue) {
    static const auto spot = DrawSpot();
    auto material = std::make_shared<engine::Material>();
    material->shader = shader;
    material->queue = queue;
    material->reach = kReach;
    material->values.Set(engine::ValueId("_MainTex"), spot);
    return std::shared_ptr<const engine::Material>(std::move(material));
  };
  static const auto ground = make("GroundShadow", kOnGround), solids = make("Unlit", kOnSolids);
  return onSolids ? solids : ground;
}

float ShadowRadius(const PropMesh& model) {
  constexpr float kLow = 1, kCrown = .6f;  // parts above kLow add less to the radius
  float foot = 0, crown = 0;
  for (const glm::vec3& p : model.vertices) {
    const float across = std::max(std::abs(p.x), std::abs(p.z));
    crown = std::max(crown, across * kCrown);
    if (p.y < kLow) foot = std::max(foot, across);
  }
  return foot > 0 ? std::max(foot, crown) : 0;
}

}  // namespace field
