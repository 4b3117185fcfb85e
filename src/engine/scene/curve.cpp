#include "engine/scene/curve.h"

#include <algorithm>

namespace engine {

Curve::Curve(std::vector<Key> keys) : keys_(std::move(keys)) {
  std::ranges::stable_sort(keys_, {}, &Key::time);
}

Curve Curve::Linear(float fromTime, float from, float toTime, float to) {
  const float slope = toTime == fromTime ? 0 : (to - from) / (toTime - fromTime);
  return Curve({{fromTime, from, 0, slope}, {toTime, to, slope, 0}});
}

Curve Curve::EaseInOut(float fromTime, float from, float toTime, float to) {
  return Curve({{fromTime, from}, {toTime, to}});
}

float Curve::operator()(float time) const {
  if (keys_.empty()) return 0;
  const auto next = std::ranges::upper_bound(keys_, time, {}, &Key::time);
  if (next == keys_.begin()) return next->value;
  const Key& a = *(next - 1);
  if (next == keys_.end()) return a.value;
  const Key& b = *next;
  const float span = b.time - a.time;
  const float t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outSlope +
         (3 * t2 - 2 * t3) * b.value + (t3 - t2) * span * b.inSlope;
}

}  // namespace engine
