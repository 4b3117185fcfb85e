#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <thread>

#include "framework/connection/connection_manager.h"
#include "framework/http/curl_plugin.h"
#include "tests/support/patience.h"

// A connection manager with the real HTTP client. Its frames follow the real time.
struct LiveConnection {
  LiveConnection() {
    framework::Client::Use(std::make_unique<framework::CurlPlugin>());
    engine.Step(0);
  }
  void RunUntil(const std::function<bool()>& done, Patience patience = Patience()) {
    using Clock = std::chrono::steady_clock;
    for (auto last = Clock::now(); !done(); std::this_thread::sleep_for(std::chrono::microseconds(50))) {
      const auto now = Clock::now();
      ASSERT_FALSE(patience.isOver());
      engine.Step(std::chrono::duration<float>(now - std::exchange(last, now)).count());
    }
  }

  engine::Engine engine;
  framework::ConnectionManager& manager =
      engine::Object::Create("connection").Add<framework::ConnectionManager>();
};
