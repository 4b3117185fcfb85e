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
  const auto set = [](const char* zone) {
    ::setenv("TZ", zone, 1);
    ::tzset();
  };
  for (const char* zone : {"Asia/Tokyo", "UTC", "America/New_York"}) {
    SCOPED_TRACE(zone);
    set(zone);
    test();
  }
  if (machines != nullptr) {
    set(before.c_str());
  } else {
    ::unsetenv("TZ");
  }
  ::tzset();
}
