#pragma once

#include <cstdlib>

// How many to measure: `few` where the environment has BENCHMARK_MIN_TIME, by which the benches of the other
// kind are shortened, too. Then nobody wants figures, only to see that the bench works.
inline int Length(int all, int few) { return std::getenv("BENCHMARK_MIN_TIME") != nullptr ? few : all; }
