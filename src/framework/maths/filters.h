#pragma once

#include <functional>

#include "framework/maths/matrix.h"

namespace Fwk::Core {

// Smooths noisy observations of a state of m numbers. Set y, call Update, read x.
class KalmanFilter {
 public:
  explicit KalmanFilter(int m)
      : x(m, 1),
        y(m, 1),
        f(Matrix::Identity(m)),
        m_V(m, m),
        m_Q(Matrix::Identity(m)),
        m_R(Matrix::Identity(m)) {}

  void Update();

  Matrix x;  // the estimate, m × 1
  Matrix y;  // the latest observation, m × 1
  Matrix f;  // how the state moves on by itself, m × m

 private:
  Matrix m_V, m_Q, m_R;  // uncertainty of the estimate, noise of the movement and of the observation
};

// An unscented Kalman filter for one number, whose movement and observation may be any functions.
class UKF {
 public:
  using Function = std::function<double(double)>;

  // The noise of the movement and of the measurement, as standard deviations.
  explicit UKF(double q = 0.05, double r = 0.3);

  // The new estimate.
  double Update(double dMesuredValue);

  Function f, h;  // movement and observation; the number itself unless set

 private:
  double q_, r_, x_ = 0, variance_ = 1;
};

}  // namespace Fwk::Core
