#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/render/volume.h"
#include "engine/scene/maths.h"

using namespace engine;

namespace {

TEST(Volume, RaysEnterItBySideAndEnds) {
  Engine engine;
  struct Case {
    const char* what;
    float radius, height;
    Ray ray;
    std::optional<float> distance;
  };
  const glm::vec3 north(0, 0, 1), down(0, -1, 0);
  const Case cases[] = {
      {"ahead", 2, 6, {{0, 0, -10}, north}, 8},
      {"behind", 2, 6, {{0, 0, 10}, north}, {}},
      {"beside it", 2, 6, {{2.1f, 0, -10}, north}, {}},
      {"from inside", 2, 6, {{0, 0, 1}, north}, {}},
      {"its upper corner, as seen from the side", 2, 6, {{1.9f, 2.9f, -10}, north}, 10 - std::sqrt(.39f)},
      {"over its end", 2, 6, {{0, 3.1f, -10}, north}, {}},
      {"from above", 2, 6, {{1.9f, 10, 0}, down}, 7},
      {"past its side", 2, 6, {{2.1f, 10, 0}, down}, {}},
      {"aslant, through its end", 2, 6, {{0, 13, -10}, glm::normalize(down + north)}, std::sqrt(200.f)},
      {"aslant, over its end and past it", 2, 6, {{0, 17, -10}, glm::normalize(down + north)}, {}},
  };
  for (const Case& c : cases) {
    Volume& volume = Object::Create("volume").Add<Volume>(c.radius, c.height);
    const auto distance = volume.Enter(c.ray);
    ASSERT_EQ(distance.has_value(), c.distance.has_value()) << c.what;
    if (!distance) continue;
    EXPECT_NEAR(*distance, *c.distance, 1e-3f) << c.what;
  }
}

TEST(Volume, GrowsAndTurnsWithItsObject) {
  Engine engine;
  Volume& volume = Object::Create("volume").Add<Volume>(1.f, 6.f);
  volume.object().SetLocalScale({2, 2, 2});
  volume.object().SetLocalRotation(FromEuler({90, 0, 0}));  // the volume lies along z
  const auto distance = volume.Enter({{0, 0, -20}, {0, 0, 1}});
  ASSERT_TRUE(distance);
  EXPECT_NEAR(*distance, 14, 1e-3f);
}

TEST(CastRay, FindsTheNearestThatIsOnAndInReach) {
  Engine engine;
  const Ray north{{0, 0, 0}, {0, 0, 1}};
  const auto make = [](float z, int layer) -> Volume& {
    Object& object = Object::Create("volume");
    object.SetLocalPosition({0, 0, z});
    object.SetLayer(layer);
    return object.Add<Volume>(1.f, 2.f);
  };
  Volume &far = make(20, 0), &near = make(10, 1);
  ASSERT_TRUE(CastRay(north));
  EXPECT_EQ(CastRay(north)->volume, &near);
  EXPECT_NEAR(CastRay(north)->point.z, 9, 1e-4f);
  EXPECT_EQ(CastRay(north, 100, 1)->volume, &far) << "by layer";
  EXPECT_FALSE(CastRay(north, 8));
  near.SetEnabled(false);
  EXPECT_EQ(CastRay(north)->volume, &far);
  DestroyNow(far.object());
  EXPECT_FALSE(CastRay(north));
}

}  // namespace
