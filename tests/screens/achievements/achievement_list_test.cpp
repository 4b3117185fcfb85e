#include "screens/achievements/achievement_list.h"

#include "framework/clock/time_manager.h"
#include "masterdata/store/folder_source.h"
#include "tests/masterdata/store/add_database.h"
#include "tests/ui/dialogs/dialog_world.h"

namespace screens {
namespace {

using masterdata::AchievementUnlock;
using testing::ElementsAre;
using testing::IsEmpty;

struct Achievements : ui::DialogWorld {
  Achievements() { tables.LoadMasterData(); }
  static Status StatusOf(int id, const char* value, std::optional<int> received = {}) {
    Status status;
    status.id = std::to_string(id);
    status.achievementUnlockId = id;
    status.achievement.emplace().value = value;
    status.rewardReceived = received;
    return status;
  }
  static AchievementWork Work(AchievementUnlock row, const char* value, std::optional<int> received = {}) {
    return {std::make_shared<AchievementUnlock>(row), StatusOf(row.id, value, received)};
  }

  framework::TimeManager& clock = engine::Object::Create("clock").Add<framework::TimeManager>();
  masterdata::FolderSource folder{MASTERDATA_FOLDER};
  masterdata::Database& tables = AddDatabase({folder, folder, [] { return 0; }});
};

TEST_F(Achievements, TellHowFarThePlayerIs) {
  struct Case {
    const char* what;
    std::int8_t type;
    std::int64_t goal;
    float rate;
    const char *value, *text, *bar;
    bool achieved;
  };
  const Case cases[] = {
      {"a whole number with commas", 9, 20000, 1, "12345", "12,345ブロック", "61%", false},
      {"kilometres", 11, 42195, .001f, "12345", "12.3km", "29%", false},
      {"no more than the goal", 11, 5000, .001f, "12345", "5.0km", "100%", true},
      {"nearly", 9, 1000, 1, "996", "996ブロック", "99%", false},
      {"nothing yet", 9, 10, 1, "0", "0ブロック", "0%", false},
      {"no number", 9, 10, 1, "many", "0ブロック", "0%", false},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    AchievementUnlock row;
    row.type = c.type;
    row.unlockValue = c.goal;
    row.unitConvertRate = c.rate;
    const AchievementWork work = Work(row, c.value);
    EXPECT_EQ(work.GetProgressText(), c.text);
    EXPECT_EQ(work.IsAchieved(), c.achieved);
    const Progress progress = work.GetProgress();
    EXPECT_EQ(progress.count, c.bar);
    EXPECT_EQ(progress.rate == 1, c.achieved) << "the bar is full only then";
    EXPECT_EQ(progress.reward->canReceive, c.achieved);
  }
}

TEST_F(Achievements, TellWhenTheyEndedOrWillEnd) {
  AchievementUnlock row;
  EXPECT_EQ(Work(row, "1").GetPeriodText(), "");
  row.end = 1'709'305'200;  // Saturday, 2 March 2024, 00:00
  clock.SetUnixTimeMillisecond((row.end - 60) * 1000LL);
  EXPECT_EQ(Work(row, "1").GetPeriodText(), "3月2日 0:00まで");
  clock.SetUnixTimeMillisecond((row.end + 60) * 1000LL);
  EXPECT_EQ(Work(row, "1").GetPeriodText(), "終了しました");
  AchievementWork received = Work(row, "1", 1'709'305'260);
  EXPECT_EQ(received.GetProgressText(), "2024年3月2日 0:01 受取");
  received.status.achievement->updated = row.end - 60;
  EXPECT_EQ(received.GetProgressText(), "2024年3月1日 23:59 達成") << "the reward was taken later";
  EXPECT_FALSE(received.GetProgress().reward);
  EXPECT_TRUE(received.GetProgress().isDone);
}

TEST_F(Achievements, RewardsAreThoseThatWereDueAndHaveCome) {
  AchievementUnlock row;
  row.unlockValue = 5;
  row.reward1Type = row.reward3Type = 1;
  row.reward2Type = 2;  // a reward other than walk stones
  row.reward1Count = 10, row.reward2Count = 100, row.reward3Count = 3;
  row.appealId = 2;
  const auto with = [&](int id) { return row.id = id, row; };
  const AchievementList before{Work(with(1), "5"), Work(with(2), "4"), Work(with(3), "5", 7),
                               Work(with(4), "9")};
  EXPECT_EQ(CountReceivable(before), 2);
  const Statuses now{StatusOf(1, "5", 9), StatusOf(2, "5", 9), StatusOf(3, "5", 7), StatusOf(4, "9")};
  const auto rewards = ReceivedRewards(tables, before, now);
  ASSERT_EQ(rewards.size(), 2u);
  EXPECT_EQ(rewards[0]->count(), 13);
  EXPECT_EQ(rewards[1]->type(), state::QuestIconKind::Appeal);
}

TEST_F(Achievements, StandInTheirCategoryInTheServersOrder) {
  const Statuses statuses{StatusOf(20, "0"), StatusOf(12, "0"), StatusOf(9999, "0"), StatusOf(1, "0")};
  const auto ids = [&](int category) {
    std::vector<int> found;
    for (const AchievementWork& work : ListAchievements(tables, statuses, category))
      found.push_back(work.row->id);
    return found;
  };
  EXPECT_THAT(ids(0), ElementsAre(12, 1));
  EXPECT_THAT(ids(1), ElementsAre(20));
  EXPECT_THAT(ids(5), IsEmpty());

  clock.SetUnixTimeMillisecond(1'800'000'000'000);  // 15 January 2027: between two events
  EXPECT_EQ(EmptyText(tables, 3), "次のイベントは、3月20日からです。");
  EXPECT_EQ(EmptyText(tables, 0), "いまは、ここに実績がありません。");
  EXPECT_THAT(EmptyText(tables, 2), testing::StartsWith("ランク6から")) << "the first rank with Wow";
}

}  // namespace
}  // namespace screens
