#pragma once

#include <vector>

namespace Fwk::Core {

// A dense matrix of a few cells, whose size is known at run time only.
class Matrix {
 public:
  Matrix(int rows, int columns) : rows_(rows), columns_(columns), cells_(rows * columns) {}
  static Matrix Identity(int size);

  float& operator()(int row, int column) { return cells_[row * columns_ + column]; }
  float operator()(int row, int column) const { return cells_[row * columns_ + column]; }

  Matrix Transposed() const;
  // Throws std::domain_error when there is none.
  Matrix Inverse() const;

  // Throw std::invalid_argument for sizes that don't match.
  friend Matrix operator+(const Matrix& a, const Matrix& b);
  friend Matrix operator-(const Matrix& a, const Matrix& b);
  friend Matrix operator*(const Matrix& a, const Matrix& b);

 private:
  int rows_, columns_;
  std::vector<float> cells_;  // row after row
};

}  // namespace Fwk::Core
