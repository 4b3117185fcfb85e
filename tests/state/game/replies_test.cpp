#include <spdlog/sinks/ostream_sink.h>
#include <spdlog/spdlog.h>

#include <functional>
#include <sstream>

#include "tests/state/game/game_state.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct LogLines {
  LogLines() { spdlog::default_logger()->sinks().push_back(sink); }
  ~LogLines() { std::erase(spdlog::default_logger()->sinks(), sink); }
  std::string Take() { return std::exchange(text, std::ostringstream()).str(); }

  std::ostringstream text;
  std::shared_ptr<spdlog::sinks::ostream_sink_mt> sink =
      std::make_shared<spdlog::sinks::ostream_sink_mt>(text);
};

// One part of a reply is wrong. It keeps its old value, and everything else is applied. The log mentions it
// once, and the player is requested again.
TEST(Replies, OneWrongThingStaysAsItWas) {
  GameState state;
  GameWork& game = state.game;
  state.SetClock(100000);
  const auto numbers = [&] {
    return fmt::format(
        "exp {} qmp {} area {} wow {} notes {} harvest {} skin {}", game.playerWork()->rankExp(),
        game.walkingPoints().current(), game.profile().totalBlockArea, game.rangePaint().readyAt() - 43200,
        game.notes().remainCount(), game.harvest().earned(), game.playerWork()->skinWork->skinId);
  };
  const auto reply = [](int number) {
    records::Player player = GameState::Aoi();
    player.rankExp = player.totalBlockArea = std::to_string(number);
    player.gold = player.harvest->earned = player.noteRemain->count = player.skinId = number;
    player.qmp = {number, 100000};
    player.wow = {number};
    return player;
  };
  const struct {
    std::function<void(records::Player&)> spoil;
    const char* numbers;
    const char* logged;
  } cases[] = {
      {[](auto&) {}, "exp 2 qmp 2 area 2 wow 2 notes 2 harvest 2 skin 2", ""},
      {[](auto& p) { p.rankExp = "2O"; }, "exp 1 qmp 2 area 2 wow 2 notes 2 harvest 2 skin 2", "rankExp"},
      {[](auto& p) { p.totalBlockArea = ""; }, "exp 2 qmp 2 area 1 wow 2 notes 2 harvest 2 skin 2",
       "totalBlock"},
      {[](auto& p) { p.qmp.reset(); }, "exp 2 qmp 1 area 2 wow 2 notes 2 harvest 2 skin 2", "no qmp"},
      {[](auto& p) { p.wow.reset(); }, "exp 2 qmp 2 area 2 wow 1 notes 2 harvest 2 skin 2", "no wow"},
      {[](auto& p) { p.noteRemain.reset(); }, "exp 2 qmp 2 area 2 wow 2 notes 1 harvest 2 skin 2", "no note"},
      {[](auto& p) { p.harvest.reset(); }, "exp 2 qmp 2 area 2 wow 2 notes 2 harvest 1 skin 2", "no harvest"},
      {[](auto& p) { p.skinId = 77; }, "exp 2 qmp 2 area 2 wow 2 notes 2 harvest 2 skin 1", "skin 77"},
  };
  LogLines log;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.numbers);
    for (const bool isFirstTime : {true, false}) {
      game.InitializeWork();
      state.SetClock(100000);
      game.ReflectPlayer(reply(1));
      state.SetClock(100001);
      game.outdated() = {};
      records::Player second = reply(2);
      c.spoil(second);
      game.ReflectPlayer(second);
      EXPECT_EQ(numbers(), c.numbers);
      EXPECT_EQ(game.wallet().gold(), 2);
      const std::string logged = log.Take();
      if (isFirstTime) {
        EXPECT_THAT(logged, HasSubstr(c.logged));
      } else {
        EXPECT_EQ(logged, "") << "only once";
      }
      const bool isUnknownId = std::string(c.logged).starts_with("skin");
      EXPECT_EQ(game.outdated().player, *c.logged != 0 && !isUnknownId);
    }
  }
}

// When a reply got lost, the server repeats it for the next attempt. By then, it may be outdated.
TEST(Replies, AnOldOneBringsNoFormerNotesBack) {
  GameState state;
  state.game.InitializeWork();
  for (const auto& [second, title] : {std::pair(100001, "new"), {100000, "old"}}) {
    state.SetClock(second);
    records::Note note;
    note.title = title;
    state.game.notes().Reflect(std::nullopt, {{note}});
  }
  EXPECT_EQ(state.game.notes().recent()->front().title, "new");
}

TEST(Replies, WalkStonesAndBadges) {
  GameState state;
  GameWork& game = state.game;
  state.SetClock(10);
  game.wallet().ReflectWalkStone(records::WalkStone{"9000000000", "5"});
  game.badges().Reflect(records::BadgeCountResult{1, 2, 3});
  game.outdated() = {};
  state.SetClock(20);
  game.wallet().ReflectWalkStone(records::WalkStone{"much", "6"});
  game.badges().Reflect(records::BadgeCountResult{{}, 7, {}});
  EXPECT_EQ(game.wallet().walkStone(), 9000000006);
  EXPECT_TRUE(game.outdated().walkStone);
  EXPECT_EQ(game.badges().presentBox(), 1);
  EXPECT_EQ(game.badges().achievementUnlock(), 7);
  EXPECT_FALSE(game.outdated().badgeCount);

  state.SetClock(15);  // older than the previous reply
  game.badges().Reflect(records::BadgeCountResult{0, 0, 0});
  EXPECT_TRUE(game.outdated().badgeCount && game.outdated().soon);
}

TEST(Replies, EfficaciesWidenTheCircle) {
  GameState state;
  GameWork& game = state.game;
  state.SetClock(1000);
  game.ReflectPlayer(GameState::Aoi());
  EXPECT_EQ(game.circle().radius(), 30);
  const FieldEfficacies::Efficacies both = {{1, 1000, 100}, {99, 1000, 100}, {2, 900, 150}, {3, 1000, 100}};
  game.efficacies().Reflect(both);
  EXPECT_EQ(game.circle().radius(), (30 + 10) * 1.5f * 2);
  EXPECT_EQ(game.efficacies().Find(masterdata::EfficacyKind::CircleRangeUp)->fieldEfficacyDataId, 2)
      << "the last of a kind";
  EXPECT_TRUE(game.efficacies().ContainsEfficacyKind(masterdata::EfficacyKind::AutoPaint));

  const std::pair<int, float> moments[] = {{899, 30},   {900, 60},  {999, 60},  {1000, 120},
                                           {1049, 120}, {1050, 60}, {1099, 60}, {1100, 30}};
  for (const auto& [time, radius] : moments)
    EXPECT_EQ(game.circle().GetRadiusByUnixTime(time), radius) << time;

  game.efficacies().Reflect(std::nullopt);
  EXPECT_EQ(game.circle().radius(), 120) << "the reply has left them out";
  game.efficacies().Reflect(FieldEfficacies::Efficacies{});
  EXPECT_EQ(game.circle().radius(), 30);
}

// The wider circle also counts for a walk in the background.
TEST(Replies, ConvenientFunctionsWidenEveryCircle) {
  GameState state;
  GameWork& game = state.game;
  game.ReflectPlayer(GameState::Aoi());
  for (const auto& [rankExp, radius] : {std::pair(0, 30), {100, 40}, {250, 100}}) {
    game.ReflectRankExp(rankExp);
    EXPECT_EQ(game.circle().radius(), radius);
    EXPECT_EQ(game.circle().GetRadiusByUnixTime(1000), radius);
  }
}

TEST(Replies, SkinsComeInAllTheirColours) {
  GameState state;
  state.game.skins().Reflect(std::vector<std::int32_t>{2, 88, 1});
  std::vector<int> ids;
  for (const auto& [id, skin] : state.game.skins().all()) ids.push_back(skin->skinId);
  EXPECT_THAT(ids, ElementsAre(1, 2));
}

TEST(Replies, SectionsThatAreNearlyPainted) {
  GameState state;
  GameWork& game = state.game;
  const struct {
    int level;
    const char* id;
    int percent;
    bool reload;
  } cases[] = {{2, "a", 79, false},  {2, "a", 85, true},  {2, "a", 90, false}, {2, "b", 99, true},
               {2, "c", 100, false}, {3, "d", 85, false}, {2, "a", 10, false}, {2, "a", 90, false}};
  for (const auto& c : cases) EXPECT_EQ(game.blockPaints().Set(c.level, c.id, c.percent), c.reload) << c.id;
  EXPECT_EQ(game.blockPaints().Find(2, "a")->percent, 90) << "not an answer from before";
  game.blockPaints().Set(2, "e", 0, false);
  game.blockPaints().Set(2, "f", 0, true);
  EXPECT_FALSE(game.blockPaints().Find(2, "e")->isBegun);
  EXPECT_TRUE(game.blockPaints().Find(2, "f")->isBegun) << "less than a percent";
  game.blockPaints().SetUnknown(2, "a");
  EXPECT_FALSE(game.blockPaints().Find(2, "a")->percent);
  EXPECT_EQ(game.blockPaints().Find(2, "b")->percent, 99);
  EXPECT_FALSE(game.blockPaints().Find(2, "d"));
}

}  // namespace
