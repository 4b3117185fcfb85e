#pragma once

#include <vector>

namespace engine {

// A value over time: cubic between its keys, constant before the first and after the last one.
class Curve {
 public:
  struct Key {
    float time, value;
    float inSlope = 0, outSlope = 0;
  };

  Curve() = default;
  explicit Curve(std::vector<Key> keys);
  static Curve Linear(float fromTime, float from, float toTime, float to);
  static Curve EaseInOut(float fromTime, float from, float toTime, float to);

  float operator()(float time) const;
  const std::vector<Key>& keys() const { return keys_; }
  float length() const { return keys_.empty() ? 0 : keys_.back().time; }

 private:
  std::vector<Key> keys_;  // sorted by time
};

}  // namespace engine
