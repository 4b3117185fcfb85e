/*
 * Checks how props are scattered over a plan and then merged into meshes. ScatterProps turns a
 * block's id, plan and settings into layouts of position, rotation and scale. CreateProps applies
 * each layout to a copy of the model. The tests check counts against the ground's area, and single
 * vertices against values worked out by hand.
 */
#include "field/meshes/props.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "tests/field/meshes/plans.h"

namespace {

using namespace field;

constexpr PropSettings kTrees{2, .5f, 1, 2, 3, false};  // about one tree every 10 units

// PlanOfRings leaves triangles and bounds empty, so they are set here. The corners run clockwise
// in the triangles, though the ring is counter-clockwise.
MeshPlan Square(float side) {
  MeshPlan plan = PlanOfRings({{{0, 0}, {side, 0}, {side, side}, {0, side}}});
  plan.triangles = {0, 3, 2, 0, 2, 1};
  plan.minVertex = {0, 0};
  plan.maxVertex = {side, side};
  return plan;
}

TEST(ScatterProps, CoversTheGroundTheSameWayEveryTime) {
  const MeshPlan plan = Square(400);
  const std::vector<PropLayout> trees = ScatterProps("block-1", plan, kTrees);
  EXPECT_NEAR(trees.size(), 39.5 * 39.5, 20);
  int quarter[4] = {};
  for (const PropLayout& tree : trees) {
    const glm::vec3& p = tree.position;
    EXPECT_TRUE(p.x > 0 && p.x < 400 && p.y == 0 && p.z > 0 && p.z < 400);
    EXPECT_TRUE(tree.scale.x >= .5f && tree.scale.x <= 1 && tree.scale.x == tree.scale.z);
    EXPECT_TRUE(tree.scale.y >= 2 && tree.scale.y <= 3);
    // East adds 1 and north adds 2, so each quarter has its own counter. Trees that crowd into one
    // part would fail below even if their total were right.
    ++quarter[(p.x > 200) + 2 * (p.z > 200)];
  }
  for (int count : quarter) EXPECT_NEAR(count, 400, 30);

  const std::vector<PropLayout> again = ScatterProps("block-1", plan, kTrees);
  ASSERT_EQ(again.size(), trees.size());
  EXPECT_EQ(again.back().position, trees.back().position);
  EXPECT_EQ(again.back().rotation, trees.back().rotation);
  // The id decides the layout, so another block with the same shape looks different.
  EXPECT_NE(ScatterProps("block-2", plan, kTrees)[0].position, trees[0].position);
}

TEST(ScatterProps, FindsGroundMadeOfManyTriangles) {
  MeshPlan plan = PlanOfRings({Circle(200, 300)});
  // A fan around corner 0. Swapping i + 1 and i makes its triangles clockwise.
  for (int i = 1; i < 199; ++i) plan.triangles.insert(plan.triangles.end(), {0, i + 1, i});
  plan.minVertex = {-300, -300};
  plan.maxVertex = {300, 300};
  const std::vector<PropLayout> trees = ScatterProps("block", plan, kTrees);
  // One tree per 100 square units gives about 2827 on a circle of radius 300.
  EXPECT_NEAR(trees.size(), M_PI * 30 * 30, 40);
  for (const PropLayout& tree : trees) EXPECT_LT(glm::length(tree.position), 300);
}

TEST(ScatterProps, PutsOneWhereThereIsRoomForNone) {
  const MeshPlan small = Square(.3f);
  for (const float rate : {2.f, 0.f, -1.f, 1e-30f}) {
    PropSettings settings = kTrees;
    settings.amountRate = rate;
    settings.widthHeightRatioEqual = true;
    const std::vector<PropLayout> trees = ScatterProps("block", small, settings);
    ASSERT_EQ(trees.size(), 1u) << rate;
    // The single tree stands at the centre of the first triangle: its corners (0, 0), (0, .3) and
    // (.3, .3) average to (.1, .2).
    EXPECT_LT(glm::distance(trees[0].position, {.1f, 0, .2f}), 1e-5f);
    EXPECT_EQ(trees[0].scale.x, trees[0].scale.y);
  }
  // Without any triangle, there is no place for even one.
  EXPECT_TRUE(ScatterProps("block", CreatePlan({}, false), kTrees).empty());
}

TEST(CreateProps, MergesAsManyAsIndicesAllow) {
  PropMesh model;
  model.vertices = {{0, 0, 1}, {1, 2, 0}, {0, 0, 0}};
  model.normals = {{0, 0, 1}, {0, 1, 0}, {0, 1, 0}};
  model.triangles.assign(36, 1);
  const glm::quat toTheEast = glm::angleAxis(glm::radians(90.f), glm::vec3(0, 1, 0));
  const std::vector<PropLayout> layouts(2000, {{10, 0, 20}, toTheEast, {2, 3, 2}});
  const std::vector<PropMesh> meshes = CreateProps(model, layouts);
  ASSERT_EQ(meshes.size(), 2u);
  // 1820 copies of 36 indices make 65,520, and one more would exceed 65,535. The other 180 go into
  // a second mesh, whose indices start from 0 again.
  EXPECT_EQ(meshes[0].triangles.size(), 1820u * 36);
  EXPECT_EQ(meshes[1].triangles.size(), 180u * 36);
  EXPECT_EQ(meshes[1].triangles.back(), 179u * 3 + 1);
  // Scaling comes first, then the rotation, then the move: (0, 0, 1) becomes (0, 0, 2), then (2,
  // 0, 0), then (12, 0, 20).
  EXPECT_LT(glm::distance(meshes[1].vertices[3], {12, 0, 20}), 1e-5f);
  EXPECT_LT(glm::distance(meshes[1].vertices[4], {10, 6, 18}), 1e-5f);
  EXPECT_LT(glm::distance(meshes[1].normals[3], {1, 0, 0}), 1e-5f);

  // A model that is over the limit by itself is still built, with one mesh per copy.
  model.triangles.assign(70'000, 1);
  EXPECT_EQ(CreateProps(model, std::span(layouts).first(3)).size(), 3u);
  EXPECT_TRUE(CreateProps({}, layouts).empty());
}

}  // namespace
