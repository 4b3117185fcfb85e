#pragma once

#include <Eigen/Core>

namespace framework {

// Estimates several values from noisy observations. Two covariances decide how much each step trusts the
// observation: `q` is how much the values may change between two steps, `r` how far an observation may be
// off.
class KalmanFilter {
 public:
  explicit KalmanFilter(int m);

  Eigen::VectorXf x, y;     // the estimate, and the latest observation
  Eigen::MatrixXf f, q, r;  // f predicts the next values; by default, they stay the same
  void Update();

 private:
  Eigen::MatrixXf v_;  // how uncertain the estimate is
};

}  // namespace framework
