#pragma once

#include <chrono>
#include <cstdint>

#include "framework/objects/singleton.h"

namespace framework {

// A date and time. The game's own are Japan's, where it takes place: its days, opening hours and ends of
// events are the same for every player, wherever a device thinks it is.
using DateTime = std::chrono::local_seconds;

// What the player reads and writes is the time of the player's own clock.
DateTime OnPlayersClock(std::int64_t unixTime);
std::int64_t FromPlayersClock(DateTime dateTime);

// The game's clock: the server's time, set by every reply and advanced by the frames in between. All
// schedules of the game go by it. One object of the first scene owns it.
class TimeManager : public SingletonBehaviour<TimeManager> {
 public:
  void SetUnixTimeMillisecond(std::int64_t unixTimeMillisecond);

  // 0 until a reply has set the clock.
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
  static constexpr std::chrono::seconds kAheadOfUtc = std::chrono::hours(9);  // no summer time
  double unixTimeMillisecond_ = 0;
};

}  // namespace framework
