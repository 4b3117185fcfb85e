#include "framework/maths/filters.h"

#include <array>
#include <cmath>

namespace Fwk::Core {
namespace {

// Three points that stand for a distribution: its mean, and one to each side.
using Points = std::array<double, 3>;

constexpr double kAlpha2 = double{0.001f} * double{0.001f};  // how close they lie
constexpr double kBeta = 2;
constexpr double kSide = 0.5 / kAlpha2, kMiddle = (kAlpha2 - 1) / kAlpha2;
constexpr Points kMeanWeights = {kMiddle, kSide, kSide};
constexpr Points kVarianceWeights = {kMiddle + 1 - kAlpha2 + kBeta, kSide, kSide};

double Covariance(const Points& a, const Points& b) {
  double sum = 0;
  for (int i = 0; i < 3; ++i) sum += kVarianceWeights[i] * a[i] * b[i];
  return sum;
}

struct Transformed {
  Points points, deviations;
  double mean = 0, variance;

  Transformed(const Points& from, const UKF::Function& function, double noise) {
    for (int i = 0; i < 3; ++i) {
      points[i] = function(from[i]);
      mean += kMeanWeights[i] * points[i];
    }
    for (int i = 0; i < 3; ++i) deviations[i] = points[i] - mean;
    variance = Covariance(deviations, deviations) + noise;
  }
};

}  // namespace

void KalmanFilter::Update() {
  x = f * x;
  m_V = f * m_V * f.Transposed() + m_Q;
  const Matrix gain = m_V * (m_V + m_R).Inverse();
  x = x + gain * (y - x);
  m_V = m_V - gain * m_V;
}

UKF::UKF(double q, double r) : f(std::identity()), h(std::identity()), q_(q * q), r_(r * r) {}

double UKF::Update(double dMesuredValue) {
  const double side = std::sqrt(kAlpha2 * variance_);
  const Transformed moved({x_, x_ + side, x_ - side}, f, q_), observed(moved.points, h, r_);
  const double both = Covariance(moved.deviations, observed.deviations);
  const double gain = both / observed.variance;
  x_ = moved.mean + gain * (dMesuredValue - observed.mean);
  variance_ = moved.variance - gain * both;
  return x_;
}

}  // namespace Fwk::Core
