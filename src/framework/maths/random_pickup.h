#pragma once

#include <cstddef>
#include <span>

namespace framework::RandomPickup {

// Picks an index at random, with probabilities in proportion to `rates`. `draw` is a random number from 0 to
// below 1. Returns the number of rates if all rates are 0.
std::size_t GetRandomIndex(std::span<const double> rates, double draw);

}  // namespace framework::RandomPickup
