#include "devtools/wires/primitive_renderer.h"

#include "engine/render/camera.h"

#include <algorithm>
#include <array>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

namespace devtools {

using namespace engine;

namespace {

constexpr float kBehind = .2f;       // share of the alpha that lines on the far side keep
constexpr float kThickness = .002f;  // line width per unit of distance, for a camera that fills the screen
constexpr glm::vec3 kRight(1, 0, 0), kUp(0, 1, 0), kForward(0, 0, 1);

struct Pen {
  Mesh& mesh;
  const Camera& camera;
  const glm::mat4& place;
  const glm::vec4& colour;

  RibbonPoint At(const glm::vec3& local, float alpha = 1) const {
    const glm::vec3 at(place * glm::vec4(local, 1));
    return {at, glm::distance(camera.object().position(), at) * kThickness / camera.viewport.w,
            glm::vec4(glm::vec3(colour), colour.a * alpha)};
  }
  // Draws a closed line around an upright capsule, in the plane of `a` and `b`. If both are horizontal, the
  // line lies at the height `half`.
  void Ring(const glm::vec3& centre, const glm::vec3& a, const glm::vec3& b, float radius, float half) const {
    constexpr int kSteps = 32;
    std::array<RibbonPoint, kSteps + 1> ring;
    for (int i = 0; i <= kSteps; ++i) {
      const float angle = glm::two_pi<float>() * i / kSteps;
      const glm::vec3 out = a * std::cos(angle) + b * std::sin(angle);
      const float end = std::abs(out.y) > 1e-4f ? std::copysign(half, out.y) : half;
      const glm::vec3 at = centre + out * radius + kUp * end;
      const glm::vec3 toEye = camera.object().position() - glm::vec3(place * glm::vec4(at, 1));
      ring[i] = At(at, glm::dot(glm::mat3(place) * out, toEye) < 0 ? kBehind : 1);
    }
    AddRibbon(mesh, camera, ring);
  }
  void Capsule(const glm::vec3& centre, float radius, float half) const {
    Ring(centre, kUp, kRight, radius, half);
    Ring(centre, kUp, kForward, radius, half);
    Ring(centre, kRight, kForward, radius, half);
    if (half > 0) Ring(centre, kRight, kForward, radius, -half);
  }
  void Box(const glm::vec3& centre, const glm::vec3& half) const {
    constexpr glm::vec2 kCorners[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}};
    const auto corner = [&](const glm::vec2& c, float y) {
      return At(centre + half * glm::vec3(c.x, y, c.y));
    };
    for (const float y : {-1.f, 1.f}) {
      std::array<RibbonPoint, std::size(kCorners)> edges;
      std::ranges::transform(kCorners, edges.begin(), [&](const auto& c) { return corner(c, y); });
      AddRibbon(mesh, camera, edges);
    }
    for (const glm::vec2& c : std::span(kCorners).first(4))
      AddRibbon(mesh, camera, std::array{corner(c, -1), corner(c, 1)});
  }
};

}  // namespace

void AddWires(Mesh& mesh, const Camera& camera, const glm::mat4& place, const Primitive& primitive,
              const glm::vec4& colour) {
  const Pen pen{mesh, camera, place, colour};
  const glm::vec3 size = glm::abs(primitive.size);
  switch (primitive.type) {
    case PrimitiveType::SPHERE:
      return pen.Capsule(primitive.centre, std::max({size.x, size.y, size.z}), 0);
    case PrimitiveType::BOX:
      return pen.Box(primitive.centre, size / 2.f);
    case PrimitiveType::CAPSULE: {
      const float radius = std::max(size.x, size.z);
      return pen.Capsule(primitive.centre, radius, std::max(0.f, size.y / 2 - radius));
    }
  }
}

void PrimitiveRenderer::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  mesh_->Clear();
  AddWires(*mesh_, camera, object().localToWorld(), primitive, lineColour);
  mesh_->RecomputeBounds();
  mesh_->Changed();
  items.emplace_back(Item(mesh_, PlainBlended())).place = glm::mat4(1);
}

}  // namespace devtools
