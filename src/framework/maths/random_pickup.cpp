#include "framework/maths/random_pickup.h"

#include <numeric>
#include <random>

namespace Fwk::Core {
namespace {

template <class Rate>
int IndexAt(Rate drawn, std::span<const Rate> rates) {
  Rate sum = 0;
  int index = 0;
  for (const Rate rate : rates) {
    sum += rate;
    if (drawn < sum) break;
    ++index;
  }
  return index;
}

std::mt19937& Generator() {
  static std::mt19937 generator{std::random_device()()};
  return generator;
}

}  // namespace

int RandomPickup::GetRandomIndex(std::span<const int> rates) {
  const int total = std::accumulate(rates.begin(), rates.end(), 0);
  return IndexAt(total > 0 ? std::uniform_int_distribution(0, total - 1)(Generator()) : 0, rates);
}

int RandomPickupF::GetRandomIndex(std::span<const float> rates) {
  const float total = std::accumulate(rates.begin(), rates.end(), 0.f);
  return IndexAt(total > 0 ? std::uniform_real_distribution(0.f, total)(Generator()) : 0, rates);
}

}  // namespace Fwk::Core
