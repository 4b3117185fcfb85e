#include <cmath>
#include <set>

#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "network/request/shared_records.h"
#include "state/game/session/harvest_of_day.h"
#include "state/game/session/wallet.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/state/game/add_game.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/dialogs/auto_close_message_box.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/speed_alert_window.h"
#include "ui/logs/ui_initializer.h"
#include "ui/widgets/hooks.h"

namespace ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// The scene of a map with both logs. They can show a new line in every frame, unless a test changes that.
class LogsTest : public DialogWorld {
 protected:
  LogsTest() : game(AddGame({tables, tables, nullptr})), field(engine::Object::Create("field")) {
    field->Add<UIInitializer>(game.work);
    hooks.loadPicture = [this](auto, const std::string& name, auto onLoaded) { waiting[name] = onLoaded; };
    gains().m_NoticeLogManager.m_IntervalTime = news().m_NoticeLogManager.m_IntervalTime = 0;
  }
  ~LogsTest() override { hooks.loadPicture = nullptr; }

  static AcquisitionLogManager& gains() { return *AcquisitionLogManager::instance(); }
  static InformationLogManager& news() { return *InformationLogManager::instance(); }
  static std::vector<NoticeLogItem*> Items(const engine::Component& log) {
    return log.object().GetAllInChildren<NoticeLogItem>();
  }
  // Returns the lines on the screen, the newest first.
  static std::vector<std::string> Lines(const engine::Component& log) {
    std::vector<std::string> lines;
    for (const auto* item : Items(log)) {
      const std::string &message = item->m_TextMessage->text(), &name = item->m_TextName->text();
      lines.push_back(name.empty() ? message : message + " / " + name);
    }
    return lines;
  }
  std::vector<std::string> Report(engine::Component& log, const std::function<void()>& report) {
    report();
    Frames(1);
    const auto lines = Lines(log);
    Frames(200);
    return lines;
  }
  bool IsOpen(AcquisitionLogManager::Type type) {
    return FindRect(gains().GetTweener(type).object())->anchoredPosition().x < 0;
  }

  FakeSource tables;
  state::Game& game;
  engine::Ref<engine::Object> field;
  std::map<std::string, Hooks::OnTexture> waiting;  // requests for pictures of items
};

TEST_F(LogsTest, WordEveryGain) {
  const std::pair<std::function<void()>, std::vector<std::string>> cases[] = {
      {[] { gains().AddGold(7); }, {"コイン ×7"}},
      {[] { gains().AddMinusGold(7); }, {"コイン <color=#FF7C6CFF>7</color>"}},
      {[] { gains().AddWalkingPoints(12); }, {"WP ×12"}},
      {[] { gains().AddMinusWalkingPoints(-5); }, {"WP <color=#FF7C6CFF>-5</color>"}},
      {[] { gains().AddWalkStone(5'000'000'000); }, {"あゆみ石 ×5,000,000,000"}},
      {[] { gains().AddRankExp(0, "町"); }, {}},
      {[] { gains().AddRankExp(120, "日本|みどり町|駅前|"); }, {"経験値 120 / 駅前"}},
      {[] { gains().AddRankExp(120, "||"); }, {"経験値 120 / ||"}},
      {[] { gains().AddRankExp(120); }, {"経験値 120"}},
      {[] { gains().AddHarvestCount(3, 5); }, {"あゆみ石 3/5"}},
      {[] { gains().AddHarvestCount(5, 5); }, {"あゆみ石 （5/5）達成"}},
      {[] { gains().AddBlockBonusReward(0, 10, 1); }, {"WP （ボーナス ＋10）"}},
      {[] { gains().AddBlockBonusReward(0, 10, 1.5f); }, {"WP （ボーナス ＋10） / （×1.5）"}},
      {[] { gains().AddBlockBonusReward(1, 10, 2); }, {}},
      {[] { gains().AddItem("ドリンク", 2, "1001", 1); }, {"ドリンク ×2"}},
      {[] { gains().AddIcon("ことば", 1, 99); }, {"ことば"}},
  };
  for (const auto& [report, lines] : cases) EXPECT_EQ(Report(gains(), report), lines);
}

TEST_F(LogsTest, WordAllNews) {
  const std::pair<std::function<void()>, std::vector<std::string>> cases[] = {
      {[] { news().AddSpotCheckin("12月24日", "駅", 3); }, {"12月24日　駅にチェックイン（3回目）"}},
      {[] { news().AddSpotAttributeCheckin({"駅", "名所"}); }, {"新しいスタンプ：駅 · 名所"}},
      {[] { news().AddPresentBox("石[RR]ころ", 2); }, {"石ころ ×2を受信箱に送りました"}},
      {[] { news().AddBlockPercents("q1", "みどり町", 68); }, {"みどり町の68%を塗りました"}},
      {[] { news().AddBlockBonusReward(0, 7, 1.5f); }, {"エリア達成ボーナス：10 WP"}},
      {[] { news().AddBlockBonusReward(1, 10, 2); }, {}},
      {[] { news().AddBackgroundVisitedCount(3, "1.2km"); }, {"歩いた1.2kmを記録し、3ブロックを塗りました"}},
      {[] { news().AddBackgroundVisitedCount(0, "1.2km"); }, {"歩いた1.2kmを記録しました"}},
      {[] { news().AddBackgroundVisitedCount(3, ""); }, {"通った道の3ブロックを塗りました"}},
      {[] { news().AddEfficacyAfterDays(1, "サークル", 2); }, {"サークルの効果は、あと2日です"}},
      {[] { news().AddEfficacyFinish(1, "サークル"); }, {"サークルの効果が終わりました"}},
  };
  for (const auto& [report, lines] : cases) EXPECT_EQ(Report(news(), report), lines);
  sounds.clear();
  news().AddRemoteShortageWalkingPoints();
  Frames(1);
  EXPECT_THAT(sounds, IsEmpty());
  news().AddHarvestOver();
  Frames(1);
  EXPECT_THAT(sounds, ElementsAre("SE_INFO_LOG"));
}

TEST_F(LogsTest, ABurstComesLineByLineAndReusesItsPlates) {
  NoticeLogManager& log = news().m_NoticeLogManager;
  log.m_IntervalTime = .5f;
  log.m_DisplayTime = 2;
  std::vector<std::size_t> shown;
  for (int round = 0; round < 2; ++round) {
    for (const char* text : {"a", "b", "c"}) log.Enqueue({.message = text});
    Frames(14);
    EXPECT_THAT(Lines(news()), IsEmpty()) << "an interval after the first report";
    Frames(2);
    EXPECT_THAT(Lines(news()), ElementsAre("a"));
    Frames(30);
    EXPECT_THAT(Lines(news()), ElementsAre("c", "b", "a"));
    Frames(29);  // 2.5 s after the first line, which is disappearing
    EXPECT_THAT(Items(news()), SizeIs(3));
    Frames(10);
    EXPECT_THAT(Lines(news()), ElementsAre("c", "b"));
    Frames(60);
    EXPECT_THAT(Lines(news()), IsEmpty());
    EXPECT_THAT(news().object().GetAllInChildren<NoticeLogItem>(true), SizeIs(3));
  }
}

TEST_F(LogsTest, NewsWaitBehindAWindowUntilTheyCanBeRead) {
  news().AddPresentBox("before", 1);
  Frames(2);
  MessageBox::Show("", "");
  news().AddPresentBox("behind", 1);
  gains().AddRankExp(1);
  Frames(300);
  EXPECT_EQ(news().m_Group->alpha(), 0) << "a celebration may write there";
  EXPECT_THAT(Lines(gains()), IsEmpty());
  Dialog::ClearAll();
  Frames(10);
  EXPECT_THAT(Lines(gains()), ElementsAre("経験値 1"));
  EXPECT_EQ(news().m_Group->alpha(), 1);
  EXPECT_THAT(Lines(news()), ElementsAre(testing::HasSubstr("behind"), testing::HasSubstr("before")));
  Frames(300);
  EXPECT_THAT(Lines(news()), IsEmpty());
}

TEST_F(LogsTest, WhatThePlayerWaitsForComesFirstAndOverAWindow) {
  news().m_NoticeLogManager.m_IntervalTime = .5f;
  MessageBox::Show("", "");
  news().AddPresentBox("behind", 1);
  news().AddBackgroundVisitedCount(3, "");
  news().AddWaitingBlocks(7);
  Frames(10);
  const engine::Object& windows = *UIRoot::FindRoot("Root System");
  EXPECT_EQ(&news().object(), windows.children().back().get());
  EXPECT_EQ(news().m_Group->alpha(), 1);
  Frames(200);  // of 8 seconds for both
  EXPECT_THAT(Lines(news()), ElementsAre(testing::HasSubstr("7ブロック"), testing::HasSubstr("3ブロック")));
  Frames(300);
  EXPECT_EQ(news().m_Group->alpha(), 0);
  Dialog::ClearAll();
  Frames(60);
  EXPECT_THAT(Lines(news()), ElementsAre(testing::HasSubstr("behind")));
  news().AddNothingNew();
  for (int i = 0; i < 5; ++i) news().AddPresentBox(std::to_string(i), 1);
  Frames(100);
  EXPECT_THAT(Lines(news()), testing::Contains(ClientText("LOG_WALK_NOTHING_NEW")));
}

TEST_F(LogsTest, WhatThePlayerWaitsForStaysWhileTheWindowIsMinimised) {
  engine::Screen::SetSeen(false);
  news().AddBackgroundVisitedCount(3, "");
  Frames(1000);
  engine::Screen::SetSeen(true);
  EXPECT_THAT(Lines(news()), ElementsAre(testing::HasSubstr("3ブロック")));
  Frames(300);
  EXPECT_THAT(Lines(news()), IsEmpty());
}

TEST_F(LogsTest, NothingIsWrittenOverACelebrationOrAWarning) {
  const std::function<void()> cases[] = {[] { AutoCloseMessageBox::Show("", 3); },
                                         [] { SpeedAlertWindow::Show(nullptr); }};
  for (const auto& show : cases) {
    show();
    news().AddBackgroundVisitedCount(3, "");
    Frames(10);
    EXPECT_EQ(news().m_Group->alpha(), 0);
    Dialog::ClearAll();
    MessageBox::Show("", "");
    Frames(10);
    EXPECT_THAT(Lines(news()), ElementsAre(testing::HasSubstr("3ブロック")));
    EXPECT_EQ(news().m_Group->alpha(), 1);
    Frames(300);
  }
}

// However fast lines arrive, they never cover each other once they have come to rest.
TEST_F(LogsTest, OlderLinesMoveOutOfTheWay) {
  for (const float interval : {0.f, .1f, .35f}) {
    gains().m_NoticeLogManager.m_IntervalTime = interval;
    for (int i = 0; i < 3; ++i) gains().AddWalkingPoints(i);
    Frames(3 * (1 + interval * 30) + 10);
    float expected = 0;
    for (const auto* item : Items(gains())) {
      EXPECT_NEAR(FindRect(item->object())->anchoredPosition().y, expected, .01f) << interval;
      expected += item->m_ImagePlate->rect().size().y + 8;
      EXPECT_NEAR(item->m_ImagePlate->rect().anchoredPosition().x, 0, .01f) << "has slid in";
    }
    EXPECT_THAT(Items(gains()), SizeIs(gains().m_NoticeLogManager.m_MostShown));
    Frames(200);
  }
}

TEST_F(LogsTest, PlatesOfTwoLinesEndWhereTheLongerOneEnds) {
  news().AddLost("LOG_CONNECTION_LOST", nullptr);
  Frames(1);
  const NoticeLogItem& item = *Items(news())[0];
  const engine::Text& words = *item.m_TextMessage;
  ASSERT_THAT(words.layout().lines, SizeIs(2));
  const glm::vec2 plate = item.m_ImagePlate->rect().size();
  const float end = words.rect().anchoredPosition().x + words.layout().size.x;
  EXPECT_NEAR(plate.x - end, plate.y / 2, 1) << "as much as on the left of a line without a picture";
}

TEST_F(LogsTest, GainsWaitWhileTheScreenHasNoRoomForThem) {
  gains().AddWalkStone(1);
  Frames(2);
  gains().linesDisplay = false;
  gains().AddRankExp(1);
  Frames(300);
  EXPECT_THAT(Lines(gains()), IsEmpty());
  gains().linesDisplay = true;
  Frames(10);
  EXPECT_THAT(Lines(gains()), ElementsAre("経験値 1", "あゆみ石 ×1"));
}

TEST_F(LogsTest, ALongNameStaysOnTheLineOfItsMessage) {
  gains().AddRankExp(1'000, "Kamitakarachokanakidokamitakara");
  Frames(1);
  const engine::Text& name = *Items(gains())[0]->m_TextName;
  EXPECT_THAT(name.text(), testing::EndsWith("…"));
  EXPECT_THAT(name.layout().lines, SizeIs(1));
}

TEST_F(LogsTest, WhatStillHoldsStaysAboveNewerLines) {
  const auto place = [](const NoticeLogItem& item) { return FindRect(item.object())->anchoredPosition().y; };
  bool isLost = true;
  news().AddHarvestOver();
  news().AddLost("TITLE_NO_GPSD", [&] { return isLost; });
  Frames(10);
  const std::string lost = Lines(news()).front();
  for (int i = 0; i < 8; ++i) {
    news().AddPresentBox(std::to_string(i), 1);
    Frames(20);
    std::set<float> places;
    for (const auto* item : Items(news())) {
      places.insert(std::round(place(*item)));
      if (item->m_TextMessage->text() == lost) EXPECT_EQ(place(*item), 0);
    }
    EXPECT_THAT(Lines(news()), testing::Contains(lost));
    EXPECT_THAT(places, SizeIs(3)) << "as many as ever, none over another";
  }
  isLost = false;
  Frames(10);
  EXPECT_THAT(Lines(news()), testing::Not(testing::Contains(lost)));
}

// The gains of a long walk may all arrive within a moment. The total must be right, and the notices must not
// hide the player's figure in the middle.
TEST_F(LogsTest, ManyGainsAtOnceBecomeFewLines) {
  NoticeLogManager& log = gains().m_NoticeLogManager;
  log.m_IntervalTime = .2f;
  for (int i = 1; i <= 10; ++i) {
    gains().AddRankExp(i, "駅前");
    gains().AddWalkingPoints(i);
  }
  std::vector<std::string> seen;
  for (int frame = 0; frame < 150; ++frame) {
    Frames(1);
    const auto lines = Lines(gains());
    EXPECT_LE(lines.size(), 5u) << "two of them on their way out";
    if (!lines.empty() && (seen.empty() || seen.back() != lines.front())) seen.push_back(lines.front());
  }
  EXPECT_THAT(seen, ElementsAre("経験値 1 / 駅前", "WP ×1", "経験値 2 / 駅前", "WP ×54", "経験値 52 / 駅前"));
}

TEST_F(LogsTest, CountersStayOpenWhileReportsCome) {
  using Type = AcquisitionLogManager::Type;
  Frames(1);
  EXPECT_FALSE(IsOpen(Type::StatusGold));
  game.work.wallet().SetGold(250);
  gains().AddGold(50);
  EXPECT_TRUE(Shows("250"));
  game.work.wallet().SetGold(260);
  Frames(30);
  EXPECT_TRUE(Shows("260")) << "a report may come before the new number";
  EXPECT_TRUE(IsOpen(Type::StatusGold));
  EXPECT_FALSE(IsOpen(Type::StatusWalkingPoints));
  gains().AddGold(1);
  Frames(94);  // 3.1 s after the second gain
  EXPECT_TRUE(IsOpen(Type::StatusGold));
  Frames(15);
  EXPECT_FALSE(IsOpen(Type::StatusGold));

  gains().statusDisplay = false;
  gains().AddGold(1);
  Frames(10);
  EXPECT_FALSE(IsOpen(Type::StatusGold));
  gains().statusDisplay = true;
  std::vector<AcquisitionLogManager::ItemType> heard;
  gains().onValueAdded.Add([&](auto type) { heard.push_back(type); });
  gains().AddGold(1);
  Frames(10);
  EXPECT_FALSE(IsOpen(Type::StatusGold)) << "who listens decides";
  EXPECT_THAT(heard, ElementsAre(AcquisitionLogManager::ItemType::Gold));
}

TEST_F(LogsTest, AnItemsPictureComesLateAndOnlyToItsOwnLine) {
  gains().AddItem("a", 1, "first", 0);
  Frames(200);
  gains().AddItem("b", 1, "second", 0);
  Frames(1);
  engine::RawImage& picture = *Items(gains()).at(0)->m_RawImageItemIcon;
  const auto texture = std::make_shared<engine::Texture>(2, 2);
  waiting["first"](texture);
  EXPECT_FALSE(picture.enabled());
  waiting["second"](texture);
  EXPECT_TRUE(picture.enabled());
  Destroy(*field);
  Frames(1);
  waiting["second"](texture);
}

TEST_F(LogsTest, TellOfHarvestsWhileTheMapIsThere) {
  using masterdata::HarvestEarning;
  tables.Answer("HarvestEarning.pbf", masterdata::WriteMessage(masterdata::ReadText<HarvestEarning>(
                                          "id\tstartTime\tendTime\tmaxStones\n1\t0\t200000\t5\n")));
  const auto earn = [this](int stones) { game.work.harvest().Reflect(network::records::Harvest{1, stones}); };
  earn(0);
  earn(3);
  Frames(10);
  EXPECT_THAT(Lines(gains()), ElementsAre("あゆみ石 3/5"));
  EXPECT_THAT(Lines(news()), IsEmpty());
  earn(5);
  Frames(10);
  EXPECT_THAT(Lines(gains()), ElementsAre("あゆみ石 （5/5）達成", "あゆみ石 3/5"));
  EXPECT_THAT(Lines(news()), SizeIs(1)) << "no more today";
  Destroy(*field);
  Frames(1);
  EXPECT_EQ(AcquisitionLogManager::instance(), nullptr);
  EXPECT_THAT(Windows(), IsEmpty());
  game.work.harvest().Reflect(network::records::Harvest{100'000, 1});
}

TEST_F(LogsTest, TellWhatDidNotFit) {
  using state::QuestIconKind;
  using state::RewardWork;
  const auto stones = [](int lost, bool isPresent) {
    return std::make_shared<RewardWork>(QuestIconKind::WalkStone, 0, 2, false, lost, isPresent);
  };
  news().AddLosses({stones(0, false)});
  Frames(10);
  EXPECT_THAT(Lines(news()), IsEmpty());
  news().AddLosses({stones(1, false), stones(0, true), stones(1, false)});
  Frames(10);
  EXPECT_THAT(Lines(news()), SizeIs(2)) << "a present, and that something was lost";
}

}  // namespace
}  // namespace ui
