/*
 * Checks the geometry of every prop model, and that the mean colours of the ground patterns stay
 * apart.
 */
#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "field/look/ground_atlas.h"
#include "field/look/prop_models.h"

using namespace field;

namespace {

TEST(PropModels, FaceOutwardsAndStandOnTheGround) {
  for (int id = 1; id <= kPropModels; ++id) {
    const auto model = BuildPropModel(id);
    ASSERT_EQ(model.normals.size(), model.vertices.size());
    float top = 0;
    for (std::size_t i = 0; i < model.triangles.size(); i += 3) {
      const std::uint32_t* t = &model.triangles[i];
      const glm::vec3 a = model.vertices[t[0]], b = model.vertices[t[1]], c = model.vertices[t[2]];
      const glm::vec3 face = glm::cross(b - a, c - a);
      const glm::vec3 outwards = model.normals[t[0]] + model.normals[t[1]] + model.normals[t[2]];
      // The cross product follows the order of the corners, so a positive product with the summed
      // normals means that winding and normals agree.
      EXPECT_GT(glm::dot(face, outwards), 0) << "model " << id << ", triangle " << i / 3;
      top = std::max({top, a.y, b.y, c.y});
    }
    EXPECT_GT(top, .8f) << "model " << id;
    // At most 21,844 vertices pass, as 3 * 21,844 is 65,532.
    EXPECT_LT(model.vertices.size() * 3, 65534u);
  }
}

TEST(GroundAtlas, EveryPatternDiffersFromAllOthersFromAfar) {
  const auto means = MeanColours(*DrawGroundAtlas(false));
  for (int i = 0; i < kGroundPatterns; ++i) {
    // With k below i, each pair is compared once. The message counts patterns from 1.
    for (int k = 0; k < i; ++k)
      EXPECT_GT(glm::distance(means[i], means[k]), .045f) << i + 1 << " and " << k + 1;
  }
}

}  // namespace
