#pragma once

#include <chrono>
#include <cstdint>

#include "framework/objects/singleton.h"

namespace framework {

// A date and time without a time zone. The game's dates are in Japanese time, because it takes place there:
// days, opening hours and ends of events are the same for every player, regardless of the device's time zone.
using DateTime = std::chrono::local_seconds;

// Convert between Unix time and the local time of the device, in which the player reads and enters times.
DateTime OnPlayersClock(std::int64_t unixTime);
std::int64_t FromPlayersClock(DateTime dateTime);

// The game's clock: the server's time, set by every reply and advanced by each frame in between. All
// schedules of the game use it. One object of the first scene owns it.
class TimeManager : public SingletonBehaviour<TimeManager> {
 public:
  void SetUnixTimeMillisecond(std::int64_t unixTimeMillisecond);

  // Returns 0 until a reply of the server has set the clock.
  std::int32_t GetUnixTime() const;  // seconds
  std::int64_t GetUnixTimeMillisecond() const;
  DateTime GetDateTime() const;
  bool IsValid() const { return unixTimeMillisecond_ != 0; }

  static constexpr DateTime UnixTimeToDate(std::int64_t unixTime) {
    return DateTime(std::chrono::seconds(unixTime) + kAheadOfUtc);
  }
  static constexpr std::int64_t DateToUnixTime(DateTime dateTime) {
    return (dateTime.time_since_epoch() - kAheadOfUtc).count();
  }

  void OnUpdate() override;

 private:
  static constexpr std::chrono::seconds kAheadOfUtc = std::chrono::hours(9);  // Japan has no summer time
  double unixTimeMillisecond_ = 0;
};

}  // namespace framework
