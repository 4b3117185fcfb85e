#include "app/purchases/test_purse.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "screens/kit/screen_view.h"
#include "state/game/game_work_updater.h"
#include "state/game/reading/hooks.h"
#include "state/game/session/notes.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/on_the_map.h"
#include "ui/dialogs/client_text.h"

namespace App {
namespace {

using testing::HasSubstr;

// How the player uses a shop: by the words and prices that stand there.
namespace Customer {

engine::Object& Layer() { return *UI::UIRoot::FindRoot("Root Main"); }
// Neither moving nor waiting for an answer.
bool IsFree() {
  const auto* view = Layer().GetInChildren<Sequence::ScreenView>();
  return !Fwk::Scene::BackKey::instance()->isLocked() && view != nullptr && view->m_CanvasGroup->takesHits();
}
std::int64_t Stones() { return Work::GameWork::instance()->wallet().walkStone(); }

void Enter(WholeGame& game, const std::string& shop) {
  game.flow().RequestChange(shop, true, false);
  game.RunUntil([&] { return game.IsOpen(shop) && IsFree() && game.Words().empty(); });
}

// The button of the offer that says so above it, or on its shelf.
engine::Button& Offer(const std::string& words) {
  for (auto* button : Layer().GetAllInChildren<engine::Button>()) {
    if (button->object().name != "ButtonBuy") continue;
    engine::Object& offer = *button->object().parent();
    for (engine::Object* place : {&offer, offer.parent()->parent()}) {
      for (const auto* text : place->GetAllInChildren<engine::Text>()) {
        if (text->text() == words) return *button;
      }
    }
  }
  throw std::runtime_error("no offer of " + words);
}

TestPurse& Purse(WholeGame& game) {
  game.RunUntil([&] { return !game.InWindows<TestPurse>().empty(); });
  return *game.InWindows<TestPurse>().front();
}
void Pay(WholeGame& game, int card = 0) {
  TestPurse& purse = Purse(game);
  for (int i = 0; i < card; ++i) purse.OnClickCard();
  purse.OnClickPay();
}

// The window that comes up, which is closed; nothing where the shop goes on without one.
std::string Read(WholeGame& game) {
  game.RunUntil([&] { return game.InWindows<TestPurse>().empty() && IsFree(); });
  const std::string words = game.Words();
  game.RunUntil([&] { return game.Press(), game.InWindows<engine::Button>().empty() && IsFree(); });
  return words;
}

}  // namespace Customer

struct ShopTest : OnTheMap {
  std::int64_t StonesOnServer() {
    bool isTold = false;
    Work::GameWorkUpdater::GetWalkStone([&] { isTold = true; });
    game.RunUntil([&] { return isTold; });
    return Customer::Stones();
  }
  std::string Read() { return Customer::Read(game); }
  void Tap(engine::Button& button) {
    for (const bool pressed : {true, false})
      game.ui.events.Feed({.id = 1, .position = button.object().position(), .pressed = pressed});
  }
};

TEST_F(ShopTest, EveryWayToPayEndsInAClearWord) {
  struct End {
    const char* way;
    int card;  // -1: none
    const char* says;
    int stones;
  };
  const End kEnds[] = {{"cancelled", -1, "", 0},
                       {"bought", 0, "あゆみ石80個を購入しました", 80},
                       {"refused", 1, "購入の途中で問題が起きました", 0},
                       {"bought again", 0, "あゆみ石80個を購入しました", 80},
                       {"waits for approval", 2, "購入は承認を待っています", 0},
                       {"already waits", -1, "購入の途中で問題が起きました", 0}};
  Customer::Enter(game, "WalkStoneShop");
  for (const End& end : kEnds) {
    SCOPED_TRACE(end.way);
    const auto before = Customer::Stones();
    Tap(Customer::Offer("80個"));
    Tap(Customer::Offer("260個"));  // a hasty finger
    if (end.way != std::string("already waits"))
      end.card >= 0 ? Customer::Pay(game, end.card) : Customer::Purse(game).OnClickCancel();
    const std::string words = Read();
    EXPECT_THAT(words, HasSubstr(end.says));
    EXPECT_EQ(words.empty(), end.says == std::string()) << words;
    EXPECT_EQ(Customer::Stones(), before + end.stones);
    EXPECT_EQ(StonesOnServer(), before + end.stones);
  }
}

// Bought on another device, while the page is open.
TEST_F(ShopTest, WhatHasGoneFromSaleIsNotPaid) {
  Customer::Enter(game, "WalkStoneShop");
  ChangeOnServer([](server::Call& call) { call.Put("stone-purchases", "1", {{"count", 1}, {"period", 0}}); });
  Customer::Offer("はじめての一歩パック").Click();
  EXPECT_THAT(Read(), HasSubstr("この商品の販売は終わりました"));
  EXPECT_TRUE(Customer::Offer("今週のおさんぽパック").interactable()) << "is there instead";
}

TEST_F(ShopTest, NotesAreCountedAtOnce) {
  Customer::Enter(game, "ConvenientFunction");
  for (auto* tab : Customer::Layer().GetAllInChildren<engine::Toggle>())
    tab->Set(true);  // the last one stays
  const auto notes = Work::GameWork::instance()->notes().remainCount();
  Customer::Offer("メモ30枚").Click();
  Customer::Pay(game);
  EXPECT_THAT(Read(), HasSubstr("メモ30枚を購入しました"));
  EXPECT_EQ(Work::GameWork::instance()->notes().remainCount(), notes + 30);
}

// ---- Blocks that the player passed

TEST_F(ShopTest, BatchPaintPaintsWhatWasPassedThoughTheFirstAnswerIsLost) {
  using Field::Maps::CityBlockManager;
  Customer::Enter(game, "ConvenientFunction");
  Customer::Offer("50ブロックまで").Click();
  EXPECT_THAT(Read(), HasSubstr("まとめて塗るブロックがありません"));

  std::string passed;
  game.RunUntil([&] {
    CityBlockManager::instance()->ForEachBlock([&](const auto& block) {
      if (!block.painted()) passed = block.uniqId();
    });
    return !passed.empty();
  });
  ChangeOnServer([&](server::Call& call) { call.Put("reserved", passed, call.now); });
  Customer::Offer("50ブロックまで").Click();
  game.RunUntil([&] { return game.InWindows<engine::Button>().size() == 2; });
  EXPECT_THAT(game.Words(), HasSubstr("1ブロックを、￥160で"));
  game.Press();
  Customer::Purse(game);
  server.Misbehave({.kind = server::Fault::LoseAnswer, .path = "/my/walkStonesShop"});
  Customer::Pay(game);
  EXPECT_THAT(Read(), HasSubstr("1ブロックをまとめて塗りました"));
  EXPECT_TRUE(CityBlockManager::instance()->GetBlock(passed)->painted());
}

// ---- A place that chance chooses

struct RandomPlaceTest : ShopTest {
  static constexpr int kPrice = 15;
  RandomPlaceTest() {
    Customer::Enter(game, "WalkStoneShop");
    Customer::Offer("80個").Click();
    Customer::Pay(game);
    Read();
    Fwk::Scene::BackKey::instance()->CallBackKey();
    RunUntilMap();
    Work::hooks.statistics.spentWalkStones = [this](const char*, std::int64_t stones) { spent += stones; };
    Customer::Enter(game, "ConvenientFunction");
  }
  void Draw() {
    Customer::Offer("どこかのブロック").Click();
    game.RunUntil([&] { return !game.InWindows<engine::Button>().empty(); });
    game.Press();
  }
  std::int64_t spent = 0;
};

TEST_F(RandomPlaceTest, IsShownOnTheMapAfterItsBox) {
  Draw();
  game.RunUntil([&] { return game.IsOpen("GachaBoxOpening") && HasButton("ButtonBack"); });
  ButtonOfScreen("ButtonBack").Click();
  RunUntilMap();
  EXPECT_FALSE(game.flow().Back()) << "the shop isn't below";
  EXPECT_EQ(spent, kPrice);
  const auto stones = Customer::Stones();
  EXPECT_EQ(StonesOnServer(), stones);
}

TEST_F(RandomPlaceTest, CostsNothingWhereNoneWasFound) {
  const auto stones = Customer::Stones();
  server.Misbehave({.path = "/my/states/random", .status = 400, .code = 1401});
  Draw();
  game.RunUntil(
      [&] { return game.Words().find("もう一度試す") != std::string::npos || (game.Press(), false); });
  EXPECT_EQ(StonesOnServer(), stones);
  game.Press();
  game.RunUntil([&] { return game.IsOpen("GachaBoxOpening"); });
  EXPECT_EQ(spent, kPrice);
}

TEST_F(RandomPlaceTest, LeavesThePlayerInTheShopWhereTheAnswerHasNoPlace) {
  server.Misbehave({.kind = server::Fault::Omit, .path = "/my/states/random", .part = "random"});
  Draw();
  game.RunUntil([&] { return !game.Words().empty() && Customer::IsFree(); });
  const std::string words = Read();
  EXPECT_THAT(words, HasSubstr("残りのあゆみ石は" + std::to_string(StonesOnServer()) + "個です"));
  EXPECT_TRUE(game.IsOpen("ConvenientFunction"));
}

// ---- Deaths

// The game dies so many frames after the player has paid: what was bought is there at the next start, once.
TEST(ShopDeaths, LoseAndDoubleNothing) {
  engine::TempFolder folder;
  server::GameServer server(
      {.data = folder.path / "server.db", .masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  std::int64_t stones = -1;
  for (const int frames : {0, 1, 2, 4, 8, -1}) {
    WholeGame game(server.address(), folder.path);
    game.RunUntilScreen("Home");
    if (stones >= 0) game.RunUntil([&] { return Customer::Stones() == stones + 80; });
    for (int i = 0; i < 60; ++i) game.engine.Step(game.kFrame);
    EXPECT_TRUE(stones < 0 || Customer::Stones() == stones + 80);
    if (frames < 0) break;
    game.RunUntil(
        [&] { return game.Press(), game.InWindows<engine::Button>().empty() && Customer::IsFree(); });
    Customer::Enter(game, "WalkStoneShop");
    stones = Customer::Stones();
    Customer::Offer("80個").Click();
    Customer::Pay(game);
    for (int i = 0; i < frames; ++i) game.engine.Step(game.kFrame);
  }
}

}  // namespace
}  // namespace App
