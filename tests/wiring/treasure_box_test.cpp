#include "engine/render/screen.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/look/box_models.h"
#include "network/services/debug.h"
#include "server/treasure.h"
#include "state/game/session/bag.h"
#include "state/game/session/circle.h"
#include "state/game/session/found_boxes.h"
#include "state/game/session/item_box.h"
#include "tests/wiring/items.h"
#include "tests/wiring/on_the_map.h"
#include "ui/field_dialogs/item_box_expansion_dialog.h"
#include "ui/items/item_detail.h"

namespace wiring {
namespace {

using ui::ItemDetail;
using Items = std::vector<network::records::Block::CriterionBoxItem>;

constexpr int kUnknown = 7;

// A box that the player has found on the way.
struct TreasureBox : OnTheMap {
  void OpenBox(Items items, const std::string& blockId = "a block") {
    game.state->work.boxes().Add({{blockId, {1, std::move(items), 3}}});
    game.RunUntilScreen("TreasureBoxOpening");
    began = Now();
  }
  double Now() const { return game.engine.clock().realtime; }
  static bool IsFinished() { return HasButton("ButtonBack"); }
  static std::size_t Shown() {
    return ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<ui::RewardIcon>().size();
  }
  static ItemDetail* Detail() { return ui::UIRoot::FindRoot("Root System")->GetInChildren<ItemDetail>(); }
  void Tap() {
    for (const bool pressed : {true, false})
      game.ui.events.Feed({.id = 1, .position = glm::vec2(engine::Screen::size()) * .9f, .pressed = pressed});
  }

  double began = 0;
};

TEST_F(TreasureBox, NewThingsAreExplainedOneByOne) {
  OpenBox({{kCandy, 1, true}, {kUnknown, 1, true}, {kAcorn, 2, true}});
  for (const std::size_t shown : {2, 3}) {  // 2 and 3, as the stones are shown first
    game.RunUntil([&] { return Detail() != nullptr && game.CanPress(); });
    EXPECT_EQ(Shown(), shown);
    EXPECT_FALSE(IsFinished());
    EXPECT_FALSE(ui::BackKey::instance()->isLocked());
    ui::BackKey::instance()->PressBackKey();
    game.RunUntil([&] { return Detail() == nullptr; });
  }
  game.RunUntil([&] { return IsFinished(); });
  EXPECT_EQ(Shown(), 3u) << "nobody knows the third";
  ButtonOfScreen("ButtonBack").Click();
  RunUntilMap();
}

TEST_F(TreasureBox, ATapSkipsWhatGoesByItselfButNotAtOnce) {
  OpenBox({{kAcorn, 2, true}, {kPebble, 1, true}});
  Tap();
  EXPECT_EQ(Shown(), 0u);
  game.RunUntil([&] { return Now() - began > .55; });
  EXPECT_EQ(Shown(), 0u) << "the first tap was meant for the map";
  Tap();
  game.engine.Step(game.kFrame);
  game.engine.Step(game.kFrame);
  EXPECT_EQ(Shown(), 3u);
  EXPECT_TRUE(IsFinished());
  EXPECT_EQ(Detail(), nullptr);
}

TEST_F(TreasureBox, ASkipLeavesTheFirstNewThingItsTime) {
  OpenBox({{kCandy, 1, true}, {kAcorn, 2, true}});
  game.RunUntil([&] { return Now() - began > 1.3; });  // the large picture of the candy is there
  Tap();
  game.RunUntil([&] { return Detail() != nullptr && game.CanPress(); });
  EXPECT_GT(Now() - began, 2);
  ui::BackKey::instance()->PressBackKey();
  game.RunUntil([&] { return Detail() == nullptr; });
  game.engine.Step(game.kFrame);
  EXPECT_TRUE(IsFinished()) << "the acorns aren't explained";
}

// The server is told that the player has seen the new items, and a candy has its usual effect.
TEST_F(TreasureBox, WhatIsInItCanBeUsed) {
  state::GameWork& state = game.state->work;
  std::make_shared<network::services::Debug::DebugAddItem>()->Post({"", kCandy, 1}, nullptr);
  const auto candy = [&] { return state.bag().Find(kCandy); };
  game.RunUntil([&] { return candy() != nullptr; });
  EXPECT_TRUE(candy()->isNew);
  OpenBox({{kCandy, 1, true}});
  game.RunUntil([&] { return game.CanPress(); });
  game.RunUntil([&] { return !candy()->isNew; });
  const float radius = state.circle().radius();
  game.Press();  // presses "Use"
  game.RunUntil([&] { return game.Words().find("サークルが広がりました") != std::string::npos; });
  EXPECT_EQ(state.circle().radius(), radius + 10);
  EXPECT_EQ(candy(), nullptr) << "it was the only one";

  std::make_shared<network::services::Debug::DebugAddItem>()->Post({"", kCandy, 1}, nullptr);
  game.RunUntil([&] { return candy() != nullptr; });
  ui::ItemDetail::Show(std::make_shared<state::RewardWork>(game.state->tables, kCandy, 1));
  EXPECT_THAT(game.Words(), testing::HasSubstr("同じ効果が続いています"));
  EXPECT_FALSE(game.InWindows<ui::ItemDetail>().front()->m_ActionButton->activeSelf());
}

TEST_F(TreasureBox, AClothMakesTheItemBoxLarger) {
  const auto& box = game.state->work.itemBox();
  EXPECT_EQ(box.maxInventoryCount(), 100);
  std::make_shared<network::services::Debug::DebugAddItem>()->Post({"", 500002000, 1}, nullptr);
  game.RunUntil([&] { return box.GetExpansionItemWork() != nullptr; });
  std::vector<std::string> answers;
  const auto open = [&] {
    ui::ItemBoxExpansionDialog::Open({.onSuccess = [&] { answers.emplace_back("larger"); },
                                      .onFailure = [&](auto) { answers.emplace_back("no"); }});
    game.RunUntil([&] { return game.Press(), answers.size() == 1; });
    return std::exchange(answers, {})[0];
  };
  EXPECT_EQ(open(), "larger");
  EXPECT_EQ(box.maxInventoryCount(), 110);
  EXPECT_EQ(open(), "no") << "there was only one";
}

// In the end, the screen shows the total of all boxes.
TEST_F(TreasureBox, AllOfThemOpenInOneVisit) {
  auto& boxes = game.state->work.boxes();
  boxes.Add({{"first", {1, {{kAcorn, 2}}, 3}},
             {"second", {1, {{kPebble, 1}, {kAcorn, 1}}}},
             {"third", {1, {{kAcorn, 4, false, true}}, 5}},
             {"second", {1, {{kPebble, 1}}}}});
  game.RunUntilScreen("TreasureBoxOpening");
  game.RunUntil([] { return HasButton("ButtonNext"); });
  EXPECT_EQ(Shown(), 2u);
  EXPECT_FALSE(IsFinished());
  ButtonOfScreen("ButtonNext").Click();
  boxes.Add({{"found meanwhile", {1, {{kPebble, 5}}}}});
  game.RunUntil([] { return HasButton("ButtonOpenAll"); });
  ButtonOfScreen("ButtonOpenAll").Click();
  game.RunUntil([] { return IsFinished(); });
  std::vector<std::string> counts;
  std::string words;
  for (const auto* text : ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Text>()) {
    if (text->object().name == "Count") counts.push_back(text->text());
    words += text->text();
  }
  EXPECT_THAT(counts, testing::ElementsAre("×8", "×3", "×6", "×4"));
  EXPECT_THAT(words, testing::HasSubstr("受信箱にあります")) << "the last four";
  EXPECT_TRUE(boxes.unseen().empty());
  ButtonOfScreen("ButtonBack").Click();
  RunUntilMap();
}

// Two boxes wait next to the player's figure. Afterwards, the content of the first one flies to the figure.
// The other one vanishes in a puff, as the bag had no room.
TEST_F(TreasureBox, TheyComeToThePlayer) {
  const auto& models = *game.map->boxObjects;
  const auto standing = [&] {
    std::vector<int> found;
    models.live().ForEach([&](const std::string& id, const auto& box) {
      if (id.starts_with("found") || id.starts_with("DUMMY")) found.push_back(box.look().modelId);
    });
    return found;
  };
  game.state->work.boxes().Add({{"full", {3, {}, 5}}, {"no room", {1, {{kAcorn, 2, false, true}}}}});
  game.RunUntilScreen("TreasureBoxOpening");
  EXPECT_THAT(standing(), testing::ElementsAre(field::kWrappedBox, field::kWrappedBox));
  game.RunUntil([] { return HasButton("ButtonNext"); });
  ui::BackKey::instance()->PressBackKey();  // skips the other boxes
  game.RunUntil([] { return IsFinished(); });
  EXPECT_EQ(standing().size(), 2u) << "they wait for the player";
  ButtonOfScreen("ButtonBack").Click();
  RunUntilMap();
  game.RunUntil([&] { return standing().empty(); });
}

TEST_F(TreasureBox, AnImpatientReturnKeyOpensOneAfterTheOtherAndLeavesTimeToSeeThem) {
  auto& boxes = game.state->work.boxes();
  boxes.Add({{"first", {1, {{kAcorn, 2}}}}, {"second", {1, {{kPebble, 1}}}}, {"third", {1, {{kAcorn, 4}}}}});
  game.RunUntilScreen("TreasureBoxOpening");
  std::vector<double> seen;  // seconds for which a button has waited
  double since = 0;
  int frame = 0;
  game.RunUntil([&] {
    const bool waits = HasButton("ButtonNext") || HasButton("ButtonBack");
    if (waits && since == 0) since = Now();
    if (!waits && since != 0) seen.push_back(Now() - std::exchange(since, 0));
    if (++frame % 5 == 0) game.PressReturn();
    return game.flow().sequenceName() == "Home";
  });
  EXPECT_THAT(seen, testing::AllOf(testing::SizeIs(testing::Ge(2u)), testing::Each(testing::Ge(.5))));
  EXPECT_TRUE(boxes.unseen().empty());
  RunUntilMap();
}

// Nothing is painted behind the screens before the map.
TEST_F(TreasureBox, TheOneWhereTheGameStartsOpensOnTheMap) {
  town::Town town;
  const server::Tables tables(MASTERDATA_FOLDER);
  engine::GeoPoint start = app::kHomeTown + engine::GeoPoint{.03, 0};
  const auto hasBox = [&] {
    const auto around = town.BlocksTouched({start.latitude, start.longitude}, 12);
    return std::ranges::any_of(
        around, [&](const std::string& id) { return server::BoxOn(tables, id, *town.FindBlock(id)) != 0; });
  };
  while (!hasBox()) start.latitude += .0006;
  std::destroy_at(&game);
  ahead = std::chrono::hours(2);  // enough time to come here on foot: after a ride, the box would stay closed
  std::construct_at(&game, server.address(), folder.path);
  game.services.location->ExchangeSource(
      std::make_unique<engine::Walker>(start, [this] { return game.steering; }));
  game.WalkUntil([&] {  // otherwise seconds pass on the map before its blocks have come
    game.Press();
    return !game.state->work.boxes().unseen().empty();
  });
  game.RunUntilScreen("TreasureBoxOpening");
}

TEST(TreasureBoxes, WhoeverEndsTheGameSeesTheOthersAtTheNextStart) {
  engine::TempFolder folder;
  const server::GameServer server(
      {.data = folder.path / "server.db", .masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  {
    WholeGame game(server.address(), folder.path);
    game.RunUntilScreen("Home");
    game.state->work.boxes().Add({{"first", {1, {{kAcorn, 2}}}}, {"second", {1, {{kPebble, 7}}, 9}}});
    game.RunUntilScreen("TreasureBoxOpening");
    game.RunUntil([] { return OnTheMap::HasButton("ButtonNext"); });
  }
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("TreasureBoxOpening");
  const auto& left = game.state->work.boxes().unseen();
  ASSERT_EQ(left.size(), 1u);
  EXPECT_EQ(left[0].reward.items.at(0).count, 7);
  EXPECT_EQ(left[0].reward.freeWalkStoneCount, 9);
}

// The player can't leave before everything has come out. Until then, the block of the box takes no taps.
TEST_F(TreasureBox, TheBackKeyWaitsForTheBox) {
  field::CityBlockManager& city = *game.map->city;
  std::string blockId;  // a painted block that can be tapped
  game.RunUntil([&] {
    city.ForEachBlock([&](const auto& block) {
      if (block.painted() && block.canCommunicate()) blockId = block.uniqId();
    });
    return !blockId.empty();
  });
  city.GetBlock(blockId)->SetConnecting(true);
  OpenBox({{kAcorn, 2}}, blockId);
  ui::BackKey::instance()->PressBackKey();
  game.RunUntil([&] { return IsFinished(); });
  EXPECT_TRUE(game.IsOpen("TreasureBoxOpening"));
  EXPECT_TRUE(city.GetBlock(blockId)->connecting());
  ui::BackKey::instance()->PressBackKey();
  RunUntilMap();
  EXPECT_FALSE(city.GetBlock(blockId)->connecting());
}

}  // namespace
}  // namespace wiring
