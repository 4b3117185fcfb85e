#include <gtest/gtest.h>

#include "framework/maths/angle_utilities.h"
#include "framework/maths/map_math.h"
#include "framework/maths/mathd.h"
#include "framework/maths/point.h"
#include "framework/maths/vector2d.h"
#include "framework/maths/vector3d.h"
#include "framework/maths/vector_extensions.h"

namespace Fwk::Core {
namespace {

TEST(Vector2d, ReadsAsTextWithFifteenSoundDigits) {
  constexpr Vector2d tokyo{35.681236, 139.767125};
  EXPECT_EQ(tokyo.ToString(), "( 35.6812360000000000, 139.7671250000000000 )");
  EXPECT_EQ(tokyo.ToString(5), "( 35.68124, 139.76713 )");
  EXPECT_EQ((Vector2d{0.1 + 0.2, -1.0 / 3}.ToString()), "( 0.3000000000000000, -0.3333333333333330 )");
}

TEST(Vector2d, TakesTheSmallerAndLargerPartByPart) {
  EXPECT_EQ(Vector2d::Min({1, 5}, {3, 2}), (Vector2d{1, 2}));
  EXPECT_EQ(Vector2d::Max({1, 5}, {3, 2}), (Vector2d{3, 5}));
}

TEST(MapMath, MeasuresShortWays) {
  constexpr engine::GeoPoint kTokyo{35.681236, 139.767125};
  constexpr engine::GeoPoint north = kTokyo + engine::GeoPoint{0.001, 0},
                             east = kTokyo + engine::GeoPoint{0, 0.001};
  EXPECT_EQ(MapMath::CalculateDistanceHubeny(kTokyo, kTokyo), 0);
  EXPECT_NEAR(MapMath::CalculateDistanceHubeny(kTokyo, north), 110.95, 0.005);
  EXPECT_NEAR(MapMath::CalculateDistanceHubeny(kTokyo, east), 90.53, 0.005);
  EXPECT_EQ(MapMath::CalculateDistanceHubeny(kTokyo, east), MapMath::CalculateDistanceHubeny(east, kTokyo));
}

TEST(Mathd, CutsDecimalsTowardsZero) {
  EXPECT_EQ(Mathd::Round(1.99, 1), 1.9);
  EXPECT_EQ(Mathd::Round(-1.99, 1), -1.9);
  EXPECT_EQ(Mathd::FloorToInt(-0.5), -1);
}

TEST(Mathd, TurnsTheShorterWay) {
  EXPECT_EQ(Mathd::DeltaAngle(350, 10), 20);
  EXPECT_EQ(Mathd::DeltaAngle(10, 350), -20);
  EXPECT_EQ(Mathd::DeltaAngle(0, 180), 180);
  EXPECT_EQ(Mathd::DeltaAngle(0, -180), 180);
}

TEST(AngleUtilities, BringsAnAngleWithinHalfATurn) {
  const struct {
    float from, to, expected;
  } cases[] = {
      {350.4f, 10, -10}, {10, 350, 370},    {100.7f, 90, 100.7f},  // near enough: unchanged
      {0, 180, 0},       {0, -1000, -1080}, {-725.5f, 0, -6},      // halves go to the even number
      {0.5f, 190, 360},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(AngleUtilities::CorrectAngle(c.from, c.to), c.expected) << c.from << " to " << c.to;
  }
}

TEST(VectorExtensions, ForgivesNothingButTheSmallestStep) {
  EXPECT_TRUE(VectorExtensions::IsZero(0.f));
  EXPECT_TRUE(VectorExtensions::IsZero(std::numeric_limits<float>::denorm_min()));
  EXPECT_FALSE(VectorExtensions::IsZero(1e-30f));
  EXPECT_FALSE(VectorExtensions::IsZero(glm::vec3(0, 0, 1e-30f)));
  EXPECT_FALSE(VectorExtensions::EqualsField(glm::vec2(1, 2), glm::vec2(1, std::nextafter(2.f, 3.f))));
}

TEST(Point, DividesTowardsZero) { EXPECT_EQ((-Point{7, -7} / 2).ToString(), "(-3,3)"); }

}  // namespace
}  // namespace Fwk::Core
