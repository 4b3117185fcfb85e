/*
 * Follows one signal with an unscented Kalman filter. Update spreads three points around the last
 * estimate, sends them through f and then h, and uses the covariances to decide how far the
 * measurement moves the prediction. The new x and P stay in param for the next call.
 */
#include "framework/filters/ukf.h"

#include <Eigen/Cholesky>
#include <Eigen/LU>
#include <cmath>

namespace framework {

using Eigen::MatrixXd;
using Eigen::VectorXd;

namespace {

constexpr int kStates = 1;
constexpr double kAlpha = .001, kKi = 0, kBeta = 2;  // spread of the points; kBeta 2 suits Gaussian noise
// Gives 0.000001 - 1 = -0.999999, so kStates + kLambda is 0.000001 and c_ is 0.001.
constexpr double kLambda = kAlpha * kAlpha * (kStates + kKi) - kStates;

}  // namespace

UKFParam::UKFParam(double q, double r)
    : f([](const MatrixXd& state) { return state; }),
      h(f),
      P(MatrixXd::Identity(kStates, kStates)),
      Q(q * q * P),
      R(r * r * P),
      x(MatrixXd::Zero(kStates, 1)) {}

UKF::UKF(double q, double r)
    : param(q, r),
      c_(std::sqrt(kStates + kLambda)),
      wm_(VectorXd::Constant(2 * kStates + 1, .5 / (kStates + kLambda))) {
  // The centre weighs -999999 and the two outer points 500000 each, so the weights add up to 1.
  wm_[0] = kLambda / (kStates + kLambda);
  wc_ = wm_;
  wc_[0] += 1 - kAlpha * kAlpha + kBeta;
}

UKF::Transformed UKF::Transform(const UKFParam::Function& function, const MatrixXd& points,
                                const MatrixXd& noise) const {
  Transformed to;
  to.points.resize(points.rows(), points.cols());
  for (int k = 0; k < points.cols(); ++k) to.points.col(k) = function(points.col(k));
  to.mean = to.points * wm_;
  to.deviations = to.points.colwise() - to.mean.col(0);
  to.covariance = to.deviations * wc_.asDiagonal() * to.deviations.transpose() + noise;
  return to;
}

double UKF::Update(double measuredValue) {
  // The Cholesky factor is a square root of P: for P = 4 it is 2, and the points move by 0.002.
  const MatrixXd away = c_ * MatrixXd(param.P.llt().matrixL());
  MatrixXd around = param.x.replicate(1, 2 * kStates + 1);
  around.middleCols(1, kStates) += away;
  around.rightCols(kStates) -= away;

  const Transformed state = Transform(param.f, around, param.Q),
                    measured = Transform(param.h, state.points, param.R);
  // Pairs each point's state with its own measurement, which is why h gets the points that f
  // returned.
  const MatrixXd both = state.deviations * wc_.asDiagonal() * measured.deviations.transpose();
  const MatrixXd gain = both * measured.covariance.inverse();
  param.x = state.mean + gain * (MatrixXd::Constant(1, 1, measuredValue) - measured.mean);
  param.P = state.covariance - gain * both.transpose();
  return param.x(0, 0);
}

}  // namespace framework
