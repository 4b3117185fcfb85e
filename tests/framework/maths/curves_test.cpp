#include <gmock/gmock.h>

#include "framework/maths/interpolate.h"
#include "framework/maths/line.h"

namespace framework {
namespace {

MATCHER_P2(Near, point, distance, "") { return glm::length(arg - point) <= distance; }

TEST(CubicSpline, IsStraightBetweenTwoNodes) {
  const CubicSpline line(std::vector<glm::vec3>{{0, 0, 0}, {8, 0, 4}});
  EXPECT_EQ(line.Evaluate(0.25f), glm::vec3(2, 0, 1));
  EXPECT_EQ(line.Evaluate(1), glm::vec3(8, 0, 4));
  EXPECT_NEAR(line.length(), std::sqrt(80.f), 1e-4);
}

TEST(CubicSpline, PassesThroughItsNodesWithoutAKink) {
  const std::vector<glm::vec3> nodes = {{0, 0, 0}, {3, 0, 5}, {9, 2, 5}, {12, 0, 0}};
  const CubicSpline line(nodes);
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    EXPECT_THAT(line.Evaluate(static_cast<float>(i) / 3), Near(nodes[i], 1e-4f));
  }
  const float h = 1e-3f, at = 1.f / 3;
  const glm::vec3 before = (line.Evaluate(at) - line.Evaluate(at - h)) / h;
  const glm::vec3 after = (line.Evaluate(at + h) - line.Evaluate(at)) / h;
  EXPECT_THAT(before, Near(after, 0.3f));  // a small difference, as the speed is about 20
}

TEST(CubicSpline, IsWalkedAtConstantSpeed) {
  const CubicSpline line(std::vector<glm::vec3>{{0, 0, 0}, {1, 0, 0}, {10, 0, 3}, {12, 0, 0}});
  const float step = line.length() / 100;
  glm::vec3 previous = line.EvaluateNonuniform(0);
  for (int i = 1; i < 100; ++i) {
    const glm::vec3 point = line.EvaluateNonuniform(i * step);
    EXPECT_NEAR(glm::length(point - previous), step, step * 0.3f) << i;
    previous = point;
  }
  EXPECT_EQ(line.EvaluateNonuniform(1000), glm::vec3(12, 0, 0));
}

TEST(SpringLerp, DoesNotDependOnTheFrameRate) {
  EXPECT_EQ(Interpolate::SpringLerp(8, 0), 0);
  EXPECT_EQ(Interpolate::SpringLerp(8, 2), Interpolate::SpringLerp(8, 1));
  EXPECT_NEAR(Interpolate::SpringLerp(8, 0.1f), 1 - std::pow(0.992, 100), 1e-5);
  float thirty = 5, sixty = 5;
  for (int i = 0; i < 10; ++i) thirty = Interpolate::SpringLerp(thirty, 9, 8, 0.032f);
  for (int i = 0; i < 20; ++i) sixty = Interpolate::SpringLerp(sixty, 9, 8, 0.016f);
  EXPECT_EQ(thirty, sixty);
  EXPECT_EQ(Interpolate::SpringLerp(glm::vec3(0), glm::vec3(4, 0, 2), 1000, 0.001f), glm::vec3(4, 0, 2));
}

TEST(Interpolate, TurnsYawLast) {
  // Halfway to a yaw of 90°, the direction is north-east.
  const glm::vec3 northEast(std::sqrt(.5f), 0, std::sqrt(.5f)), north(0, 0, 1);
  EXPECT_THAT(Interpolate::Lerp(glm::vec3(0), glm::vec3(0, 90, 0), 0.5f) * north, Near(northEast, 1e-5f));
  EXPECT_THAT(Interpolate::Slerp(glm::vec3(0, 30, 0), glm::vec3(0, 60, 0), 0.5f) * north,
              Near(northEast, 1e-5f));
  EXPECT_THAT(Interpolate::Lerp(glm::quat(1, 0, 0, 0), glm::vec3(0, 90, 0), 0.5f) * north,
              Near(northEast, 1e-5f));
  // If the rotations were in the wrong order, the direction would stay horizontal.
  EXPECT_THAT(Interpolate::Lerp(glm::vec3(0), glm::vec3(90, 90, 0), 1) * north,
              Near(glm::vec3(0, -1, 0), 1e-5f));
}

}  // namespace
}  // namespace framework
