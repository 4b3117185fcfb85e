#include <gtest/gtest.h>

#include <Eigen/LU>
#include <cmath>

#include "framework/filters/kalman_filter.h"
#include "framework/filters/ukf.h"

using namespace framework;

namespace {

// Returns noise between -1 and 1, the same in every run.
double Tremble(int step) { return std::sin(step * 12.9898) * std::cos(step * 78.233); }

TEST(KalmanFilter, ComesToWhatIsObserved) {
  KalmanFilter filter(1);
  filter.y[0] = 10;
  filter.Update();
  EXPECT_FLOAT_EQ(filter.x[0], 5) << "at first both are trusted alike";
  for (int step = 0; step < 20; ++step) filter.Update();
  EXPECT_NEAR(filter.x[0], 10, 1e-4f);
}

// An object moves at a constant pace, but only noisy positions are known.
TEST(KalmanFilter, FindsThePaceBehindPlaces) {
  KalmanFilter filter(2);
  filter.f << 1, 1, 0, 1;
  filter.q *= 1e-4f;
  filter.r << 1, 0, 0, 1e9f;  // a huge error for the pace, which is never measured
  for (int step = 1; step <= 200; ++step) {
    filter.y << static_cast<float>(1.4 * step + Tremble(step)), 0;
    filter.Update();
  }
  EXPECT_NEAR(filter.x[0], 280, .5f);
  EXPECT_NEAR(filter.x[1], 1.4f, .05f);
}

TEST(UKF, CalmsASignalAndFollowsIt) {
  UKF filter(.1, 1);
  EXPECT_NEAR(filter.Update(10), 5, 1e-3) << "at first both are trusted alike";
  double farthest = 0;
  for (int step = 0; step < 400; ++step) {
    const double estimate = filter.Update(90 + 5 * Tremble(step));
    if (step > 100) farthest = std::max(farthest, std::abs(estimate - 90));
  }
  EXPECT_LT(farthest, 1.5);
}

// Only the square of the signal can be observed.
TEST(UKF, SeesThroughAFunction) {
  UKF filter(.01, .5);
  filter.param.x(0, 0) = 2;
  filter.param.h = [](const Eigen::MatrixXd& state) { return Eigen::MatrixXd(state.cwiseProduct(state)); };
  for (int step = 0; step < 300; ++step) filter.Update(9 + .3 * Tremble(step));
  EXPECT_NEAR(filter.param.x(0, 0), 3, .05);
}

}  // namespace
