#pragma once

#include <Eigen/Core>
#include <functional>

namespace framework {

// What an UKF goes by. With functions of its own it follows a signal that moves by itself, or is only seen
// through something else.
struct UKFParam {
  using Function = std::function<Eigen::MatrixXd(const Eigen::MatrixXd&)>;

  // The noise of the signal itself from step to step, and of its measurement, as standard deviations.
  UKFParam(double q, double r);

  Function f, h;         // the next state, and what is measured of a state: the same, at first
  Eigen::MatrixXd P;     // how uncertain the state is
  Eigen::MatrixXd Q, R;  // both kinds of noise, squared
  Eigen::MatrixXd x;     // the state
};

// An unscented Kalman filter for one signal: it sends a few points around its estimate through the functions
// and takes their weighted mean, so that these needn't be linear.
class UKF {
 public:
  UKF(double q, double r);

  // The new estimate.
  double Update(double measuredValue);

  UKFParam param;

 private:
  struct Transformed {
    Eigen::MatrixXd mean, points, covariance, deviations;
  };
  Transformed Transform(const UKFParam::Function& function, const Eigen::MatrixXd& points,
                        const Eigen::MatrixXd& noise) const;

  double c_;                 // how far the points lie from the estimate
  Eigen::VectorXd wm_, wc_;  // weights for the mean and for the covariance
};

}  // namespace framework
