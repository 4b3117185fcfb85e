#include <gtest/gtest.h>

#include "devtools/wires/primitive_renderer.h"
#include "engine/render/camera.h"

namespace devtools {
namespace {

TEST(Wires, LieOnTheSurfaceOfTheirSolid) {
  engine::Engine engine;
  auto& camera = engine::Object::Create("eye").Add<engine::Camera>();
  camera.object().SetPosition({0, 0, -50});
  using enum PrimitiveType;
  const struct {
    Primitive primitive;
    glm::vec3 reach;  // half the size of the drawn shape, along each axis
  } cases[] = {{{SPHERE, {0, 0, 0}, {1, -2, 0}}, {2, 2, 2}},
               {{BOX, {1, 2, 3}, {2, -4, 6}}, {1, 2, 3}},
               {{CAPSULE, {0, 5, 0}, {1, 6, 0}}, {1, 3, 1}},
               {{CAPSULE, {0, 0, 0}, {2, 1, 1}}, {2, 2, 2}}};  // so short that it is a sphere
  for (const auto& c : cases) {
    engine::Mesh mesh;
    AddWires(mesh, camera, glm::mat4(1), c.primitive);
    mesh.RecomputeBounds();
    constexpr float kWidth = .2f;  // width of a line
    for (int axis = 0; axis < 3; ++axis) {
      EXPECT_NEAR(mesh.bounds.max[axis], c.primitive.centre[axis] + c.reach[axis], kWidth);
      EXPECT_NEAR(mesh.bounds.min[axis], c.primitive.centre[axis] - c.reach[axis], kWidth);
    }
  }
}

}  // namespace
}  // namespace devtools
