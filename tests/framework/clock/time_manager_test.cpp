#include "framework/clock/time_manager.h"

#include <gtest/gtest.h>

#include "engine/scene/engine.h"
#include "tests/support/zones.h"

namespace {

using framework::TimeManager;
using namespace std::chrono_literals;

struct TimeManagerTest : testing::Test {
  engine::Engine engine;
  TimeManager& clock = engine::Object::Create("clock").Add<TimeManager>();
};

TEST_F(TimeManagerTest, StandsStillUntilTheServerSetsIt) {
  engine.Step(1);
  EXPECT_FALSE(clock.IsValid());
  EXPECT_EQ(clock.GetUnixTime(), 0);
  clock.SetUnixTimeMillisecond(1'700'000'000'123);
  EXPECT_TRUE(clock.IsValid());
  EXPECT_EQ(clock.GetUnixTime(), 1'700'000'000);
  engine.Step(0.5f);
  engine.Step(0.5f);
  EXPECT_EQ(clock.GetUnixTimeMillisecond(), 1'700'000'001'123);
}

TEST_F(TimeManagerTest, KeepsJapansDaysWhereverTheMachineStands) {
  InEachZone([&] {
    const auto epoch = std::chrono::local_days(std::chrono::year(1970) / 1 / 1);
    clock.SetUnixTimeMillisecond(86'400'999);
    EXPECT_EQ(clock.GetDateTime(), epoch + 33h);
    EXPECT_EQ(TimeManager::DateToUnixTime(epoch + 33h), 86'400);
  });
}

TEST_F(TimeManagerTest, ThePlayerReadsAndWritesTheOwnTime) {
  const auto evening = std::chrono::local_days(std::chrono::year(2026) / 7 / 1) + 20h + 30min;
  InEachZone([&] {
    const std::string zone = std::getenv("TZ");
    const auto ahead = zone == "Asia/Tokyo" ? 9h : zone == "UTC" ? 0h : -4h;  // -4: New York in summer
    const std::int64_t time = framework::FromPlayersClock(evening);
    EXPECT_EQ(time, std::chrono::seconds(evening.time_since_epoch() - ahead).count());
    EXPECT_EQ(framework::OnPlayersClock(time), evening);
  });
}

}  // namespace
