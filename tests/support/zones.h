#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <string>

// Runs a test that depends on days with the machine in different time zones. The game's days are those of
// Japan.
inline void InEachZone(const auto& test) {
  const char* machines = std::getenv("TZ");
  const std::string before = machines != nullptr ? machines : "";
  for (const char* zone : {"Asia/Tokyo", "UTC", "America/New_York"}) {
    SCOPED_TRACE(zone);
    ::setenv("TZ", zone, 1);  // the game notices by itself, as the player may travel while it is open
    test();
  }
  if (machines != nullptr) {
    ::setenv("TZ", before.c_str(), 1);
  } else {
    ::unsetenv("TZ");
  }
  ::tzset();
}
