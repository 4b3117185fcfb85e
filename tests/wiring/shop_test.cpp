#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/walk/speed_checker.h"
#include "framework/clock/time_manager.h"
#include "state/game/session/bag.h"
#include "state/game/session/notes.h"
#include "state/game/session/shop_offers.h"
#include "tests/wiring/customer.h"
#include "tests/wiring/items.h"
#include "tests/wiring/on_the_map.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/roots/waiting.h"

namespace wiring {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

struct ShopTest : OnTheMap {
  const Customer customer{game};
  void Tap(const engine::Component& target) {
    for (const bool pressed : {true, false})
      game.ui.events.Feed({.id = 1, .position = target.object().position(), .pressed = pressed});
  }
  // Waits, since the next tap would otherwise count as the second one of a double tap.
  void TakeABreath() {
    const double begin = game.engine.clock().realtime;
    game.RunUntil([&] { return game.engine.clock().realtime - begin > engine::EventSystem::kHaste; });
  }
  // Taps the words next to a button, and returns the words of the window that opens.
  std::string LookAt(const std::string& words) {
    for (const auto* text : customer.Layer().GetAllInChildren<engine::Text>()) {
      if (text->text() == words) Tap(*text);
    }
    game.RunUntil([&] { return game.CanPress(); });
    return game.Words();
  }
  void OpenRoom(std::size_t tab) {
    customer.Layer().GetAllInChildren<engine::Toggle>().at(tab)->Set(true);
    game.engine.Step(game.kFrame);  // lays out the new tab
  }
};

TEST_F(ShopTest, EveryWayToPayEndsInAClearWord) {
  struct End {
    const char* way;
    int card;  // index of the card that pays; -1: none
    const char* says;
    int stones;
  };
  const End kEnds[] = {{"cancelled", -1, "", 0},
                       {"bought", 0, "あゆみ石80個を購入しました", 80},
                       {"refused", 1, "代金は請求されていません", 0},
                       {"bought again", 0, "あゆみ石80個を購入しました", 80},
                       {"waits for approval", 2, "購入の承認を待っています", 0},
                       {"already waits", -1, "購入の承認を待っています", 0}};
  customer.Enter(screens::WalkStoneShop());
  for (const End& end : kEnds) {
    SCOPED_TRACE(end.way);
    const auto before = customer.Stones();
    TakeABreath();
    Tap(customer.Offer("80個"));
    Tap(customer.Offer("260個"));  // a hasty player also taps another offer
    if (end.way != std::string("already waits")) {
      app::TestPurse& purse = customer.Purse();
      EXPECT_FALSE(game.map->speed->enabled()) << "who pays isn't on the way";
      if (end.card >= 0) {
        customer.Pay(end.card);
      } else {
        purse.OnClickCancel();
      }
    }
    const std::string words = customer.Read();
    EXPECT_THAT(words, HasSubstr(end.says));
    EXPECT_EQ(words.empty(), end.says == std::string()) << words;
    EXPECT_EQ(customer.Stones(), before + end.stones);
    EXPECT_EQ(customer.AskForStones(), before + end.stones);
    EXPECT_TRUE(game.map->speed->enabled());
  }
}

// While the player pays, only requests in the background wait for the server.
TEST_F(ShopTest, NoQuestionAboutTheServerCoversThePayment) {
  customer.Enter(screens::WalkStoneShop());
  customer.Offer("80個").Click();
  customer.Purse();
  server.Misbehave({.kind = server::Fault::Reset, .path = "/my/", .times = 1 << 30});
  game.state->work.GetWalkStone(nullptr);
  const double begin = game.engine.clock().realtime;
  game.RunUntil([&] { return game.engine.clock().realtime - begin > 15; });
  EXPECT_THAT(game.InWindows<ui::UrgentMessageBox>(), testing::IsEmpty());
  customer.Pay();
  game.RunUntil([&] { return !game.InWindows<ui::UrgentMessageBox>().empty(); });
  EXPECT_THAT(game.Words(), HasSubstr("支払いは済んでいます"));
}

// The offer was bought on another device while the page is open.
TEST_F(ShopTest, WhatHasGoneFromSaleIsNotPaid) {
  customer.Enter(screens::WalkStoneShop());
  ChangeOnServer([](server::Call& call) { call.Put(server::kinds::kStonePurchases, "1 0", 1); });
  customer.Offer("はじめての一歩パック").Click();
  EXPECT_THAT(customer.Read(), HasSubstr("この商品の販売は終わりました"));
  EXPECT_TRUE(customer.Offer("今週のお散歩パック").interactable()) << "is there instead";
}

// The shop must neither offer what has been bought, nor show an old balance.
TEST_F(ShopTest, WhatArrivesLateRenewsTheShelvesAndClosesOpenOffers) {
  customer.Enter(screens::WalkStoneShop());
  customer.Offer("はじめての一歩パック").Click();
  customer.Purse();
  const auto stones = customer.Stones();  // before the purchase, as any reply may change them
  server.Misbehave({.kind = server::Fault::LoseAnswer, .path = "/my/walkStonesShop", .times = 1 << 30});
  customer.Pay();
  game.RunUntil([&] { return game.Words().find("支払いは済んでいます") != std::string::npos; });
  ui::Waiting::LeaveAll();
  game.RunUntil([&] { return customer.IsFree(); });
  customer.Offer("はじめての一歩パック").Click();
  EXPECT_THAT(customer.Read(), HasSubstr("支払いは済んでいます"));
  LookAt("260個");
  server.Behave();
  game.RunUntil([&] { return customer.Stones() > stones; });
  game.RunUntil([&] { return !ui::Dialog::IsAnyOpen(); });
  EXPECT_TRUE(customer.Offer("今週のお散歩パック").interactable());
}

// A bought offer is replaced by one that the player has already seen, so the shop isn't marked as having
// news.
TEST_F(ShopTest, ABoughtOfferLeavesNoMarkOfNews) {
  customer.Enter(screens::WalkStoneShop());
  customer.Offer("はじめての一歩パック").Click();
  customer.Pay();
  customer.Read();
  auto& offers = game.state->work.shopOffers();
  bool isTold = false;
  offers.Fetch(state::ShopOffers::ReflectType::Home, [&](const auto&) { isTold = true; });
  game.RunUntil([&] { return isTold; });
  EXPECT_FALSE(offers.CheckWalkStoneShopBadge());
}

TEST_F(ShopTest, NotesAreCountedAtOnce) {
  customer.Enter(screens::ConvenientFunction());
  for (auto* tab : customer.Layer().GetAllInChildren<engine::Toggle>()) tab->Set(true);  // opens the last tab
  const auto notes = game.state->work.notes().remainCount();
  customer.Offer("メモ30枚").Click();
  customer.Pay();
  EXPECT_THAT(customer.Read(), HasSubstr("メモ30枚を購入しました"));
  EXPECT_EQ(game.state->work.notes().remainCount(), notes + 30);
}

TEST_F(ShopTest, AutoPaintIsOnSaleAgainWhenItEnds) {
  customer.Enter(screens::ConvenientFunction());
  customer.Offer("30分").Click();
  customer.Pay();
  EXPECT_THAT(customer.Read(), HasSubstr("自動ペイント 30分を購入しました"));
  EXPECT_FALSE(customer.Offer("30分").isUsable());
  auto& time = *framework::TimeManager::instance();
  const auto end = time.GetUnixTimeMillisecond() + 31 * 60'000;
  game.RunUntil([&] {
    time.SetUnixTimeMillisecond(end);  // again, since each reply corrects the clock
    return customer.Offer("30分").isUsable();
  });
}

TEST_F(ShopTest, ATapBesideTheButtonTellsWhatIsInAProduct) {
  customer.Enter(screens::WalkStoneShop());
  const auto stones = customer.Stones();
  EXPECT_THAT(LookAt("260個"),
              AllOf(HasSubstr("あゆみ石260個"), HasSubstr("×260"),
                    HasSubstr("持っている数：" + std::to_string(stones)), HasSubstr("￥490")));
  game.Press();  // confirms the purchase
  customer.Pay();
  EXPECT_THAT(customer.Read(), HasSubstr("あゆみ石260個を購入しました"));
  EXPECT_EQ(customer.Stones(), stones + 260);
  EXPECT_THAT(LookAt("はじめての一歩パック"), HasSubstr("×200"));
  ui::BackKey::instance()->PressBackKey();
  EXPECT_EQ(customer.Read(), "");
}

// ---- Things for walk stones

struct ItemShopTest : ShopTest {
  static constexpr int kPrice = 100;
  ItemShopTest() {
    ChangeOnServer([](server::Call& call) { call.player().free_stones = kPrice; });
    customer.AskForStones();
    customer.Enter(screens::ConvenientFunction());
    OpenRoom(1);
  }
  std::int64_t Held(int item) const {
    const auto* held = game.state->work.bag().Find(item);
    return held != nullptr ? held->bagCount : 0;
  }
  void Exchange() {
    customer.Offer("おでかけセット").Click();
    game.RunUntil([&] { return game.CanPress(); });
    game.Press();
  }
};

TEST_F(ItemShopTest, ThingsComeOnceThoughTheFirstAnswerIsLost) {
  EXPECT_THAT(LookAt("おでかけセット"),
              AllOf(HasSubstr("おでかけペンキ"), HasSubstr("×2"), HasSubstr("持っている数：0（99まで）")));
  game.Press();
  game.RunUntil([&] { return game.Words().find("交換しますか") != std::string::npos && customer.IsFree(); });
  server.Misbehave({.kind = server::Fault::LoseAnswer, .path = "/my/billingItemsShop"});
  game.Press();
  EXPECT_THAT(customer.Read(), HasSubstr("おでかけセットと交換しました"));
  EXPECT_EQ(Held(kPaint), 1);
  EXPECT_EQ(customer.AskForStones(), 0);
  Exchange();
  EXPECT_THAT(game.Words(), HasSubstr("ショップへ行きますか"));
  EXPECT_EQ(Held(kPaint), 1);
}

TEST_F(ItemShopTest, WhoDoesNotWaitReadsOnTheMapThatTheyHaveCome) {
  Exchange();
  ui::Waiting::LeaveAll();
  game.RunUntil([&] { return Held(kPaint) == 1 && game.Words().empty() && customer.IsFree(); });
  ui::BackKey::instance()->PressBackKey();
  game.RunUntil([&] {
    std::string words;  // text of all windows and notices
    for (const auto* line : game.InWindows<engine::Text>()) words += line->text();
    std::erase(words, '\n');
    return words.find("「おでかけセット」が届きました") != std::string::npos;
  });
}

TEST_F(ItemShopTest, WhoHasLeftTheShopIsOfferedNothingAnyLonger) {
  server.Misbehave({.path = "/my/billingItemsShop", .times = 1 << 30, .sparesReading = true});
  Exchange();
  game.RunUntil([] { return ui::Waiting::isAny(); });
  ui::Waiting::LeaveAll();
  game.RunUntil([&] { return customer.IsFree(); });
  customer.Offer("ひろがるあめ玉3個").Click();  // taps the offer as soon as the balance is known
  ButtonOfScreen("ButtonBack").Click();
  game.RunUntil([&] { return game.IsOpen("Home"); });
  server.Behave();
  game.RunUntil([&] { return Held(kPaint) == 1 && !ui::Waiting::isAny(); });
  for (int frame = 0; frame < 60; ++frame) {
    game.engine.Step(game.kFrame);
    ASSERT_THAT(game.Words(), Not(HasSubstr("交換しますか")));
  }
}

TEST_F(ItemShopTest, TheLastOneIsNotOfferedAgainThoughTheGameWasClosedMeanwhile) {
  constexpr char kCloth[] = "大きなふろしき";
  ChangeOnServer([](server::Call& call) { call.Put(server::kinds::kItemProduct, "8", 19); });
  server.Misbehave({.path = "/my/billingItemsShop", .times = 1 << 30, .sparesReading = true});
  customer.Offer(kCloth).Click();
  game.RunUntil([&] { return game.CanPress(); });
  game.Press();
  game.RunUntil([] { return ui::Waiting::isAny(); });
  Restart();
  customer.Enter(screens::ConvenientFunction());
  OpenRoom(1);
  EXPECT_NO_THROW(customer.Offer(kCloth));
  server.Behave();
  game.RunUntil([&] {
    const auto words = customer.Layer().GetAllInChildren<engine::Text>();
    return std::ranges::none_of(words, [&](auto* text) { return text->text() == kCloth; });
  });
}

TEST_F(ItemShopTest, NothingIsPaidForWhatDoesNotFit) {
  ChangeOnServer([](server::Call& call) { call.player().inventory = 2; });
  Exchange();
  EXPECT_THAT(customer.Read(), HasSubstr("アイテムボックスの空きが足りません"));
  EXPECT_EQ(customer.AskForStones(), kPrice);
  EXPECT_EQ(Held(kPaint), 0);

  game.state->work.bag().SetCount(kPaint, 99);
  customer.Offer("おでかけセット").Click();
  game.RunUntil([&] { return game.CanPress(); });
  EXPECT_THAT(game.Words(), AllOf(HasSubstr("持ちきれないアイテムが入っている"), HasSubstr("99（99まで）")));
  EXPECT_EQ(game.InWindows<engine::Button>().size(), 1u) << "leads back";
}

// ---- Blocks that the player passed

TEST_F(ShopTest, BatchPaintPaintsWhatWasPassedThoughTheFirstAnswerIsLost) {
  using field::CityBlockManager;
  customer.Enter(screens::ConvenientFunction());
  customer.Offer("50個まで").Click();
  EXPECT_THAT(customer.Read(), HasSubstr("まとめて塗るブロックがありません"));

  std::string passed;
  game.RunUntil([&] {
    game.map->city->ForEachBlock([&](const auto& block) {
      if (!block.painted()) passed = block.uniqId();
    });
    return !passed.empty();
  });
  ChangeOnServer([&](server::Call& call) { call.Put(server::kinds::kReservedRide, passed, call.now); });
  customer.Offer("50個まで").Click();
  game.RunUntil([&] { return game.InWindows<engine::Button>().size() == 2 && game.CanPress(); });
  EXPECT_THAT(game.Words(), HasSubstr("￥160で、50個まで"));
  game.Press();
  customer.Purse();
  server.Misbehave({.kind = server::Fault::LoseAnswer, .path = "/my/walkStonesShop"});
  customer.Pay();
  EXPECT_THAT(customer.Read(), HasSubstr("1ブロックをまとめて塗りました"));
  EXPECT_TRUE(game.map->city->GetBlock(passed)->painted());
}

TEST_F(ShopTest, BlocksThatArePaidForAreNotSoldTwice) {
  constexpr int kWaits = 2;
  customer.Enter(screens::ConvenientFunction());
  ChangeOnServer([&](server::Call& call) {
    for (const std::string& id : call.town.BlocksTouched({43.06, 141.35}, 300))
      call.Put(server::kinds::kReservedRide, id, 0);
  });
  const auto offer = [&](const char* blocks) {
    customer.Offer(blocks).Click();
    game.RunUntil([&] { return game.CanPress(); });
    return game.Words();
  };
  EXPECT_THAT(offer("50個まで"), HasSubstr("￥160で"));
  game.Press();
  customer.Pay(kWaits);
  EXPECT_THAT(customer.Read(), HasSubstr("承認を待っています"));
  EXPECT_THAT(offer("50個まで"), HasSubstr("もう注文済みです"));
}

// ---- Painting a random place

struct RandomPlaceTest : ShopTest {
  static constexpr int kPrice = 15;
  RandomPlaceTest() {
    customer.Enter(screens::WalkStoneShop());
    customer.Offer("80個").Click();
    customer.Pay();
    customer.Read();
    ui::BackKey::instance()->PressBackKey();
    RunUntilMap();
    game.state->work.onWalkStonesSpent.Add([this](const auto&, std::int64_t stones) { spent += stones; });
    customer.Enter(screens::ConvenientFunction());
  }
  void Draw() {
    customer.Offer("どこかのブロック").Click();
    game.RunUntil([&] { return game.CanPress(); });
    game.Press();
  }
  std::int64_t spent = 0;
};

TEST_F(RandomPlaceTest, IsShownOnTheMapAfterItsBox) {
  Draw();
  // Closes the screens of treasure boxes, as the painted place may have one, too.
  game.RunUntil(
      [&] { return (game.IsOpen("GachaBoxOpening") && HasButton("ButtonBack")) || (game.Press(), false); });
  ButtonOfScreen("ButtonBack").Click();
  RunUntilMap();
  EXPECT_FALSE(game.flow().Back()) << "the shop isn't below";
  EXPECT_EQ(spent, kPrice);
  const auto stones = customer.Stones();
  EXPECT_EQ(customer.AskForStones(), stones);
}

TEST_F(RandomPlaceTest, CostsNothingWhereNoneWasFound) {
  const auto stones = customer.Stones();
  server.Misbehave({.path = "/my/states/random", .status = 400, .code = 1401});
  Draw();
  game.RunUntil(
      [&] { return game.Words().find("もう一度試す") != std::string::npos || (game.Press(), false); });
  EXPECT_EQ(customer.AskForStones(), stones);
  game.RunUntil([&] { return game.InWindows<ui::Dialog>().size() == 1 && game.CanPress(); });
  game.Press();
  game.RunUntil([&] { return game.IsOpen("GachaBoxOpening") && !ui::Dialog::IsAnyOpen(); });
  EXPECT_EQ(spent, kPrice);
}

TEST_F(RandomPlaceTest, LeavesThePlayerInTheShopWhereTheAnswerHasNoPlace) {
  server.Misbehave({.kind = server::Fault::Omit, .path = "/my/states/random", .part = "random"});
  Draw();
  game.RunUntil([&] { return !game.Words().empty() && customer.IsFree(); });
  const std::string words = customer.Read();
  EXPECT_THAT(words, HasSubstr("残りのあゆみ石は" + std::to_string(customer.AskForStones()) + "個です"));
  EXPECT_TRUE(game.IsOpen("ConvenientFunction"));
}

}  // namespace
}  // namespace wiring
