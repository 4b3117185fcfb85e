#pragma once

#include <Eigen/Core>
#include <functional>

namespace framework {

// The model and the state of an unscented Kalman filter (UKF). With functions other than the default ones,
// the filter can follow a signal that changes by a known rule, or one that is measured only indirectly.
struct UKFParam {
  using Function = std::function<Eigen::MatrixXd(const Eigen::MatrixXd&)>;

  // Takes two standard deviations: `q` for the signal's own change from step to step, `r` for its
  // measurement.
  UKFParam(double q, double r);

  Function f, h;         // f: next state; h: its expected measurement; default: the state itself
  Eigen::MatrixXd P;     // how uncertain the state is
  Eigen::MatrixXd Q, R;  // squares of q and r
  Eigen::MatrixXd x;     // the state
};

// An unscented Kalman filter for one signal. It passes a few points around its estimate through the model's
// functions and takes their weighted mean, so the functions needn't be linear.
class UKF {
 public:
  UKF(double q, double r);

  // Returns the new estimate.
  double Update(double measuredValue);

  UKFParam param;

 private:
  struct Transformed {
    Eigen::MatrixXd mean, points, covariance, deviations;
  };
  Transformed Transform(const UKFParam::Function& function, const Eigen::MatrixXd& points,
                        const Eigen::MatrixXd& noise) const;

  double c_;                 // distance of the points from the estimate, in standard deviations
  Eigen::VectorXd wm_, wc_;  // weights for the mean and for the covariance
};

}  // namespace framework
