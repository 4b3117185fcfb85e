#pragma once

#include <algorithm>
#include <chrono>
#include <utility>

// How long a loop waits for what may never come. On a busy machine a test is held up for seconds at a time,
// in which nobody could have answered: of each turn, only a moment counts.
class Patience {
 public:
  explicit Patience(std::chrono::seconds limit) : left_(limit) {}

  // Asked once a turn.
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
