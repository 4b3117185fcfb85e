/*
 * Pins down the conventions of small maths helpers at the values where they are easily mistaken:
 * half turns, halves, negative numbers and the smallest steps of a float. The random pickup is fed
 * with evenly spaced numbers in place of random ones, so its shares can be compared exactly.
 */
#include <gmock/gmock.h>

#include "framework/maths/angle_utilities.h"
#include "framework/maths/map_math.h"
#include "framework/maths/mathd.h"
#include "framework/maths/random_pickup.h"
#include "framework/maths/vector_extensions.h"

namespace framework {
namespace {

TEST(MapMath, MeasuresShortWays) {
  constexpr engine::GeoPoint kTokyo{35.681236, 139.767125};
  constexpr engine::GeoPoint north = kTokyo + engine::GeoPoint{0.001, 0},
                             east = kTokyo + engine::GeoPoint{0, 0.001};
  EXPECT_EQ(MapMath::CalculateDistanceHubeny(kTokyo, kTokyo), 0);
  EXPECT_NEAR(MapMath::CalculateDistanceHubeny(kTokyo, north), 110.95, 0.005);
  // In metres, like the line above. A degree of longitude is shorter here, by about the cosine of
  // the latitude.
  EXPECT_NEAR(MapMath::CalculateDistanceHubeny(kTokyo, east), 90.53, 0.005);
  EXPECT_EQ(MapMath::CalculateDistanceHubeny(kTokyo, east), MapMath::CalculateDistanceHubeny(east, kTokyo));
}

TEST(Mathd, CutsDecimalsTowardsZero) {
  // Ordinary rounding would give 2.
  EXPECT_EQ(Mathd::Round(1.99, 1), 1.9);
  EXPECT_EQ(Mathd::Round(-1.99, 1), -1.9);
}

TEST(Mathd, TurnsTheShorterWay) {
  EXPECT_EQ(Mathd::DeltaAngle(350, 10), 20);
  EXPECT_EQ(Mathd::DeltaAngle(10, 350), -20);
  EXPECT_EQ(Mathd::DeltaAngle(0, 180), 180);
  // Results lie above -180 and reach up to 180, so a half turn is positive whichever way it was
  // given.
  EXPECT_EQ(Mathd::DeltaAngle(0, -180), 180);
}

TEST(AngleUtilities, BringsAnAngleWithinHalfATurn) {
  // An angle more than 180 from the target is rounded to whole degrees and moved by full turns:
  // 350.4 becomes 350 - 360 = -10. An angle within reach, even at exactly 180, comes back without
  // rounding.
  const struct {
    float from, to, expected;
  } cases[] = {
      {350.4f, 10, -10}, {10, 350, 370},    {100.7f, 90, 100.7f},  // 100.7 is already close enough to 90
      {0, 180, 0},       {0, -1000, -1080}, {-725.5f, 0, -6},      // halves are rounded to even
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
  // Equality is exact: even the next float after 2 differs.
  EXPECT_FALSE(VectorExtensions::EqualsField(glm::vec2(1, 2), glm::vec2(1, std::nextafter(2.f, 3.f))));
}

TEST(RandomPickup, TakesEachIndexForItsShareOfAllDraws) {
  using RandomPickup::GetRandomIndex;
  constexpr double kRates[] = {1, 0, 2, 1};
  // The fifth cell catches the result 4, which would mean that nothing was drawn.
  int drawn[5] = {};
  // The rates add up to 4, so i / 400 lands at i / 100 on their running sum. At i = 100 this is
  // exactly 1, the end of the first share, and index 2 must be taken, as index 1 has no share.
  for (int i = 0; i < 400; ++i) ++drawn[GetRandomIndex(kRates, i / 400.)];
  EXPECT_THAT(drawn, testing::ElementsAre(100, 0, 200, 100, 0));
  constexpr double kNothing[] = {0, 0};
  EXPECT_EQ(GetRandomIndex(kNothing, 0), 2);
}

}  // namespace
}  // namespace framework
