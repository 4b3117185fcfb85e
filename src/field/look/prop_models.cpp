#include "field/look/prop_models.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <span>

namespace App::Field::Look {

using glm::vec2;
using glm::vec3;
using Maps::PropMesh;

namespace {

// A model is a few turned or boxed parts, listed from the ground up.
struct Part {
  enum Shape { Ball, Cone, Post, Box } shape;
  vec3 foot;  // the middle of its lower side
  vec3 size;
  int colour;  // 0xRRGGBB
  bool shines = false;
};

void Turn(PropMesh& mesh, const Part& part, std::span<const vec2> profile, int sides, std::uint32_t colour) {
  for (std::size_t i = 0; i < profile.size(); ++i) {
    const vec2 along = profile[std::min(i + 1, profile.size() - 1)] - profile[i == 0 ? 0 : i - 1];
    for (int s = 0; s <= sides; ++s) {
      const float a = s * glm::two_pi<float>() / sides;
      const vec3 out(std::sin(a), 0, std::cos(a));
      mesh.vertices.push_back(part.foot + (out * profile[i].x * .5f + vec3(0, profile[i].y, 0)) * part.size);
      mesh.normals.push_back(glm::normalize((out * along.y + vec3(0, -along.x * .5f, 0)) / part.size));
      mesh.colours.push_back(colour);
      if (i == 0 || s == 0) continue;
      const std::uint32_t d = mesh.vertices.size() - 1, c = d - 1, b = d - sides - 1, a0 = b - 1;
      if (profile[i].x > 0) mesh.triangles.insert(mesh.triangles.end(), {a0, d, c});
      if (profile[i - 1].x > 0) mesh.triangles.insert(mesh.triangles.end(), {a0, b, d});
    }
  }
}

void AddBox(PropMesh& mesh, const Part& part, std::uint32_t colour) {
  for (int axis = 0; axis < 3; ++axis) {
    for (const float side : {-1.f, 1.f}) {
      if (axis == 1 && side < 0) continue;  // nobody sees it from below
      vec3 normal(0), u(0), v(0);
      normal[axis] = side;
      u[(axis + 1) % 3] = 1;
      v[(axis + 2) % 3] = -side;
      const std::uint32_t first = mesh.vertices.size();
      for (const vec2 corner : {vec2(-1, -1), vec2(-1, 1), vec2(1, 1), vec2(1, -1)}) {
        const vec3 at = (normal + u * corner.x + v * corner.y) * .5f + vec3(0, .5f, 0);
        mesh.vertices.push_back(part.foot + at * part.size);
        mesh.normals.push_back(normal);
        mesh.colours.push_back(colour);
      }
      for (const std::uint32_t i : {0, 1, 2, 0, 2, 3}) mesh.triangles.push_back(first + i);
    }
  }
}

void Add(PropMesh& mesh, const Part& part) {
  static constexpr vec2 kBall[] = {{0, 0}, {.75f, .14f}, {1, .5f}, {.75f, .86f}, {0, 1}};
  static constexpr vec2 kCone[] = {{1, 0}, {0, 1}};
  static constexpr vec2 kPost[] = {{1, 0}, {1, 1}, {0, 1}};
  const std::uint32_t colour = (part.shines ? 0 : 0xff000000u) | (part.colour & 0xff) << 16 |
                               (part.colour & 0xff00) | part.colour >> 16;
  switch (part.shape) {
    case Part::Ball:
      return Turn(mesh, part, kBall, 6, colour);
    case Part::Cone:
      return Turn(mesh, part, kCone, 6, colour);
    case Part::Post:
      return Turn(mesh, part, kPost, 5, colour);
    case Part::Box:
      return AddBox(mesh, part, colour);
  }
}

using enum Part::Shape;

const std::vector<Part> kModels[kPropModels + 1] = {
    /* stone      */ {{Ball, {0, -.5f, 0}, {3, 2, 2.4f}, 0xB9B6AE}},
    /* shrub      */
    {{Ball, {0, -.4f, 0}, {4, 3.6f, 4}, 0x6FAF5E}, {Ball, {1.6f, -.3f, .8f}, {2.6f, 2.4f, 2.6f}, 0x86C26F}},
    /* clover     */
    {{Ball, {-.8f, 0, 0}, {1.8f, 1, 1.8f}, 0x5EA866},
     {Ball, {.8f, 0, .3f}, {1.8f, 1.1f, 1.8f}, 0x70B977},
     {Ball, {0, 0, -1}, {1.8f, 1, 1.8f}, 0x64AE6C}},
    /* flower     */
    {{Post, {0, 0, 0}, {.3f, 2, .3f}, 0x5F9E4F},
     {Ball, {0, 1.6f, 0}, {2, .9f, 2}, 0xF48FA8},
     {Ball, {0, 2.1f, 0}, {.8f, .6f, .8f}, 0xF9D24A}},
    /* bamboo     */
    {{Post, {0, 0, 0}, {.5f, 11, .5f}, 0x9DBE54},
     {Post, {1.2f, 0, .7f}, {.4f, 8.5f, .4f}, 0xAFCB66},
     {Ball, {0, 7, 0}, {2.8f, 5, 2.8f}, 0x86B04B}},
    /* lantern    */
    {{Box, {0, 0, 0}, {1.8f, .6f, 1.8f}, 0xA9A69E},
     {Post, {0, .6f, 0}, {.9f, 2, .9f}, 0xB9B6AE},
     {Box, {0, 2.6f, 0}, {1.4f, 1.2f, 1.4f}, 0xF6DFA4, true},
     {Cone, {0, 3.8f, 0}, {3, 1.2f, 3}, 0x98958D}},
    /* bench      */
    {{Box, {0, .9f, 0}, {4, .3f, 1.3f}, 0xB98A5B},
     {Box, {-1.5f, 0, 0}, {.4f, .9f, 1}, 0x7C7872},
     {Box, {1.5f, 0, 0}, {.4f, .9f, 1}, 0x7C7872},
     {Box, {0, 1.6f, -.6f}, {4, .8f, .2f}, 0xC79A6B}},
    /* flower pot */
    {{Post, {0, 0, 0}, {1.8f, 1.4f, 1.8f}, 0xC9714F},
     {Ball, {0, .9f, 0}, {2.4f, 2, 2.4f}, 0x6FAF5E},
     {Ball, {.4f, 2.2f, .3f}, {.9f, .8f, .9f}, 0xF7B7C6}},
    /* wild grass */
    {{Cone, {0, 0, 0}, {.9f, 3, .9f}, 0x9CB765},
     {Cone, {.7f, 0, .3f}, {.7f, 2.2f, .7f}, 0xB3C87A},
     {Cone, {-.5f, 0, -.5f}, {.7f, 2.4f, .7f}, 0x8CA957}},
    /* rice ears  */
    {{Cone, {0, 0, 0}, {.6f, 2.6f, .6f}, 0xA9BE4C},
     {Ball, {.2f, 2, 0}, {.6f, 1.3f, .6f}, 0xE8C95A},
     {Ball, {-.5f, 1.7f, .3f}, {.5f, 1.2f, .5f}, 0xEED372}},
    /* cabbage    */
    {{Ball, {0, -.3f, 0}, {2.8f, 1.6f, 2.8f}, 0x7FC274}, {Ball, {0, .1f, 0}, {1.8f, 1.6f, 1.8f}, 0xC8EBB0}},
    /* tea bush   */
    {{Ball, {0, -.9f, 0}, {3.6f, 3.2f, 5}, 0x5A9A5E}, {Ball, {0, -.4f, 0}, {2.6f, 3, 3.8f}, 0x78B573}},
    /* sunflower  */
    {{Post, {0, 0, 0}, {.4f, 5, .4f}, 0x6EA34F},
     {Ball, {0, 4.4f, 0}, {3.2f, 1, 3.2f}, 0xF8C62E},
     {Ball, {0, 4.9f, 0}, {1.5f, .8f, 1.5f}, 0x7F5230}},
    /* maple      */
    {{Post, {0, 0, 0}, {.9f, 3.4f, .9f}, 0x8A6247},
     {Ball, {0, 2.6f, 0}, {6, 5, 6}, 0xDD6238},
     {Ball, {1.6f, 4.6f, 1}, {3.6f, 3, 3.6f}, 0xF0913F}},
    /* gate       */
    {{Post, {-1.7f, 0, 0}, {.6f, 5, .6f}, 0xD8452F},
     {Post, {1.7f, 0, 0}, {.6f, 5, .6f}, 0xD8452F},
     {Box, {0, 3.6f, 0}, {4.4f, .4f, .5f}, 0xE25A42},
     {Box, {0, 4.9f, 0}, {5.6f, .6f, .8f}, 0x3D3A3E}},
    /* paper lamp */
    {{Post, {0, 0, 0}, {.25f, 3.4f, .25f}, 0x6B5A4A},
     {Ball, {0, 2.6f, 0}, {1.9f, 2.4f, 1.9f}, 0xF2604B, true},
     {Post, {0, 4.8f, 0}, {.9f, .3f, .9f}, 0x3D3A3E}},
    /* cherry     */
    {{Post, {0, 0, 0}, {1, 3.6f, 1}, 0x7D5B4C},
     {Ball, {0, 2.8f, 0}, {6.4f, 4.8f, 6.4f}, 0xF7B4C8},
     {Ball, {-1.7f, 4.6f, .8f}, {4, 3.2f, 4}, 0xFBD0DC}},
    /* seedling   */
    {{Cone, {.3f, 0, 0}, {.6f, 1.5f, .6f}, 0x7FBF5F}, {Cone, {-.3f, 0, .2f}, {.6f, 1.2f, .6f}, 0x94CE70}},
};

const std::vector<Part> kStreetLamp = {{Post, {0, 0, 0}, {.9f, .5f, .9f}, 0x5D6B6A},
                                       {Post, {0, .5f, 0}, {.35f, 7.5f, .35f}, 0x5D6B6A},
                                       {Ball, {0, 7.7f, 0}, {1.7f, 1.9f, 1.7f}, 0xFFEFC2, true},
                                       {Cone, {0, 9.2f, 0}, {2, .6f, 2}, 0x5D6B6A}};

PropMesh Build(std::span<const Part> parts) {
  PropMesh mesh;
  for (const Part& part : parts) Add(mesh, part);
  return mesh;
}

}  // namespace

PropMesh BuildStreetLamp() { return Build(kStreetLamp); }

PropMesh BuildPropModel(int id) { return Build(kModels[id > 0 && id <= kPropModels ? id : 0]); }

}  // namespace App::Field::Look
