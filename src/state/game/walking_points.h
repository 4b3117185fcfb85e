#pragma once

#include <algorithm>
#include <cstdint>

namespace App::Work {

// Walking points, which grow by themselves up to a maximum. Times are seconds of the server's clock.
struct Qmp {
  std::int64_t max = 0;
  std::int64_t qmp = 0, updated = 0;  // as the server last said, and when they were so many
  std::int64_t currentQmp = 0;        // now
  std::int64_t maxAt = 0;             // when they reach the maximum

  // Some replies tell no time: then the old one holds.
  void Set(std::int64_t value, std::int64_t time) {
    qmp = value;
    if (time != 0) updated = time;
  }

  // A reply that tells only how many they are now. They go on growing at the moments of before.
  void SetCurrent(std::int64_t value, std::int64_t now, std::int64_t interval) {
    qmp = value;
    if (now > updated) updated += (now - updated) / interval * interval;
  }

  // So many points come with each interval of seconds; neither may be 0. More than the maximum stays as it
  // is.
  void UpdateCurrentQmp(std::int64_t now, std::int64_t interval, std::int64_t amount) {
    if (qmp >= max) {
      currentQmp = std::max<std::int64_t>(0, qmp);
      maxAt = updated;
      return;
    }
    const std::int64_t steps = std::max<std::int64_t>(0, now - updated) / interval;
    currentQmp = std::clamp<std::int64_t>(qmp + steps * amount, 0, max);
    maxAt = updated + (max - qmp + amount - 1) / amount * interval;
  }
};

}  // namespace App::Work
