#include "field/walk/kept_walk.h"

#include "engine/canvas/text.h"
#include "engine/files/files.h"
#include "engine/files/full_folders.h"
#include "engine/services/location.h"
#include "state/game/session/announce_manager.h"
#include "tests/engine/services/home_town.h"
#include "tests/field/interface.h"
#include "tests/field/walk/player_on_the_way.h"
#include "tests/support/full_disk.h"
#include "tests/support/log_guard.h"
#include "ui/dialogs/message_box.h"
#include "ui/logs/information_log_manager.h"

namespace field {

namespace {

using testing::Each;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

class WalkOfAPlayer : public PlayerOnTheWay {
 protected:
  // Walks with a position per second, of which every third one counts.
  void Walk(int seconds) {
    for (; seconds > 0; --seconds, Frames(1)) ++now;
  }
  void Wait(float seconds) {
    client.engine.Step(seconds);
    Frames(20);
  }
  // Starts again, as after the game was killed.
  void StartAnew() {
    engine::Destroy(*map.keptWalk);
    Frames(1);
    AddWalk();
  }
  std::size_t TakeTold() {
    std::size_t count = 0;
    for (const auto& walk : std::exchange(walks, {})) count += walk.size();
    return count;
  }
  std::vector<std::filesystem::path> Files() const {
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(client.services.folders.state)) {
      if (file.path().extension() == ".jsonl") files.push_back(file.path());
    }
    return files;
  }
  KeptWalk::Points Recorded(int seconds) const {
    KeptWalk::Points points;
    for (int second = 0; second < seconds; ++second)
      points.push_back({139.76, 35.68 + second * 1e-5, static_cast<std::uint64_t>(kNow + second) * 1000, 20});
    return points;
  }

  static constexpr float kPause = 16;
  Interface interface{client.engine, game};
};

TEST_F(WalkOfAPlayer, IsToldWithTheReportAndThenForgotten) {
  int reports = 0;
  map.keptWalk->onTold.Add([&] { ++reports; });
  for (int minute = 1; minute <= 2; ++minute) {
    Walk(60);
    EXPECT_THAT(walks, IsEmpty());
    EXPECT_THAT(Files(), SizeIs(1));
    map.keptWalk->Tell();
    Frames(10);
    ASSERT_THAT(walks, Not(IsEmpty()));
    EXPECT_THAT(walks[0], Each(testing::Field(&KeptWalk::Points::value_type::foreground, true)));
    EXPECT_NEAR(double(TakeTold()), 20, 1);
    EXPECT_THAT(Files(), IsEmpty());
    EXPECT_EQ(reports, minute);
  }
  EXPECT_THAT(interface.Words(), Not(HasSubstr("塗りました"))) << "the player has seen it";
}

TEST_F(WalkOfAPlayer, OutlivesTheGameAndAServerInTrouble) {
  errorCode = 1500;
  Walk(630);
  map.keptWalk->Tell();
  for (int attempt = 1; attempt <= 3; ++attempt) {
    Wait(kPause);
    EXPECT_THAT(walks, SizeIs(attempt));
  }
  ASSERT_THAT(Files(), SizeIs(1));
  // A killed run has left an invalid point and an incomplete one.
  engine::AppendToFile(Files()[0], R"({"lng":139.7,"lat":135.6,"timestamp":1,"radius":10,"foreground":true}
{"lng":139.7,"la)");
  StartAnew();
  errorCode = 0;
  mostPoints = 60;
  TakeTold();
  Wait(kPause);
  EXPECT_GE(TakeTold(), 210) << "and what the server has left over";
  EXPECT_THAT(interface.Words(), HasSubstr("ブロックを塗りました"));
  map.keptWalk->Tell();
  Frames(20);
  EXPECT_THAT(Files(), IsEmpty());
}

// The server may have taken the walk already: then the repeated request brings nothing new.
TEST_F(WalkOfAPlayer, IsShownAlsoAfterItsAnswerWasLost) {
  ApplyTile();
  Frames(20);
  isWalkNew = false;
  for (const bool isLost : {false, true}) {
    Walk(60);
    const int before = reads;
    errorCode = isLost ? 1500 : 0;
    map.keptWalk->Tell();
    Frames(10);
    errorCode = 0;
    Wait(kPause);
    EXPECT_EQ(reads > before, isLost);
  }
}

TEST_F(WalkOfAPlayer, LiesOnTheDiskAsSoonAsThereIsRoom) {
  const ExpectError expected("can't save");
  engine::FullFolders::tryEvery = std::chrono::milliseconds(0);
  errorCode = 1500;
  {
    const FullDisk disk(1000);  // becomes full while a point is being written
    Walk(300);
    EXPECT_FALSE(map.keptWalk->isWritten());
    StartAnew();  // the game starts with the title screen
    EXPECT_FALSE(KeptWalk::WriteLeft());
    Frames(1);
  }
  Wait(1);
  EXPECT_TRUE(map.keptWalk->isWritten());
  StartAnew();
  errorCode = 0;
  TakeTold();
  Wait(kPause);
  EXPECT_GE(TakeTold(), 100);
}

// The player is asked whether a walk abroad counts. The game may be killed before the answer.
TEST_F(WalkOfAPlayer, AbroadWaitsForAnAnswer) {
  const auto tell = [this] {
    map.keptWalk->Tell();
    Wait(kPause);
    game.work.announces().TakeAll<state::BlockBonusAnnounce>();  // the player has seen them
    return TakeTold();
  };
  const auto answer = [this](void (ui::AnyMessageBox::*click)()) {
    const auto boxes = interface.Find<ui::AnyMessageBox>();
    ASSERT_THAT(boxes, SizeIs(1));
    (boxes[0]->*click)();
    Wait(1);
    EXPECT_THAT(interface.Find<ui::AnyMessageBox>(), IsEmpty());
  };
  tell();
  engine::Location& location = *client.services.location;
  const auto isWithin = [](const engine::GeoPoint& place) { return std::abs(place.latitude - 34) < 1; };
  location.SetArea({isWithin, isWithin, engine::kHomeTown});
  Walk(60);
  EXPECT_EQ(tell(), 0);
  ui::BackKey::instance()->PressBackKey();
  Wait(kPause);
  EXPECT_THAT(interface.Find<ui::AnyMessageBox>(), IsEmpty());
  EXPECT_THAT(Files(), SizeIs(1)) << "until the player has decided";
  map.keptWalk->Add(Recorded(60));
  StartAnew();
  Frames(1);
  EXPECT_EQ(tell(), 0);
  answer(&ui::AnyMessageBox::OnClickNo);
  EXPECT_THAT(Files(), IsEmpty());
  Walk(60);
  EXPECT_THAT(Files(), IsEmpty()) << "until the next run";

  map.keptWalk->Add(Recorded(60));
  StartAnew();
  Frames(1);
  EXPECT_EQ(tell(), 0);
  answer(&ui::AnyMessageBox::OnClickYes);
  Walk(60);
  map.keptWalk->Tell();
  Wait(kPause);
  for (const auto& walk : walks) {
    EXPECT_THAT(walk, Each(testing::Field(&KeptWalk::Points::value_type::lat,
                                          testing::DoubleNear(engine::kHomeTown.latitude, .002))));
  }
  EXPECT_NEAR(double(TakeTold()), 40, 3);
}

// The walk comes from a file. While it is being sent, a second file adds a longer part of the same walk.
TEST_F(WalkOfAPlayer, ThatWasRecordedIsToldAtOnce) {
  const auto longer = Recorded(900);
  map.keptWalk->Add(Recorded(300));
  client.engine.Step(1 / 30.f);
  map.keptWalk->Add(longer);
  paintedLater.assign(1000, "somewhere");
  Frames(40);
  EXPECT_TRUE(map.keptWalk->isWritten());
  EXPECT_GE(TakeTold(), 400);
  EXPECT_THAT(interface.Words(), testing::ContainsRegex("1,?00[1-9]ブロックを塗りました")) << "all of them";
}

// The server counts positions once. So it doesn't repeat what they have brought, also if the game was killed
// before the player could read it, or before the areas that are complete now were celebrated.
TEST_F(WalkOfAPlayer, ThatWasRecordedIsToldOnceHoweverTheGameEnds) {
  const auto isTold =
      testing::AllOf(HasSubstr("通った道の6ブロックを塗りました"), HasSubstr("宝箱3個の中身"));
  mostPoints = 200;
  isReported = false;
  map.keptWalk->Add(Recorded(900));  // takes two replies, and own positions a third: each has two blocks
  Frames(40);
  EXPECT_THAT(interface.Words(), Not(isTold));
  isReported = true;
  isWalkNew = false;
  auto& log = ui::InformationLogManager::instance()->object();
  log.SetActive(false);  // another screen covers the map
  StartAnew();
  Frames(60);
  EXPECT_THAT(*engine::ReadFile(Files().at(0)), HasSubstr(R"("painted":6)"));
  log.SetActive(true);
  for (const bool isCelebrated : {false, true}) {
    StartAnew();
    Frames(60);
    EXPECT_THAT(interface.Words(), isTold);
    if (isCelebrated) EXPECT_THAT(game.work.announces().TakeAll<state::BlockBonusAnnounce>(), Not(IsEmpty()));
    map.keptWalk->EndShowing(map.keptWalk->unseen().size());  // until then, the player can read it
    map.keptWalk->EndShowing(1);                              // by a map that is about to close
    Frames(400);
  }
  StartAnew();
  for (int frame = 0; frame < 90; ++frame, Frames(1)) ASSERT_THAT(interface.Words(), Not(isTold));
}

// A ride may have brought nothing but blocks to paint. Their number comes with a later reply.
TEST_F(WalkOfAPlayer, ThatWasARideIsKeptUntilItWasRead) {
  isWalkNew = false;
  leftOver = 7;
  map.keptWalk->Add(Recorded(60));
  bool isCounted = false;
  map.keptWalk->onTold.Add([&] { isCounted = true; });
  while (!isCounted) Frames(1);
  StartAnew();
  const auto isTold = [this] {
    return interface.Words().find("乗り物で通った7ブロック") != std::string::npos;
  };
  EXPECT_FALSE(isTold());
  // The requests for the player's data come first. Nobody answers them here, so they take long.
  for (int i = 0; i < 10 && !isTold(); ++i) {
    Wait(kPause);
    EXPECT_NE(isTold(), map.keptWalk->isCounting()) << "celebrations wait until then";
  }
  EXPECT_TRUE(isTold());
  Frames(300);
  for (const auto& file : Files()) EXPECT_THAT(*engine::ReadFile(file), Not(HasSubstr("waiting")));
}

// The player has read that an earlier walk is being counted, so its result follows, too.
TEST_F(WalkOfAPlayer, ThatIsBeingCountedIsToldInFullHoweverTheGameEnds) {
  for (const bool isAllSent : {false, true}) {
    Walk(600);
    mostPoints = 1;  // simulates a slow server
    isWalkNew = true;
    isReported = false;
    StartAnew();
    TakeTold();
    Frames(90);
    EXPECT_THAT(interface.Words(), HasSubstr("反映しています"));
    if (isAllSent) Frames(600);
    const std::size_t painted = 2 * walks.size();
    EXPECT_THAT(game.work.announces().TakeAll<state::BlockBonusAnnounce>(), IsEmpty()) << "these come later";
    mostPoints = 200;
    isWalkNew = false;
    isReported = true;
    StartAnew();
    Frames(60);
    EXPECT_THAT(interface.Words(), HasSubstr(fmt::format("通った道の{}ブロックを塗りました", painted)));
    EXPECT_THAT(game.work.announces().TakeAll<state::BlockBonusAnnounce>(), Not(IsEmpty()));
  }
}

// A walk that was added while the map was showing another one doesn't wait for the next report.
TEST_F(WalkOfAPlayer, ThatWasRecordedDoesntWaitForAnother) {
  map.keptWalk->Add(Recorded(60));
  Frames(40);
  ASSERT_THAT(map.keptWalk->unseen(), Not(IsEmpty()));
  map.keptWalk->GoOnFromEnd();
  TakeTold();
  map.keptWalk->Add(Recorded(120));
  Frames(40);
  EXPECT_GE(TakeTold(), 40);
}

// The player may have leapt to another city since the last run. The server takes that for a ride until it has
// some positions from there. But first, the map visits the blocks around them and opens their boxes.
TEST_F(WalkOfAPlayer, IsToldSoonAfterTheGameHasOpened) {
  Walk(60);
  StartAnew();
  map.keptWalk->SetListening(false);
  map.keptWalk->SetListening(true);
  Walk(60);
  EXPECT_NEAR(double(TakeTold()), 20, 1) << "those of the last run";
  Wait(kPause);
  EXPECT_GE(TakeTold(), 10);
}

// No notice appears for the last steps before the game was closed. If the player reads that a walk is being
// counted, the result follows. A walk abroad has a single result.
TEST_F(WalkOfAPlayer, IsSpokenOfOnceAndToWhomItMatters) {
  const auto isCounting = HasSubstr("反映しています"), isNothingNew = HasSubstr("反映済み");
  isWalkNew = false;
  Walk(60);
  StartAnew();
  for (int frame = 0; frame < 90; ++frame, Frames(1))
    ASSERT_THAT(interface.Words(), Not(testing::AnyOf(isCounting, isNothingNew)));

  Wait(kPause);
  Walk(600);
  mostPoints = 1;  // simulates a slow server
  StartAnew();
  Frames(90);
  EXPECT_THAT(interface.Words(), isCounting);
  Frames(400);
  EXPECT_THAT(interface.Words(), isNothingNew);
  Frames(300);

  mostPoints = 200;
  const auto isWithin = [](const engine::GeoPoint& place) { return place.latitude < 36; };
  client.services.location->SetArea({isWithin, isWithin, engine::kHomeTown});
  Walk(60);
  StartAnew();
  auto abroad = Recorded(60);
  for (auto& point : abroad) point.lat += 10;
  map.keptWalk->Add(abroad);
  Frames(60);
  EXPECT_THAT(interface.Words(), Not(isNothingNew)) << "it is asked first whether it counts";
  interface.Find<ui::AnyMessageBox>().at(0)->OnClickYes();
  Frames(60);
  EXPECT_THAT(interface.Words(), isNothingNew);
}

// As each reply accepts only a few points, this recording takes as long as a year of walks.
TEST_F(WalkOfAPlayer, ThatTakesLongIsSaidToBeCountedUntilItIs) {
  mostPoints = 60;
  map.keptWalk->Add(Recorded(30'000));
  Frames(30);
  EXPECT_THAT(interface.Words(), Not(HasSubstr("反映しています")));
  Frames(60);
  EXPECT_THAT(interface.Words(), HasSubstr("反映しています"));
  for (int frame = 0; frame < 1000 && TakeTold() > 0; ++frame) Frames(10);
  Frames(60);
  EXPECT_THAT(interface.Words(), Not(HasSubstr("反映しています")));
  EXPECT_THAT(interface.Words(), HasSubstr("ブロックを塗りました"));
}

}  // namespace

}  // namespace field
