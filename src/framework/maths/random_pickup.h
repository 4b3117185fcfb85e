#pragma once

#include <cstddef>
#include <span>

namespace framework::RandomPickup {

// Chooses by weights: the first index up to which the rates sum to more than that share of their total, from
// 0 to below 1. It is the number of rates where none of them counts.
std::size_t GetRandomIndex(std::span<const double> rates, double draw);

}  // namespace framework::RandomPickup
