/*
 * Compares the filters and matrix algebra with results worked out by hand, and the random pickup
 * with the frequencies its rates call for. A KalmanFilter is used in a fixed rhythm: f is set
 * once, a measurement goes into y before Update(), and the estimate is read from x afterwards. The
 * UKF takes its measurement as an argument and returns the estimate.
 */
#include "framework/maths/filters.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "framework/maths/random_pickup.h"

namespace Fwk::Core {
namespace {

TEST(KalmanFilter, FollowsAMovingPoint) {
  KalmanFilter filter(2);  // a place and its speed
  // Adds the speed to the place in each step. Without it the estimate would trail behind the
  // point.
  filter.f(0, 1) = 1;
  for (int i = 1; i <= 50; ++i) {
    filter.y(0, 0) = 3.f * i;
    filter.y(1, 0) = 3;
    filter.Update();
  }
  EXPECT_NEAR(filter.x(0, 0), 150, 0.01);
  EXPECT_NEAR(filter.x(1, 0), 3, 0.01);
}

TEST(KalmanFilter, TrustsNeitherSideAlone) {
  KalmanFilter filter(1);
  filter.y(0, 0) = 10;
  filter.Update();
  EXPECT_FLOAT_EQ(filter.x(0, 0), 5);  // both are as uncertain
  // What is left of the uncertainty, 0.5, grows by 1 to 1.5, so the gain is 1.5 / 2.5 = 0.6 and 5
  // + 0.6 * 5 = 8.
  filter.Update();
  EXPECT_FLOAT_EQ(filter.x(0, 0), 8);
}

TEST(Matrix, HasAnInverse) {
  Matrix a(3, 3);
  // The zero in the first cell can't be a divisor, so the inversion has to exchange rows.
  const std::array<std::array<float, 3>, 3> cells = {{{0, 2, 1}, {1, 0, 0}, {3, 0, 1}}};
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) a(i, j) = cells[i][j];
  }
  const Matrix product = a * a.Inverse();
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) EXPECT_NEAR(product(i, j), i == j, 1e-6);
  }
  EXPECT_THROW(Matrix(2, 2).Inverse(), std::domain_error);
  EXPECT_THROW(a * Matrix(2, 1), std::invalid_argument);
}

TEST(UKF, MovesTowardsWhatItMeasures) {
  UKF filter(0.05, 0.3);
  // The first estimate is as uncertain as 1, the measurement as 0.3².
  EXPECT_NEAR(filter.Update(2), 2 / 1.09, 1e-6);
  for (int i = 0; i < 100; ++i) filter.Update(2);
  EXPECT_NEAR(filter.Update(2), 2, 1e-3);
}

TEST(RandomPickup, DrawsByRate) {
  const std::array<int, 3> middle = {0, 5, 0};
  const std::array<int, 2> none = {0, 0};
  const std::array<int, 2> quarters = {1, 3};
  int second = 0;
  for (int i = 0; i < 4000; ++i) {
    EXPECT_EQ(RandomPickup::GetRandomIndex(middle), 1);
    second += RandomPickup::GetRandomIndex(quarters);
  }
  EXPECT_NEAR(second, 3000, 200);  // more than seven standard deviations
  // Without a rate above zero the result is the size, one past the last index.
  EXPECT_EQ(RandomPickup::GetRandomIndex(none), 2);
  EXPECT_EQ(RandomPickupF::GetRandomIndex(std::array<float, 2>{0, 0.5f}), 1);
}

}  // namespace
}  // namespace Fwk::Core
