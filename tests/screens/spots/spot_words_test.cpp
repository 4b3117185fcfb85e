#include "screens/spots/spot_words.h"

#include "field/entities/works/spot_text.h"
#include "framework/clock/time_manager.h"
#include "tests/support/zones.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "tiles/convert.h"

namespace screens {
namespace {

using field::HoursText;
using field::SpotCheckinState;
using field::SpotState;
using field::SpotWork;

struct SpotWords : ui::DialogWorld {
  SpotWords() {
    spot.location = kMiddle;
    spot.circleRadius = 50;
    spot.spotState = SpotState::Active;
  }
  static constexpr engine::GeoPoint kMiddle{35, 139};  // the game centre
  SpotWork spot;
};

TEST_F(SpotWords, SayWhatIsMissingForACheckin) {
  const auto say = [&](float away) {
    return StateText(spot, SpotWork::Reach{.centre = kMiddle, .position = {0, 0, away}, .radius = 30});
  };
  EXPECT_EQ(say(200), "あと120m近づくと、チェックインできます");
  EXPECT_EQ(say(81), "あと1m近づくと、チェックインできます") << "never 0";
  EXPECT_EQ(say(1330), "あと1.25km近づくと、チェックインできます");
  EXPECT_EQ(StateText(spot, std::nullopt), "現在地を調べています");
  spot.isInsideDistance = true;
  EXPECT_EQ(say(10), "いま、チェックインできます");
  spot.spotCheckinState = SpotCheckinState::DisableByTime;
  EXPECT_EQ(say(10), "今日はスタンプ済みです");
  spot.spotState = SpotState::Deactive;
  engine::Object::Create("time").Add<framework::TimeManager>().SetUnixTimeMillisecond(1714550400000);
  InEachZone([&] {
    const bool isInJapan = std::string(std::getenv("TZ")) == "Asia/Tokyo";
    EXPECT_EQ(say(10), isInJapan ? "いまは閉まっています" : "いまは閉まっています（日本は17:00です）");
    spot.availableTimeStartTime = 8 * 60;
    spot.availableTimeEndTime = 18 * 60;
    EXPECT_EQ(HoursText(spot), isInJapan ? "8:00〜18:00" : "日本時間8:00〜18:00");
    spot.availablePeriodStartTime = 1'708'182'000'000;  // 18 February, 00:00 in Japan
    spot.spotState = SpotState::Before;
    EXPECT_EQ(HoursText(spot),
              isInJapan ? "8:00〜18:00（2月18日から）" : "日本時間8:00〜18:00（2月18日から）");
    spot.spotState = SpotState::Active;
    if (std::string(std::getenv("TZ")) == "UTC")
      EXPECT_EQ(say(10), "今日はスタンプ済みです · 次の日は15:00から");
    spot.spotState = SpotState::Deactive;
  });
}

TEST_F(SpotWords, SayWhenItIsOpenAndHowOftenOneWasThere) {
  EXPECT_EQ(HoursText(spot), "いつでも");
  spot.availableTimeStartTime = 8 * 60;
  EXPECT_EQ(HoursText(spot), "いつでも") << "half a window is none";
  spot.availableTimeEndTime = 60;
  EXPECT_EQ(HoursText(spot), "8:00〜翌1:00");
  spot.availableTimeEndTime = 18 * 60 + 5;
  EXPECT_EQ(HoursText(spot), "8:00〜18:05");
  spot.availablePeriodEndTime = 1'709'305'200'000;  // 2 March 2024, 00:00
  EXPECT_EQ(HoursText(spot), "8:00〜18:05（3月2日まで）");
  spot.availablePeriodStartTime = 1'708'182'000'000;  // 18 February
  spot.spotState = SpotState::Before;
  EXPECT_EQ(HoursText(spot), "8:00〜18:05（2月18日から）");

  EXPECT_EQ(VisitsText(spot), "まだチェックインしていません");
  spot.firstCheckinTime = 1'709'305'200'000;
  spot.checkinCount = 3;
  EXPECT_EQ(VisitsText(spot), "はじめて来た日 2024年3月2日（計3回）");
}

}  // namespace
}  // namespace screens
