#include "field/look/solids.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

#include "engine/render/mesh.h"
#include "engine/scene/maths.h"

namespace field {

using glm::vec2;
using glm::vec3;

namespace {

// Adds a solid of revolution. The profile is half the width at each height, both as shares of the size.
void Turn(PropMesh& mesh, const vec3& size, std::span<const vec2> profile, int sides) {
  for (std::size_t i = 0; i < profile.size(); ++i) {
    const vec2 along = profile[std::min(i + 1, profile.size() - 1)] - profile[i == 0 ? 0 : i - 1];
    for (int s = 0; s <= sides; ++s) {
      const float a = s * glm::two_pi<float>() / sides;
      const vec3 out(std::sin(a), 0, std::cos(a));
      mesh.vertices.push_back((out * profile[i].x * .5f + vec3(0, profile[i].y, 0)) * size);
      mesh.normals.push_back(glm::normalize((out * along.y + vec3(0, -along.x * .5f, 0)) / size));
      if (i == 0 || s == 0) continue;
      const std::uint32_t d = mesh.vertices.size() - 1, c = d - 1, b = d - sides - 1, a0 = b - 1;
      if (profile[i].x > 0) mesh.triangles.insert(mesh.triangles.end(), {a0, d, c});
      if (profile[i - 1].x > 0) mesh.triangles.insert(mesh.triangles.end(), {a0, b, d});
    }
  }
}

void AddBox(PropMesh& mesh, const Solid& solid) {
  const bool leans = solid.turn.x != 0 || solid.turn.z != 0;
  for (int axis = 0; axis < 3; ++axis) {
    for (const float side : {-1.f, 1.f}) {
      if (axis == 1 && side < 0 && !leans) continue;  // nobody sees a model from below
      if (axis == 1 && side > 0 && solid.top.x * solid.top.y == 0) continue;  // the top is only a ridge
      vec3 normal(0), u(0), v(0);
      normal[axis] = side;
      u[(axis + 1) % 3] = 1;
      v[(axis + 2) % 3] = -side;
      vec3 corners[4];
      const std::uint32_t first = mesh.vertices.size();
      for (int i = 0; i < 4; ++i) {
        vec3 at = (normal + u * (i < 2 ? -1.f : 1.f) + v * (i % 3 == 0 ? -1.f : 1.f)) * .5f;
        if (at.y > 0) at *= vec3(solid.top.x, 1, solid.top.y);
        corners[i] = (at + vec3(0, .5f, 0)) * solid.size;
        mesh.vertices.push_back(corners[i]);
      }
      // The normal comes from the diagonals, because an edge has no length where a side narrows to a
      // triangle.
      const vec3 facing = glm::normalize(glm::cross(corners[2] - corners[0], corners[3] - corners[1]));
      mesh.normals.insert(mesh.normals.end(), 4, facing);
      for (const std::uint32_t i : {1, 2}) {
        const vec3 span = glm::cross(corners[i] - corners[0], corners[i + 1] - corners[0]);
        if (glm::dot(span, facing) > 0)
          mesh.triangles.insert(mesh.triangles.end(), {first, first + i, first + i + 1});
      }
    }
  }
}

void AddSoft(PropMesh& mesh, const Solid& solid, int rows, int sides) {
  const auto power = [](float value, float exponent) {
    return std::copysign(std::pow(std::abs(value), exponent), value);
  };
  const std::uint32_t first = mesh.vertices.size();
  for (int row = 0; row <= rows; ++row) {
    const float up = (static_cast<float>(row) / rows - .5f) * glm::pi<float>();
    for (int side = 0; side <= sides; ++side) {
      const float a = (static_cast<float>(side) + .5f) * glm::two_pi<float>() / sides;
      const auto point = [&](float upright, float around) {
        const float out = power(std::cos(up), upright);
        return vec3(out * power(std::sin(a), around), power(std::sin(up), upright),
                    out * power(std::cos(a), around));
      };
      mesh.vertices.push_back((point(solid.upright, solid.around) * .5f + vec3(0, .5f, 0)) * solid.size);
      mesh.normals.push_back(glm::normalize(point(2 - solid.upright, 2 - solid.around) / solid.size));
      if (row == rows || side == sides) continue;
      const std::uint32_t low = first + row * (sides + 1) + side, high = low + sides + 1;
      if (row > 0) mesh.triangles.insert(mesh.triangles.end(), {low, low + 1, high + 1});
      if (row + 1 < rows) mesh.triangles.insert(mesh.triangles.end(), {low, high + 1, high});
    }
  }
}

constexpr float kWide = 5, kStage = 15;  // sizes from which posts and soft solids need more sides

// Returns the colour with red in the lowest byte. For a part that shines, alpha is 0, which tells the props'
// shader to keep it bright.
std::uint32_t VertexColour(const Solid& solid) {
  const int rgb = solid.colour;
  return (solid.shines ? 0 : 0xff000000u) | (rgb & 0xff) << 16 | (rgb & 0xff00) | rgb >> 16;
}

void Add(PropMesh& mesh, const Solid& solid, Detail detail) {
  static constexpr vec2 kRoundBall[] = {{0, 0},        {.5f, .067f}, {.866f, .25f}, {1, .5f},
                                        {.866f, .75f}, {.5f, .933f}, {0, 1}};
  static constexpr vec2 kBall[] = {{0, 0}, {.75f, .14f}, {1, .5f}, {.75f, .86f}, {0, 1}};
  static constexpr vec2 kCone[] = {{1, 0}, {0, 1}};
  static constexpr vec2 kPost[] = {{1, 0}, {1, 1}, {0, 1}};
  const std::size_t first = mesh.vertices.size();
  const int sides = detail == Detail::Fine ? 10 : 6;
  switch (solid.shape) {
    case Solid::Ball:
      Turn(mesh, solid.size,
           detail == Detail::Fine ? std::span<const vec2>(kRoundBall) : std::span<const vec2>(kBall), sides);
      break;
    case Solid::Cone:
      Turn(mesh, solid.size, kCone, sides);
      break;
    case Solid::Post:
      Turn(mesh, solid.size, kPost, detail == Detail::Fine ? 12 : solid.size.x > kWide ? 9 : 5);
      break;
    case Solid::Soft:
      AddSoft(mesh, solid, detail == Detail::Fine ? 8 : 4,
              (detail == Detail::Fine ? 16 : 8) * (solid.size.x > kStage ? 3 : 1));
      break;
    case Solid::Box:
      AddBox(mesh, solid);
      break;
  }
  const glm::quat turn = engine::FromEuler(solid.turn);
  for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
    mesh.vertices[i] = solid.foot + turn * mesh.vertices[i];
    mesh.normals[i] = turn * mesh.normals[i];
  }
  mesh.colours.resize(mesh.vertices.size(), VertexColour(solid));
}

}  // namespace

PropMesh BuildModel(std::span<const Solid> solids, Detail detail) {
  PropMesh mesh;
  for (const Solid& solid : solids) Add(mesh, solid, detail);
  return mesh;
}

std::shared_ptr<engine::Mesh> ToMesh(PropMesh model) {
  auto mesh = std::make_shared<engine::Mesh>();
  mesh->positions = std::move(model.vertices);
  mesh->normals = std::move(model.normals);
  mesh->colours = std::move(model.colours);
  mesh->indices = std::move(model.triangles);
  mesh->RecomputeBounds();
  mesh->Release();
  return mesh;
}

void AddModel(engine::Object& object, PropMesh model) {
  static const auto material = [] {
    auto lit = std::make_shared<engine::Material>();
    lit->shader = "Lit";
    return lit;
  }();
  object.Add<engine::MeshView>(ToMesh(std::move(model)), material);
}

}  // namespace field
