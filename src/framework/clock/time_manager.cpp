/*
 * Converts between Unix time, the device's local time and the game's dates, and keeps the clock
 * running between two replies of the server.
 */
#include "framework/clock/time_manager.h"

#include <ctime>

#include "engine/scene/engine.h"

namespace framework {

DateTime OnPlayersClock(std::int64_t unixTime) {
  const std::time_t time = unixTime;
  std::tm local{};
  tzset();  // the player may have travelled with the game open
  localtime_r(&time, &local);
  return DateTime(std::chrono::seconds(unixTime + local.tm_gmtoff));
}

std::int64_t FromPlayersClock(DateTime dateTime) {
  // gmtime_r only splits the value into fields, without an offset; mktime then reads these as
  // local time.
  const std::time_t time = dateTime.time_since_epoch().count();
  std::tm local{};
  gmtime_r(&time, &local);
  local.tm_isdst = -1;  // the system determines whether summer time applies
  return std::mktime(&local);
}

void TimeManager::SetUnixTimeMillisecond(std::int64_t unixTimeMillisecond) {
  unixTimeMillisecond_ = static_cast<double>(unixTimeMillisecond);
}

std::int32_t TimeManager::GetUnixTime() const {
  return static_cast<std::int32_t>(GetUnixTimeMillisecond() / 1000);
}

std::int64_t TimeManager::GetUnixTimeMillisecond() const {
  return static_cast<std::int64_t>(unixTimeMillisecond_);
}

// Before the clock is set, this is 9:00 on the first day of 1970.
DateTime TimeManager::GetDateTime() const { return UnixTimeToDate(GetUnixTimeMillisecond() / 1000); }

void TimeManager::OnUpdate() {
  // An unset clock must stay 0 for IsValid. The double keeps fractions of a millisecond, which add
  // up over the frames.
  if (unixTimeMillisecond_ > 0) unixTimeMillisecond_ += engine::Engine::Current().clock().delta * 1000.0;
}

}  // namespace framework
