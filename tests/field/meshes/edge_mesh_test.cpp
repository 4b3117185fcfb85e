#include "field/meshes/edge_mesh.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <glm/geometric.hpp>

#include "tests/field/meshes/plans.h"

namespace {

using namespace field;
using testing::ElementsAre;

// Whether a triangle covers the point. Its edges count, too.
bool Covers(const MeshData& mesh, float x, float z) {
  for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    bool inside = true;
    for (int k = 0; k < 3; ++k) {
      const glm::vec3 &a = mesh.vertices[mesh.triangles[i + k]],
                      &b = mesh.vertices[mesh.triangles[i + (k + 1) % 3]];
      inside &= (b.x - a.x) * (z - a.z) - (b.z - a.z) * (x - a.x) < 1e-4f;
    }
    if (inside) return true;
  }
  return false;
}

TEST(CreateOutlines, FollowsTheBoundaryButNotTheTile) {
  const std::vector<MeshPlan> plans = PlansOf(kCityTile);

  // The block in the north-west corner of the tile has only two real sides, south and east. The strip ends
  // square at the tile's border, and is mitred where the two sides meet.
  const MeshData corner = CreateOutlines(plans[0], kCityTileWidth, 2).at(0);
  EXPECT_THAT(corner.vertices,
              ElementsAre(glm::vec3(-500, 1, 375), glm::vec3(-500, 0, 377), glm::vec3(-375, 1, 375),
                          glm::vec3(-377, 0, 377), glm::vec3(-375, 1, 500), glm::vec3(-377, 0, 500)));
  EXPECT_FLOAT_EQ(ClockwiseArea(corner), 2 * 125 * 2 - 2 * 2);

  // A block in the middle has four sides, which are joined at all corners but the last one.
  const MeshData middle = CreateOutlines(plans[9], kCityTileWidth, 2).at(0);
  EXPECT_EQ(middle.vertices.size(), 10u);
  EXPECT_FLOAT_EQ(ClockwiseArea(middle), 125 * 125 - 121 * 121);
}

TEST(CreateOutlines, StartsAnewAfterASkippedEdge) {
  MeshPlan plan = PlanOfRings({{{-500, -10}, {0, 0}, {500, -10}, {500, 10}, {-500, 10}}});
  // The flags are 1 for the west border and 2 for the east border. The ring crosses the tile and runs along
  // both.
  plan.flags = {1, 0, 0, 0, 2, 0, 2, 0, 1, 0, 1, 0};
  const MeshData outline = CreateOutlines(plan, kCityTileWidth, 2).at(0);
  EXPECT_EQ(outline.vertices.size(), 6u + 4u);
  EXPECT_EQ(outline.triangles.size(), 3u * 6);
  ClockwiseArea(outline);
}

TEST(CreateOutlines, NeedsThreeVertices) {
  EXPECT_TRUE(CreateOutlines({}, kCityTileWidth, 2).empty());
  MeshPlan border = PlanOfRings({{{-500, 0}, {-500, 10}}});
  border.flags = {1, 0, 1, 0, 1, 0};
  const std::vector<MeshData> outlines = CreateOutlines(border, kCityTileWidth, 2);
  ASSERT_EQ(outlines.size(), 1u);
  EXPECT_TRUE(outlines[0].vertices.empty());
}

TEST(CreateRoundEdges, FillsTheOuterSideOfEveryTurn) {
  std::vector<glm::vec2> ring = Circle(8, 100);
  for (const char* direction : {"counter-clockwise", "clockwise"}) {
    SCOPED_TRACE(direction);
    const std::vector<MeshData> edges = CreateRoundEdges(PlanOfRings({ring}), kCityTileWidth, 10);
    ASSERT_EQ(edges.size(), 1u);
    // Each edge has a quad, and a fan of two triangles for its turn of 45°.
    EXPECT_EQ(edges[0].triangles.size(), 8u * 3 * (2 + 2));
    ClockwiseArea(edges[0]);
    for (const glm::vec2& corner : ring) {
      const glm::vec2 outside = corner * 1.097f, beyond = corner * 1.101f;
      EXPECT_TRUE(Covers(edges[0], outside.x, outside.y));
      EXPECT_FALSE(Covers(edges[0], beyond.x, beyond.y));
    }
    std::ranges::reverse(ring);
  }
}

TEST(CreateRoundEdges, SharpAndStraightTurns) {
  // A thin triangle with a very sharp corner, and with a straight corner on one side.
  const MeshPlan plan =
      PlanOfRings({{{0, 0}, {100, 0}, {200, 0}, {0, 200 * std::tan(10 * float(M_PI) / 180)}}});
  const MeshData edges = CreateRoundEdges(plan, kCityTileWidth, 10).at(0);
  // Turns of 90°, 0°, 170° and 100° need 3 or 4 triangles (depending on rounding), 1, 6 and 4.
  EXPECT_THAT(edges.triangles.size() / 3, testing::AnyOf(4 * 2 + 3 + 1 + 6 + 4, 4 * 2 + 4 + 1 + 6 + 4));
  ClockwiseArea(edges);
}

TEST(CreateInnerEdges, LieWithinTheirOwnSection) {
  MeshPlan plan = PlanOfRings({{{-500, 0}, {-400, 0}, {-400, 50}, {-500, 50}}, {{0, 0}, {0, 10}, {10, 0}}});
  plan.flags[0] = plan.flags[6] = plan.flags[8] = 1;
  const std::vector<MeshData> edges = CreateInnerEdges(plan, kCityTileWidth, 5);
  ASSERT_EQ(edges.size(), 1u);
  const MeshData& mesh = edges[0];
  ASSERT_EQ(mesh.uv.size(), 4u * (3 + 3));
  EXPECT_EQ(mesh.vertices[0], glm::vec3(-500, 0, 0));
  EXPECT_EQ(mesh.vertices[3], glm::vec3(-400, 0, 5));
  ClockwiseArea(mesh);
}

TEST(EdgeRuns, KeepRingsWhole) {
  const auto ring = [](int vertices) { return Circle(vertices - 1, 100); };
  const struct {
    std::vector<std::vector<glm::vec2>> rings;
    std::size_t round, inner;
  } cases[] = {{{ring(3000), ring(3000), ring(4)}, 2, 1},
               {{ring(7000)}, 1, 1},
               {{ring(4), ring(16'000), ring(4)}, 3, 3}};
  for (const auto& c : cases) {
    const MeshPlan plan = PlanOfRings(c.rings);
    EXPECT_EQ(CreateRoundEdges(plan, kCityTileWidth, 1).size(), c.round);
    const std::vector<MeshData> inner = CreateInnerEdges(plan, kCityTileWidth, 1);
    EXPECT_EQ(inner.size(), c.inner);
    std::size_t quads = 0;
    for (const MeshData& mesh : inner) quads += mesh.triangles.size() / 6;
    EXPECT_EQ(quads, plan.vertices.size() - c.rings.size());
  }
}

}  // namespace
