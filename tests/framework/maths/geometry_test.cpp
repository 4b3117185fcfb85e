/*
 * Checks the geometry of areas on the ground: whether a point is inside, how far it is from the
 * border, and where segments meet. Heights are ignored by the functions that work in x and z,
 * which is why points and vertices here differ in y. Areas come as triangles for the inside, and
 * as rings of vertices with flags for the border. An edge that a tile border has cut is part of
 * the ring but not of the border, and several tests depend on this difference.
 */
#include <gtest/gtest.h>

#include "framework/maths/collision_utilities.h"
#include "framework/maths/intersection.h"

namespace framework {
namespace {

using namespace framework::CollisionUtilities;

// A square on the ground from (0, 0) to (10, 10). Its west side was cut by a tile border.
struct Square : testing::Test {
  const std::vector<glm::vec3> vertices = {{0, 7, 0}, {10, 7, 0}, {10, 7, 10}, {0, 7, 10}};
  const std::vector<int> indices = {0, 2, 1, 0, 3, 2};  // clockwise from above
  // Each vertex has two flags. Vertices 3 and 0 both have the first one set, which marks the side
  // between them as cut. The sides that touch only one of them remain border.
  const std::vector<int> flags = {1, 0, 0, 0, 0, 0, 1, 0};

  // The empty last argument stands for a single ring of all vertices.
  bool Near(const glm::vec3& p, float radius) {
    return IsInAreaOrNear(p, radius, vertices, indices, flags, {});
  }
};

TEST_F(Square, HoldsPointsStrictlyInsideClockwiseTriangles) {
  EXPECT_TRUE(IsInAreaXZ({7, -50, 3}, vertices, indices));
  // The point is on the diagonal from (0, 0) to (10, 10), so it is strictly inside neither
  // triangle.
  EXPECT_FALSE(IsInAreaXZ({5, 0, 5}, vertices, indices)) << "on the edge that both triangles share";
  EXPECT_FALSE(IsInAreaXZ({11, 0, 5}, vertices, indices));
  const std::vector<int> counterClockwise = {0, 1, 2, 0, 2, 3};
  EXPECT_FALSE(IsInAreaXZ({7, 0, 3}, vertices, counterClockwise));
  // IsInMeshXZ() accepts both windings, unlike IsInAreaXZ().
  EXPECT_TRUE(IsInMeshXZ(vertices, counterClockwise, {7, 0, 3}));
  EXPECT_TRUE(IsInMeshXZ(vertices, indices, {7, 0, 3}));
  EXPECT_FALSE(IsInMeshXZ(vertices, indices, {5, 0, 5}));
}

TEST_F(Square, IsNearItsOwnBorderOnly) {
  EXPECT_TRUE(Near({12, 0, 5}, 2.1f));
  // The east side is exactly 2 away, so the radius itself is already too far.
  EXPECT_FALSE(Near({12, 0, 5}, 2));
  EXPECT_TRUE(Near({5, 0, -1}, 1.1f));
  EXPECT_FALSE(Near({-1, 0, 5}, 1.1f)) << "the cut side is no border, though it closes the ring";
}

TEST_F(Square, HasAClosestPoint) {
  EXPECT_EQ(GetClosestPosition({13, 4, 3}, vertices, flags, {}), glm::vec2(10, 3));
  // The cut side would offer (0, 2). Without it the nearest border is the corner, at a squared
  // distance of 1 + 4 = 5.
  EXPECT_EQ(GetClosestPosition({-1, 4, 2}, vertices, flags, {}), glm::vec2(0, 0));
  // The south and the north side are equally close. The last one is used.
  EXPECT_EQ(GetClosestPosition({-1, 4, 5}, vertices, flags, {}), glm::vec2(0, 10));
}

TEST_F(Square, WithoutBorderHasNone) {
  const std::vector<int> none;  // without flags, all edges count as cut
  EXPECT_EQ(GetClosestPosition({13, 4, 3}, vertices, none, {}), glm::vec2(13, 3));
}

TEST(Outline, ClosesEachRingOnItself) {
  const std::vector<glm::vec3> vertices = {{0, 0, 0},   {1, 0, 0},   {0, 0, 1},
                                           {100, 0, 0}, {101, 0, 0}, {100, 0, 1}};
  // Rings are given by the index after their last vertex: 0 to 2 and 3 to 5.
  const std::vector<int> flags(12), rings = {3, 6};
  // If the two rings were joined into one, it would have an edge from (0, 1) to (100, 0).
  EXPECT_EQ(GetClosestPosition({40, 0, 0}, vertices, flags, rings), glm::vec2(1, 0));
  // The joining edge passes (40, 0.6), much closer than (1, 0), which is 39 away.
  EXPECT_NE(GetClosestPosition({40, 0, 0}, vertices, flags, {}), glm::vec2(1, 0));
  // The closest point is on the edge that leads from the last vertex of the second ring back to
  // its first.
  EXPECT_EQ(GetClosestPosition({99, 0, .5f}, vertices, flags, rings), glm::vec2(100, .5f));
}

TEST(Segments, Meet) {
  const struct {
    glm::vec2 a, b, c, d;
    bool meet;
  } cases[] = {
      {{0, 0}, {4, 4}, {0, 4}, {4, 0}, true},  {{0, 0}, {4, 4}, {5, 0}, {5, 9}, false},
      {{0, 0}, {4, 0}, {4, 0}, {4, 3}, true},   // touching ends
      {{0, 0}, {4, 0}, {2, 0}, {6, 0}, false},  // overlapping
      {{0, 0}, {4, 0}, {0, 1}, {4, 1}, false},
  };
  for (const auto& [a, b, c, d, meet] : cases) {
    // Starts off the origin, so that the check below sees that a miss resets the point to zero.
    // For this check, no pair in the table may meet at the origin.
    glm::vec2 at(-1);
    EXPECT_EQ(Intersection::LineSegments(at, a, b, c, d), meet) << a.x << b.x << c.x << d.x;
    EXPECT_EQ(at == glm::vec2(0), !meet) << at.x << at.y;
  }
  glm::vec2 at;
  Intersection::LineSegments(at, {0, 0}, {4, 4}, {0, 2}, {4, 2});
  EXPECT_EQ(at, glm::vec2(2, 2));
}

TEST(Segments, AreAsFarAsTheirClosestPoint) {
  EXPECT_EQ(SqrDistancePointSegmentXZ({2, 9, 3}, {0, 0, 0}, {4, 0, 0}), 9);
  // Beyond the end of the segment the end itself counts: 3² + 4² = 25.
  EXPECT_EQ(SqrDistancePointSegmentXZ({7, 9, 4}, {0, 0, 0}, {4, 0, 0}), 25);
  EXPECT_EQ(Intersection::SqrDistancePointSegment({-3, 4, 0}, {0, 0, 0}, {4, 0, 0}), 25);
}

}  // namespace
}  // namespace framework
