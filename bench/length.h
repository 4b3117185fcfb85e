#pragma once

#include <cstdlib>

// Returns the number of measurements: `few` if the environment has BENCHMARK_MIN_TIME, which shortens the
// benches that use Google Benchmark, too. The tests set it to check only that a bench works.
inline int Length(int all, int few) { return std::getenv("BENCHMARK_MIN_TIME") != nullptr ? few : all; }
