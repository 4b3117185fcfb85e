/*
 * Checks the simplification of flat meshes and the choice of a coarse form by tolerance. Rings
 * with known borders are simplified, and their triangle counts and areas are compared with the
 * originals. Random meshes then look for broken indices, and the last test follows the forms
 * through changes of their mesh. The area helpers also notice triangles that have been turned
 * over, which a sum alone could hide.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <random>

#include "engine/render/coarse_mesh.h"

using namespace engine;

namespace {

using Triangle = std::array<glm::vec3, 3>;

std::vector<Triangle> TrianglesOf(const Mesh& mesh) {
  std::vector<Triangle> triangles;
  for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
    Triangle& t = triangles.emplace_back();
    // A wrong index throws here instead of reading past the positions.
    for (int k = 0; k < 3; ++k) t[k] = mesh.positions.at(mesh.indices[i + k]);
  }
  return triangles;
}

// Above 0 for a clockwise one, seen from above.
float Area(const Triangle& t) {
  const glm::vec3 u = t[1] - t[0], v = t[2] - t[0];
  // This is half the y component of the cross product. The corners (0, 0, 0), (0, 0, 1), (1, 0, 0)
  // give (1 * 1 - 0) / 2 = .5.
  return (u.z * v.x - u.x * v.z) / 2;
}

float Area(const Mesh& mesh) {
  float area = 0;
  for (const Triangle& t : TrianglesOf(mesh)) {
    EXPECT_GE(Area(t), -1e-5f) << "a triangle has turned over";
    area += Area(t);
  }
  return area;
}

// A ring between two uneven circles; a hole of 0 gives a whole area around its middle.
std::shared_ptr<Mesh> Ring(int corners, float hole, float roughness) {
  // Seeding with the number of corners gives the same uneven shape on each run.
  std::minstd_rand random(corners);
  std::uniform_real_distribution<float> uneven(1 - roughness, 1);
  auto mesh = std::make_shared<Mesh>();
  const auto count = static_cast<std::uint32_t>(corners);
  for (std::uint32_t i = 0; i < count; ++i) {
    // The negative angle goes round clockwise seen from above, which makes the areas positive.
    const float angle = -2 * static_cast<float>(M_PI) * i / count, radius = 10 * uneven(random);
    const glm::vec3 outwards(std::cos(angle), 0, std::sin(angle));
    mesh->positions.push_back(outwards * radius);
    mesh->positions.push_back(outwards * radius * hole);
    // Outer corners have even indices and inner ones odd. The modulo closes the ring: with 64
    // corners, the last one has a = 126 and b = 0.
    const std::uint32_t a = i * 2, b = (i + 1) % count * 2;
    mesh->indices.insert(mesh->indices.end(), {a, b, a + 1});
    if (hole > 0) mesh->indices.insert(mesh->indices.end(), {b, b + 1, a + 1});
  }
  if (hole == 0) {
    // With no hole all inner corners lie at the middle. They become the single corner 1, so that
    // the triangles are joined there and no inner border remains.
    for (std::uint32_t& index : mesh->indices) index = index % 2 == 1 ? 1 : index;
  }
  mesh->RecomputeBounds();
  return mesh;
}

TEST(CoarseMesh, ALessDetailedBorderStaysNearTheTrueOne) {
  struct Case {
    const char* what;
    std::shared_ptr<Mesh> mesh;
    float tolerance;
    int most;  // triangles that may stay
  };
  const Case cases[] = {
      {"circle", Ring(64, 0, 0), .2f, 20},
      {"uneven circle", Ring(64, 0, .02f), .3f, 24},
      {"ring", Ring(64, .8f, 0), .2f, 40},
      {"uneven ring", Ring(100, .5f, .02f), .3f, 60},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    const auto coarse = Simplified(*c.mesh, c.tolerance);
    ASSERT_NE(coarse, nullptr);
    EXPECT_LE(coarse->indices.size() / 3, static_cast<std::size_t>(c.most));
    EXPECT_LE(coarse->positions.size(), c.mesh->positions.size() / 2);
    // The length of two circles of radius 10, about 126. A border that moves by at most the
    // tolerance changes the area by about length times tolerance, here 25 for .2.
    const float length = 2 * static_cast<float>(M_PI) * 10 * 2;
    EXPECT_NEAR(Area(*coarse), Area(*c.mesh), length * c.tolerance);
  }
}

TEST(CoarseMesh, WhatMattersStays) {
  EXPECT_EQ(Simplified(*Ring(5, .5f, 0), .5f), nullptr) << "every corner shows";

  auto stairs = Ring(64, .8f, 0);  // heights tell what is inside and outside
  // The odd corners are the inner border. The ring is only 2 wide, so a tolerance of 5 could
  // swallow it whole.
  for (std::size_t i = 1; i < stairs->positions.size(); i += 2) stairs->positions[i].y = 1;
  const auto coarse = Simplified(*stairs, 5);
  ASSERT_NE(coarse, nullptr);
  const auto high = std::ranges::count(coarse->positions, 1.f, &glm::vec3::y);
  EXPECT_GE(high, 3);
  EXPECT_GE(coarse->positions.size() - high, 3u) << "a line doesn't vanish, however thin it is";
}

// Shapes that share a corner, edges of three triangles, triangles without an area.
TEST(CoarseMesh, OddTrianglesDoNoHarm) {
  std::minstd_rand random;
  for (int round = 0; round < 2000; ++round) {
    Mesh mesh;
    const std::uint32_t corners = 4 + random() % 12;
    for (std::uint32_t i = 0; i < corners; ++i)
      mesh.positions.push_back({random() % 8, random() % 5 == 0, random() % 8});
    // The limit is drawn anew at each turn, so the count needn't be a multiple of three; the next
    // line cuts it, for example from 14 to 12.
    for (std::uint32_t i = 0; i < 3 * (1 + random() % 20); ++i) mesh.indices.push_back(random() % corners);
    if (mesh.indices.size() % 3 != 0) mesh.indices.resize(mesh.indices.size() / 3 * 3);
    const auto coarse = Simplified(mesh, 2);
    // Null means that nothing could be saved; a mesh that is returned must be smaller.
    if (coarse == nullptr) continue;
    EXPECT_LT(coarse->indices.size(), mesh.indices.size());
    for (const std::uint32_t index : coarse->indices) EXPECT_LT(index, coarse->positions.size());
  }
}

TEST(CoarseMesh, FormsFollowTheirMesh) {
  auto whole = Ring(64, 0, 0);
  const auto form = [&](float tolerance) {
    // Each call has its own CoarseMeshes, so equal pointers show that a form is kept beyond one
    // such object.
    CoarseMeshes meshes;
    std::shared_ptr<const Mesh> mesh = whole;
    meshes.Replace(mesh, tolerance);
    return mesh;
  };
  const auto far = form(.5f);
  EXPECT_LT(far->indices.size(), form(.01f)->indices.size());
  EXPECT_EQ(form(.5f), far) << "made once";
  EXPECT_EQ(form(1e-6f), whole);
  EXPECT_EQ(form(-1), whole) << "beside or behind the camera";

  for (glm::vec3& p : whole->positions) p *= 2;
  // Positions are edited in place, so the mesh must be told before its forms are made anew.
  // Doubling them makes the area four times as large, which an old form would miss by far.
  whole->Changed();
  EXPECT_NEAR(Area(*form(.5f)), Area(*whole), 60);
  whole->colours.assign(whole->positions.size(), 0xff0000ff);
  whole->Changed();
  EXPECT_EQ(form(.5f), whole) << "its inside isn't plain";
}

}  // namespace
