/*
 * Predicts the next state, then corrects it towards y, which the caller sets before each Update.
 */
#include "framework/filters/kalman_filter.h"

#include <Eigen/LU>

namespace framework {

using Eigen::MatrixXf;
using Eigen::VectorXf;

KalmanFilter::KalmanFilter(int m)
    : x(VectorXf::Zero(m)),
      y(VectorXf::Zero(m)),
      f(MatrixXf::Identity(m, m)),
      q(MatrixXf::Identity(m, m)),
      r(MatrixXf::Identity(m, m)),
      v_(MatrixXf::Zero(m, m)) {}

void KalmanFilter::Update() {
  x = f * x;
  v_ = f * v_ * f.transpose() + q;
  // With the defaults, the first gain is 1 / (1 + 1) = 0.5, the second 1.5 / 2.5 = 0.6.
  const MatrixXf gain = v_ * (v_ + r).inverse();
  x += gain * (y - x);
  v_ -= gain * v_;
}

}  // namespace framework
