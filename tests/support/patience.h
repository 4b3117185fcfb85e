#pragma once

#include <algorithm>
#include <chrono>
#include <utility>

// A timeout for waiting loops. On a busy machine, a test may be suspended for seconds in which no answer
// could arrive. Therefore only a short part of each iteration counts.
class Patience {
 public:
#ifdef WALKMAP_SANITIZED
  static constexpr int kSeconds = 240;  // with sanitizers, everything takes several times as long
#else
  static constexpr int kSeconds = 60;
#endif
  explicit Patience(std::chrono::seconds limit = std::chrono::seconds(kSeconds)) : left_(limit) {}

  // Call this once in each iteration.
  bool isOver() {
    constexpr Clock::duration kMoment = std::chrono::milliseconds(50);
    const Clock::time_point now = Clock::now();
    left_ -= std::min(now - std::exchange(last_, now), kMoment);
    return left_ < Clock::duration::zero();
  }

 private:
  using Clock = std::chrono::steady_clock;
  Clock::duration left_;
  Clock::time_point last_ = Clock::now();
};
