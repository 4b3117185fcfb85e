#include "save/progress.h"
#include "state/game/efficacies/efficacy_work.h"
#include "state/game/items/reward_work.h"
#include "tests/state/game/game_state.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Returns short descriptions of all waiting announcements.
std::vector<std::string> Announced(GameWork& game) {
  std::vector<std::string> lines;
  while (const auto announce = game.announces().Dequeue()) {
    if (const auto* rankup = std::get_if<RankupAnnounce>(&*announce))
      lines.push_back(fmt::format("rank {} to {}", rankup->oldRank, rankup->newRank));
    if (const auto* function = std::get_if<GameFunctionAnnounce>(&*announce))
      lines.push_back(fmt::format("menu {}", static_cast<int>(function->type)));
    if (const auto* bonus = std::get_if<BlockBonusAnnounce>(&*announce))
      lines.push_back("bonus of " + bonus->blockBonuses.block->id);
    if (const auto* field = std::get_if<FieldAnnounce>(&*announce))
      lines.push_back(fmt::format("message {}", field->message->id));
  }
  return lines;
}

TEST(Rank, RisesWithExperience) {
  GameState state;
  GameWork& game = state.game;
  using Item = GameFunction::Item;
  game.functions().conditionSetting = {
      Item{GameFunction::Type::RootMenu, GameFunction::Condition::PlayerRank, 1},
      Item{GameFunction::Type::MapMenu, GameFunction::Condition::None, 0},
      Item{GameFunction::Type::MainMenu, GameFunction::Condition::PlayerRank, 9},
      Item{GameFunction::Type::MainMenu, GameFunction::Condition::PlayerRank, 2}};
  game.ReflectPlayer(GameState::Aoi());
  const PlayerWork& player = *game.playerWork();
  std::int64_t walkStones = 0;
  game.onWalkStonesEarned.Add([&](const std::string&, std::int64_t earned) { walkStones += earned; });
  EXPECT_TRUE(game.functions().IsActive(GameFunction::Type::RootMenu));
  const struct {
    std::int64_t rankExp;
    int rank;
    float bar, radius;
    std::vector<std::string> announced;
  } cases[] = {{99, 1, .99f, 30, {}},
               {50, 1, .99f, 30, {}},  // an older reply
               {100, 2, 0, 40, {"rank 1 to 2", "menu 3"}},
               {175, 2, .5f, 40, {}},
               {1000, 3, 1, 50, {"rank 2 to 3"}},  // the bar of the last rank stays full
               {2000, 3, 1, 50, {}}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.rankExp);
    game.ReflectRankExp(c.rankExp);
    EXPECT_EQ(player.rank(), c.rank);
    EXPECT_FLOAT_EQ(player.gaugeRankBar(), c.bar);
    EXPECT_EQ(player.playerCircleRadius(), c.radius);
    EXPECT_EQ(Announced(game), c.announced);
  }
  EXPECT_FALSE(game.functions().IsActive(GameFunction::Type::MapMenu));
  EXPECT_EQ(walkStones, 30);
}

// The rank at the beginning of a session isn't announced. A player with too little experience for any rank
// has the lowest one.
TEST(Rank, BeginsInSilence) {
  for (const auto& [rankExp, rank] : {std::pair("1000", 3), std::pair("-5", 1)}) {
    GameState state;
    records::Player player = GameState::Aoi();
    player.rankExp = rankExp;
    state.game.ReflectPlayer(player);
    EXPECT_EQ(state.game.playerWork()->rank(), rank);
    EXPECT_THAT(Announced(state.game), IsEmpty());
  }
}

// The game may end before a rank is celebrated, or the player may reach it while the game is closed.
TEST(Rank, IsCelebratedAtTheNextStartUnlessThePlayerSawIt) {
  GameState state;
  records::Player player = GameState::Aoi();
  const auto start = [&](const char* rankExp) {
    state.game.InitializeWork();
    player.rankExp = rankExp;
    state.game.ReflectPlayer(player);
    return Announced(state.game);
  };
  EXPECT_THAT(start("100"), IsEmpty());
  state.game.ReflectRankExp(1000);
  EXPECT_THAT(start("1000"), ElementsAre("rank 2 to 3"));
  EXPECT_THAT(start("1000"), ElementsAre("rank 2 to 3"));
  state.save.progress.SetCelebratedRank(3);
  EXPECT_THAT(start("1000"), IsEmpty());
}

// A new player must not continue the first walk that another player has left unfinished.
TEST(Progress, EachPlayerOfADeviceBeginsWithNothing) {
  GameState state;
  const save::Progress& progress = state.save.progress;
  const auto play = [&](const std::string& id) {
    state.game.InitializeWork();
    records::Player player = GameState::Aoi();
    player.id = id;
    state.game.ReflectPlayer(player);
  };
  play("aoi");
  state.save.progress.SetMessageHistory(11);
  state.save.progress.RequestTutorial(1);
  play("aoi");
  EXPECT_TRUE(progress.CheckMessageHistory(11));
  EXPECT_EQ(progress.tutorialKind(), 1);
  play("ren");
  EXPECT_FALSE(progress.CheckMessageHistory(11));
  EXPECT_EQ(progress.tutorialKind(), 0);
  EXPECT_EQ(progress.playerRank(), 1);
}

TEST(Announcements, NothingTwice) {
  GameState state;
  GameWork& game = state.game;
  const auto bonus = [](const char* id) {
    return records::BlockBonus{records::BlockBonusBlock{id, "", 0}, {}};
  };
  auto row = std::make_shared<masterdata::Message>();
  row->id = 4;
  game.announces().EnqueueBlockBonus({bonus("a"), bonus("b"), bonus("a"), {}});
  game.announces().EnqueueField(row);
  game.announces().Enqueue(RankupAnnounce{1, 2});
  game.announces().EnqueueField(row);
  EXPECT_TRUE(game.announces().ExistsRankup());
  EXPECT_THAT(Announced(game), ElementsAre("bonus of a", "bonus of b", "message 4", "rank 1 to 2"));
  EXPECT_FALSE(game.announces().ExistsRankup());
  game.announces().EnqueueBlockBonus({bonus("a")});
  game.announces().EnqueueField(row);
  EXPECT_THAT(Announced(game), ElementsAre("message 4")) << "a message may come again, a bonus may not";
}

TEST(Items, WhatTheyAreAndWhetherTheyCanBeUsed) {
  GameState state;
  const auto tool = ItemFactory::CreateItemWork(state.database, 5, 9, true);
  EXPECT_EQ(tool->textureName, "ItemIcon_000000042");
  EXPECT_EQ(tool->detailedTextureName, "");
  EXPECT_EQ(tool->name, "text 50");
  EXPECT_TRUE(tool->isFull());
  EXPECT_EQ(ItemFactory::CreateItemWork(state.database, 6), nullptr) << "of no kind that is shown";
  EXPECT_EQ(ItemFactory::CreateItemWork(state.database, 1234), nullptr);

  const auto efficacies = EfficaciesOf(state.database, tool->efficacyGroupId);
  ASSERT_EQ(efficacies.size(), 2u) << "the second slot isn't the field's";
  EXPECT_EQ(efficacies[1].name, "text 9");

  const PlayerCondition onMap(state.database, state.game.efficacies(), true),
      inBattle(state.database, state.game.efficacies(), false);
  EXPECT_EQ(onMap.CanUseItem(*tool), PlayerCondition::Yes);
  EXPECT_FALSE(onMap.Runs(*tool));
  EXPECT_EQ(inBattle.CanUseItem(*tool), PlayerCondition::No);
  state.game.efficacies().Reflect(FieldEfficacies::Efficacies{{2, 0, 100}});
  EXPECT_EQ(onMap.CanUseItem(*tool), PlayerCondition::Partly) << "the circle is wide already";
  EXPECT_TRUE(onMap.Runs(*tool));
  state.game.efficacies().Reflect(FieldEfficacies::Efficacies{{2, 0, 100}, {3, 0, 100}});
  EXPECT_EQ(onMap.CanUseItem(*tool), PlayerCondition::No);
}

using Failure = RewardWork::FailureReason;
using Kind = QuestIconKind;

TEST(Rewards, CurrenciesShareALine) {
  const auto line = [](auto... args) { return std::make_shared<const RewardWork>(args...); };
  const auto stones = line(Kind::WalkStone, 0, 10), item = line(Kind::Item, 5, 1),
             lost = line(Kind::Gold, 0, 7, false, 0, false, Failure::Expire);
  const auto merged =
      RewardWork::Merge({lost, line(Kind::Gold, 0, 100), item, line(Kind::Gold, 0, 50), stones});
  ASSERT_EQ(merged.size(), 4u);
  EXPECT_EQ(merged[0]->count(), 150);
  EXPECT_THAT(std::vector(merged.begin() + 1, merged.end()), ElementsAre(stones, lost, item));
  EXPECT_EQ(line(Kind::Gold, 0, 1234567)->nameCount(), "SYSTEM_GOLD ×1,234,567");
}

TEST(Rewards, ThingsOfAKindShareALineIfTheSameHasHappenedToThem) {
  const auto line = [](auto... args) { return std::make_shared<const RewardWork>(args...); };
  const auto lost = line(Kind::Item, 5, 1, false, 1), sent = line(Kind::Item, 5, 4, false, 0, true);
  const auto merged = RewardWork::Merge(
      {line(Kind::Item, 5, 1), lost, line(Kind::Item, 6, 1), sent, lost, line(Kind::Item, 5, 2, true)});
  ASSERT_EQ(merged.size(), 4u);
  EXPECT_EQ(merged[0]->count(), 3);
  EXPECT_TRUE(merged[0]->isNew());
  EXPECT_EQ(merged[1]->count(), 2);
  EXPECT_EQ(merged[1]->destroyCount(), 2);
  EXPECT_EQ(merged[2]->kind(), 6);
  EXPECT_EQ(merged[3], sent);
}

TEST(Rewards, WhatWentWrong) {
  const struct {
    Kind type;
    int destroyed;
    bool sent;
    std::optional<Failure> failure;
    const char *over, *note;
  } cases[] = {
      {Kind::Item, 0, false, Failure::Expire, "REWARD_EXPIRE_NOTE", "REWARD_EXPIRE_NOTE"},
      {Kind::Item, 0, true, Failure::SpaceNone, "REWARD_BOX_OVER", "REWARD_BOX_OVER_NOTE"},
      {Kind::Item, 0, false, Failure::ItemOverMax, "REWARD_STOCK_OVER", "REWARD_STOCK_OVER_NOTE"},
      {Kind::WalkStone, 0, false, Failure::FreeWalkStoneFailure, "REWARD_GEM_FAIL", "REWARD_GEM_FAIL_NOTE"},
      {Kind::Item, 3, true, Failure::Other, "", ""},
      {Kind::WalkStone, 0, true, {}, "REWARD_GEM_FAIL", "REWARD_GEM_FAIL"},
      {Kind::TreasureBoxKey, 0, true, {}, "REWARD_KEY_FAIL", "REWARD_KEY_FAIL"},
      {Kind::Item, 3, true, {}, "REWARD_BOX_OVER", "REWARD_BOX_OVER"},
      {Kind::Item, 3, false, {}, "REWARD_STOCK_OVER", "REWARD_STOCK_OVER"},
      {Kind::Item, 0, false, {}, "", ""},
  };
  for (const auto& c : cases) {
    const RewardWork reward(c.type, 5, 1, false, c.destroyed, c.sent, c.failure);
    EXPECT_EQ(RewardWork::ReceiveErrorTextId(&reward, true), c.over);
    EXPECT_EQ(RewardWork::ReceiveErrorTextId(&reward, false), c.note);
  }
}

}  // namespace
