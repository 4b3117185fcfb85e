#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/services/location.h"

namespace framework {

// The bridge to the device's location service. Between Create and Destroy it passes on each call; outside of
// that it does nothing and knows of no fix.
class LocationManager {
 public:
  enum class Status { Stopped, Initializing, Running, Failed };

  static void Create();
  static void Destroy();

  // A fix every so many seconds, at least one.
  static void Start(int minTime, bool background);
  static void Stop();
  static Status GetStatus();
  static engine::Fix GetLocationData();  // time 0: none yet

  // While the app isn't in front, the service can store the fixes for later: one every minTime seconds, for
  // remainTime seconds, where 0 has no end.
  static void SetBackgroundMode(bool isBackground, int minTime, std::int64_t remainTime);
  static std::vector<engine::StoredFix> GetBackgroundDatas(int count);  // the oldest of them
  static void DeleteBackgroundDatasByTime(std::int64_t unixTimeMillisecond, bool deleteMe);
  static void InsertCurrentLocationData();

 private:
  static inline std::shared_ptr<engine::Location> s_Plugin;
};

}  // namespace framework
