#include "field/entities/works/spot_work.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "engine/scene/engine.h"
#include "framework/clock/time_manager.h"
#include "network/records/spots.h"
#include "state/game/session/spot_attributes.h"
#include "tests/field/entities/works/milliseconds.h"
#include "tests/support/zones.h"

namespace field {

namespace {

using framework::TimeManager;
using Record = network::records::SpotsResponse;
using enum SpotState;

constexpr std::int64_t kMidnight = 1'799'938'800'000;  // midnight in Tokyo, in milliseconds

// Returns a time in milliseconds. Day 0 begins at kMidnight.
constexpr std::int64_t At(int day, int hour, int minute, int second = 0) {
  return kMidnight + day * kDay + hour * kHour + minute * kMinute + second * 1000;
}
constexpr engine::GeoPoint kMiddle{35, 139};  // the game centre

std::string Text(std::int64_t time) { return time < 0 ? "-1" : std::to_string(time); }

struct Spots : testing::Test {
  Spots() {
    work.location = kMiddle;
    work.isActive = work.isVisible = true;
    work.onUpdateState.Add([this](const auto&, SpotState) { ++news; });
  }

  // Returns how often the spot reports a change within two updates.
  int NewsFor(const SpotWork::Player& player) {
    news = 0;
    work.Update(player, attributes);
    work.Update(player, attributes);
    return news;
  }

  // Ends the period of an attribute.
  void EndAttribute(int id) {
    network::records::SpotAttribute attribute;
    attribute.attributeId = id;
    attribute.availablePeriodEndTime = Text(At(0, 0, 0));
    attributes.Update(attribute);
  }

  engine::Engine engine;
  TimeManager& clock = engine::Object::Create("clock").Add<TimeManager>();
  state::SpotAttributes attributes;
  SpotWork work;
  int news = 0;
};

TEST_F(Spots, OpenAndCloseOnTime) {
  struct Case {
    const char* what;
    int opens, closes;  // minutes of the day
    std::int64_t begins, ends, checkedIn, now;
    SpotState state;
    std::int64_t next;  // when the state changes next; -1: never
  };
  constexpr int kTen = 600, kSix = 1080, kNight = 1320, kTwo = 120;
  const Case cases[] = {
      {"always open", -1, -1, -1, -1, -1, At(0, 12, 0), Active, -1},
      {"half a window is none", kTen, -1, -1, -1, -1, At(0, 3, 0), Active, -1},
      {"before opening", kTen, kSix, -1, -1, -1, At(0, 9, 59, 59), Deactive, At(0, 10, 0)},
      {"at noon", kTen, kSix, -1, -1, -1, At(0, 12, 0), Active, At(0, 18, 0)},
      {"the last minute is open", kTen, kSix, -1, -1, -1, At(0, 18, 0, 59), Active, At(0, 18, 0)},
      {"closed until tomorrow", kTen, kSix, -1, -1, -1, At(0, 18, 1), Deactive, At(1, 10, 0)},
      {"open at night", kNight, kTwo, -1, -1, -1, At(0, 23, 0), Active, At(1, 2, 0)},
      {"after midnight", kNight, kTwo, -1, -1, -1, At(0, 1, 0), Active, At(0, 2, 0)},
      {"a night spot by day", kNight, kTwo, -1, -1, -1, At(0, 12, 0), Deactive, At(0, 22, 0)},
      {"period to come", kTen, kSix, At(1, 8, 0), At(2, 0, 0), -1, At(0, 12, 0), Before, At(1, 10, 0)},
      {"begins within hours", kTen, kSix, At(1, 12, 0), -1, -1, At(0, 12, 0), Before, At(1, 12, 0)},
      {"begins at night", kNight, kTwo, At(1, 1, 0), -1, -1, At(0, 12, 0), Before, At(1, 1, 0)},
      {"begins in two days", -1, -1, At(2, 12, 0), -1, -1, At(0, 12, 0), Before, At(2, 12, 0)},
      {"first moment", -1, -1, At(0, 12, 0), At(1, 0, 0), -1, At(0, 12, 0), Active, At(1, 0, 0)},
      {"last moment", -1, -1, -1, At(0, 12, 0), -1, At(0, 12, 0), Active, At(0, 12, 0)},
      {"over", kTen, kSix, -1, At(0, 12, 0), -1, At(0, 12, 1), After, -1},
      {"ends before it begins", -1, -1, At(2, 0, 0), At(1, 0, 0), -1, At(0, 12, 0), After, -1},
      {"stamped today", -1, -1, -1, -1, At(0, 0, 5), At(0, 12, 0), Active, At(1, 0, 0)},
      {"stamped yesterday", -1, -1, -1, -1, At(-1, 23, 59), At(0, 0, 1), Active, -1},
  };
  const auto check = [&](const Case& c) {
    SCOPED_TRACE(c.what);
    clock.SetUnixTimeMillisecond(c.now);
    Record record;
    record.availableTimeStartTime = Text(c.opens);
    record.availableTimeEndTime = Text(c.closes);
    record.availablePeriodStartTime = Text(c.begins);
    record.availablePeriodEndTime = c.ends < 0 ? "" : Text(c.ends);
    record.latestCheckinTime = Text(c.checkedIn);
    work.Setup(record, attributes);
    EXPECT_EQ(work.spotState, c.state);
    EXPECT_EQ(work.nextStateChangeTime().value_or(-1), c.next);
    EXPECT_EQ(work.IsObjectVisible(), c.state != After && c.begins <= c.now + kDay);
    EXPECT_EQ(work.IsCheckinActiveNoDistanceCheck(), c.state == Active && c.checkedIn < At(0, 0, 0));
  };
  InEachZone([&] { std::ranges::for_each(cases, check); });
}

TEST_F(Spots, TellOfEveryChangeOnce) {
  clock.SetUnixTimeMillisecond(At(0, 17, 59));
  Record record;
  record.circleRadius = 30;
  record.availableTimeStartTime = "600";
  record.availableTimeEndTime = "1080";
  for (const int id : {1, 2}) {
    auto& attribute = record.attributes.emplace_back();
    attribute.attributeId = id;
    attribute.logoId = id * 11;
  }
  work.Setup(record, attributes);
  EXPECT_EQ(NewsFor(std::nullopt), 1) << "the new record";
  EXPECT_EQ(NewsFor(SpotWork::Reach{kMiddle, {50, 0, 0}, 20}), 0);
  EXPECT_EQ(NewsFor(SpotWork::Reach{kMiddle, {49.9f, 0, 0}, 20}), 1);
  EXPECT_TRUE(work.IsCheckinActive());

  EndAttribute(2);
  EXPECT_EQ(NewsFor(SpotWork::Reach{kMiddle, {0, 0, 0}, 20}), 1);
  EXPECT_EQ(work.logoId, 11);
  EndAttribute(1);
  EXPECT_EQ(NewsFor(SpotWork::Reach{kMiddle, {0, 0, 0}, 20}), 0) << "the last logo stays";
  EXPECT_EQ(work.logoId, 11);

  clock.SetUnixTimeMillisecond(At(0, 18, 0, 30));
  EXPECT_EQ(NewsFor(SpotWork::Reach{kMiddle, {0, 0, 0}, 20}), 0) << "the last minute is open";
  clock.SetUnixTimeMillisecond(At(0, 18, 1));
  EXPECT_EQ(NewsFor(SpotWork::Reach{kMiddle, {0, 0, 0}, 20}), 1);
  EXPECT_FALSE(work.IsCheckinActive());

  record.availablePeriodStartTime = Text(At(3, 0, 0));
  work.Setup(record, attributes);
  EXPECT_EQ(NewsFor(std::nullopt), 1);
  clock.SetUnixTimeMillisecond(At(2, 0, 0));
  EXPECT_EQ(NewsFor(std::nullopt), 1) << "it appears a day before its period";
}

TEST_F(Spots, TellOfACheckinAndOfALogoThatComesLater) {
  clock.SetUnixTimeMillisecond(At(0, 12, 0));
  Record record;
  record.attributes.emplace_back().attributeId = 1;
  work.Setup(record, attributes);
  EXPECT_EQ(NewsFor(std::nullopt), 1);

  network::records::Spots::SpotsCheckinResponse checkin;
  checkin.checkinTime = Text(At(0, 12, 0));
  work.Checkin(checkin);
  EXPECT_FALSE(work.IsCheckinActiveNoDistanceCheck());
  EXPECT_EQ(NewsFor(std::nullopt), 1);

  record.attributes[0].logoId = 11;
  attributes.Update(record.attributes[0]);
  EXPECT_EQ(NewsFor(std::nullopt), 1);
  EXPECT_EQ(work.logoId, 11);
}

}  // namespace

}  // namespace field
