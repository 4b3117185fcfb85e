/*
 * Checks how the polygons of a block become one plan, and how that plan becomes ground meshes. The
 * plan tests use two small polygons whose indices can be followed by hand. The ground tests then
 * compare areas with the tile's size, and compare the cut meshes with the plan index by index.
 */
#include "field/meshes/ground_mesh.h"

#include <gmock/gmock.h>

#include "tests/field/meshes/plans.h"

namespace {

using namespace field;
using testing::ElementsAre;

TEST(CreatePlan, PutsPolygonsOneAfterTheOther) {
  const tiles::TilePolygon square{{{0, 0, 1, 0}, {1, 0, 0, 2}, {1, 1, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}},
                                  {5},
                                  {0, 3, 2, 0, 2, 1},
                                  {0, 0},
                                  {1, 1}};
  // This polygon runs along a line and back, so its bounds have no height.
  const tiles::TilePolygon line{
      {{-1, 0, 0, 0}, {0, 0, 0, 0}, {-1, 0, 0, 0}}, {3}, {0, 1, 2}, {-1, 0}, {0, 0}};
  tiles::TileBlock block{};
  block.polygons = {line, square};

  const MeshPlan all = CreatePlan(block, false);
  // The line comes first with 3 vertices, so the square's indices grow by 3: 0, 3, 2 becomes 3, 6,
  // 5. Its segment ends at 3 + 5 = 8. With two flags per vertex, its flags start at entry 6.
  EXPECT_THAT(all.triangles, ElementsAre(0, 1, 2, 3, 6, 5, 3, 5, 4));
  EXPECT_THAT(all.segments, ElementsAre(3, 8));
  EXPECT_THAT(std::vector(all.flags.begin() + 6, all.flags.begin() + 10), ElementsAre(1, 0, 0, 2));
  EXPECT_EQ(all.vertices.at(5), glm::vec3(500, 0, 500));
  EXPECT_EQ(all.minVertex, glm::vec2(-500, 0));

  // With true, the line is left out, so the square keeps its own indices and alone sets the
  // bounds.
  const MeshPlan large = CreatePlan(block, true);
  EXPECT_THAT(large.triangles, ElementsAre(0, 3, 2, 0, 2, 1));
  EXPECT_THAT(large.segments, ElementsAre(5));
  EXPECT_EQ(large.minVertex, glm::vec2(0, 0));
}

TEST(CreateGrounds, FillsATileWithoutGaps) {
  for (const glm::ivec3 tile : {kCityTile, glm::ivec3(7221, 3150, 13)}) {
    // The width doubles with each zoom level further out: 1000 at level 15, and 4000 at level 13.
    const float width = 500.f * (1 << (16 - tile.z));
    float area = 0;
    for (const MeshPlan& plan : PlansOf(tile)) {
      const std::vector<MeshData> grounds = CreateGrounds(plan, false);
      ASSERT_EQ(grounds.size(), 1u);
      area += ClockwiseArea(grounds[0]);
    }
    EXPECT_FLOAT_EQ(area, width * width);
  }
}

TEST(CreateGrounds, CutsLargePlansIntoWholeTriangles) {
  // One vertex more, from 29,999 to 30,000, splits the mesh in two. Each chunk is a multiple of 3,
  // such as 45,003 = 3 * 15,001, so no triangle is torn apart.
  const struct {
    int vertices, triangles;
    std::vector<std::size_t> chunks;  // number of indices in each
  } cases[] = {{29'999, 30'000, {90'000}},
               {30'000, 30'000, {45'003, 44'997}},
               {60'000, 30'000, {30'003, 30'003, 29'994}},
               {30'000, 0, {}}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.vertices);
    MeshPlan plan;
    for (int i = 0; i < c.vertices; ++i) plan.vertices.emplace_back(i, 0, 0);
    for (int i = 0; i < 3 * c.triangles; ++i) plan.triangles.push_back(i * 7 % c.vertices);
    std::vector<std::size_t> chunks;
    std::size_t index = 0;
    for (const MeshData& ground : CreateGrounds(plan, false)) {
      chunks.push_back(ground.triangles.size());
      for (std::uint32_t vertex : ground.triangles) {
        // The index runs on across the chunks, which proves that no corner is lost, repeated or
        // moved. Every vertex has its own x, so a wrong one can't pass for the right one.
        ASSERT_EQ(ground.vertices.at(vertex), plan.vertices[plan.triangles[index++]]);
      }
      EXPECT_LE(ground.vertices.size(), ground.triangles.size());
    }
    EXPECT_EQ(chunks, c.chunks);
  }
}

TEST(CreateGrounds, KeepsEmptyOnesForRegionsOnly) {
  EXPECT_EQ(CreateGrounds({}, false).size(), 0u);
  EXPECT_EQ(CreateGrounds({}, true).size(), 1u);
}

}  // namespace
