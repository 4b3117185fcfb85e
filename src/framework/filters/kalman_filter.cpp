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
      m_V(MatrixXf::Zero(m, m)) {}

void KalmanFilter::Update() {
  x = f * x;
  m_V = f * m_V * f.transpose() + q;
  const MatrixXf gain = m_V * (m_V + r).inverse();
  x += gain * (y - x);
  m_V -= gain * m_V;
}

}  // namespace framework
