/*
 * Walks the running sum until it exceeds the scaled draw: rates 1 and 3 with draw 0.5 give 2, so
 * index 1.
 */
#include "framework/maths/random_pickup.h"

#include <numeric>

namespace framework::RandomPickup {

std::size_t GetRandomIndex(std::span<const double> rates, double draw) {
  const double drawn = std::accumulate(rates.begin(), rates.end(), 0.) * draw;
  double sum = 0;
  std::size_t index = 0;
  while (index < rates.size() && drawn >= (sum += rates[index])) ++index;
  return index;
}

}  // namespace framework::RandomPickup
