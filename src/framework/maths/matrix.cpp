/*
 * Does matrix arithmetic with plain loops over the cells. Each operation that needs matching sizes
 * checks them before it touches a cell, and results are built in new matrices, so the operands
 * stay unchanged. The inverse comes from Gauss-Jordan elimination with row exchanges.
 */
#include "framework/maths/matrix.h"

#include <cmath>
#include <stdexcept>
#include <utility>

namespace Fwk::Core {
namespace {

void Check(bool match) {
  if (!match) throw std::invalid_argument("matrices of sizes that don't match");
}

}  // namespace

Matrix Matrix::Identity(int size) {
  Matrix result(size, size);
  for (int i = 0; i < size; ++i) result(i, i) = 1;
  return result;
}

Matrix Matrix::Transposed() const {
  Matrix result(columns_, rows_);
  for (int i = 0; i < rows_; ++i) {
    for (int j = 0; j < columns_; ++j) result(j, i) = (*this)(i, j);
  }
  return result;
}

Matrix Matrix::Inverse() const {
  Check(rows_ == columns_);
  Matrix left = *this, right = Identity(rows_);
  // Every row operation is applied to both matrices, so once left has become the identity, right
  // is the inverse. The factor is passed by value because the loop may overwrite the cell it was
  // computed from.
  const auto addRow = [&](int to, int from, float factor) {
    for (int j = 0; j < columns_; ++j) {
      left(to, j) += factor * left(from, j);
      right(to, j) += factor * right(from, j);
    }
  };
  for (int i = 0; i < rows_; ++i) {
    int pivot = i;
    // Takes the largest candidate in the column, which avoids a zero pivot where possible and
    // limits rounding errors.
    for (int row = i + 1; row < rows_; ++row) {
      if (std::abs(left(row, i)) > std::abs(left(pivot, i))) pivot = row;
    }
    if (left(pivot, i) == 0) throw std::domain_error("the matrix has no inverse");
    if (pivot != i) {  // exchanged, but for a sign that the next line takes out
      // With 5 in row i and 7 in the pivot row, the steps give 12, then -5, then 7.
      addRow(i, pivot, 1);
      addRow(pivot, i, -1);
      addRow(i, pivot, 1);
    }
    // Scales the row to a pivot of 1 by adding a multiple of itself: for 4 the factor is -0.75,
    // and 4 - 3 = 1.
    addRow(i, i, 1 / left(i, i) - 1);
    for (int row = 0; row < rows_; ++row) {
      if (row != i) addRow(row, i, -left(row, i));
    }
  }
  return right;
}

Matrix operator+(const Matrix& a, const Matrix& b) {
  Check(a.rows_ == b.rows_ && a.columns_ == b.columns_);
  Matrix result = a;
  for (std::size_t i = 0; i < a.cells_.size(); ++i) result.cells_[i] += b.cells_[i];
  return result;
}

Matrix operator-(const Matrix& a, const Matrix& b) {
  Check(a.rows_ == b.rows_ && a.columns_ == b.columns_);
  Matrix result = a;
  for (std::size_t i = 0; i < a.cells_.size(); ++i) result.cells_[i] -= b.cells_[i];
  return result;
}

Matrix operator*(const Matrix& a, const Matrix& b) {
  Check(a.columns_ == b.rows_);
  // Starts with zeros, which the sums below rely on.
  Matrix result(a.rows_, b.columns_);
  for (int i = 0; i < a.rows_; ++i) {
    for (int j = 0; j < b.columns_; ++j) {
      for (int k = 0; k < a.columns_; ++k) result(i, j) += a(i, k) * b(k, j);
    }
  }
  return result;
}

}  // namespace Fwk::Core
