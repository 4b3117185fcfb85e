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

}  // namespace
