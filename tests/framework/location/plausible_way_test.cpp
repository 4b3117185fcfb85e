#include "framework/location/plausible_way.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <random>

#include "framework/maths/map_math.h"

namespace framework {
namespace {

constexpr engine::GeoPoint kStart{35.68, 139.77};
constexpr double kJitter = 10, kDegree = 111'000;  // metres

// Returns how far the followed place has ever been from the start, in a minute with a position a second.
double FarthestWhile(const std::function<double(int second)>& metresNorth) {
  PlausibleWay way(kStart);
  double farthest = 0;
  for (int second = 1; second <= 60; ++second) {
    way.Hear({kStart + engine::GeoPoint{metresNorth(second) / kDegree, 0}, 1, kJitter});
    if (const auto step = way.Next(second))
      farthest = std::max(farthest, MapMath::CalculateDistanceHubeny(kStart, step->place));
  }
  return farthest;
}

// Otherwise the figure would wander about, and paint blocks that nobody has passed.
TEST(PlausibleWay, WhoStandsStillStays) {
  EXPECT_LT(FarthestWhile([](int second) { return second % 2 * .9 * kJitter; }), .1);
  for (const double leap : {50., 80., 300.}) {
    for (const int seconds : {2, 8, 14}) {
      const auto leaps = [=](int second) { return second >= 30 && second < 30 + seconds ? leap : 0.; };
      EXPECT_LT(FarthestWhile(leaps), .1) << leap << " m for " << seconds << " s";
    }
  }
  EXPECT_GT(FarthestWhile([](int second) { return second >= 30 ? 80 : 0; }), 60) << "it was no error";
  std::minstd_rand random;
  std::normal_distribution<double> error(0, kJitter);
  EXPECT_LT(FarthestWhile([&](int second) { return error(random) + (second >= 40 && second < 50 ? 90 : 0); }),
            40)
      << "while the positions tremble";
}

// The ride may have begun before the first position, and many receivers report only every few seconds.
TEST(PlausibleWay, WhoRidesIsFollowedSoon) {
  for (const double speed : {12., 25., 70.}) {
    for (int interval = 1; interval <= 5; ++interval) {
      PlausibleWay way(kStart);
      int followed = 0, longest = 0;
      for (int second = interval; second <= 60; second += interval) {
        way.Hear({kStart + engine::GeoPoint{speed * second / kDegree, 0}, interval, kJitter});
        if (!way.Next(second)) continue;
        longest = std::max(longest, second - followed);
        followed = second;
      }
      EXPECT_LE(longest, 3 * interval + 2) << speed << " m/s, a position every " << interval << " s";
      EXPECT_EQ(followed, 60 / interval * interval);
    }
  }
}

}  // namespace
}  // namespace framework
