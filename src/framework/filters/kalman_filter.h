#pragma once

#include <Eigen/Core>

namespace framework {

// Estimates several values at once from observations that tremble. How much each step trusts the observation
// comes from the noise of both: `q` is how much the values themselves may have changed since the last step,
// `r` how far an observation is off, as squares.
class KalmanFilter {
 public:
  explicit KalmanFilter(int m);

  Eigen::VectorXf x, y;     // the estimate, and what was observed last
  Eigen::MatrixXf f, q, r;  // what a step makes of the values by itself: nothing, at first
  void Update();

 private:
  Eigen::MatrixXf v_;  // how uncertain the estimate is
};

}  // namespace framework
