#include <random>
#include <set>

#include "app/purchases/purchase_manager.h"
#include "app/purchases/test_purse.h"
#include "engine/files/files.h"
#include "masterdata/tables/efficacies.h"
#include "network/services/debug.h"
#include "save/account.h"
#include "screens/destinations/inbox.h"
#include "server/post.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/item_box.h"
#include "state/game/session/notes.h"
#include "state/game/session/wallet.h"
#include "tests/support/rounds.h"
#include "tests/wiring/items.h"
#include "tests/wiring/on_the_map.h"
#include "ui/field_dialogs/item_box_window.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/items/item_count_change_window.h"
#include "ui/items/item_detail.h"

namespace wiring {
namespace {

using server::Fault;

constexpr int kHalfAnHour = 1800;

// Presses the button with this label or name, as soon as it can be pressed.
void Press(WholeGame& game, const std::string& name) {
  engine::Button* found = nullptr;
  game.RunUntil([&] {
    for (auto* button : game.InWindows<engine::Button>()) {
      const auto* label = button->object().GetInChildren<engine::Text>();
      if (button->isUsable() && WholeGame::TakesHits(button->object()) &&
          (label != nullptr ? label->text() : button->object().name) == name)
        found = button;
    }
    return found != nullptr;
  });
  found->Click();
}

// ---- Using an item while the server has trouble

struct UsingAnItem : OnTheMap {
  UsingAnItem() {
    std::make_shared<network::services::Debug::DebugAddItem>()->Post({"", kCandy, 2}, nullptr);
    game.RunUntil([&] { return Candies() == 2; });
  }
  int Candies() const {
    const auto* candies = game.state->work.bag().Find(kCandy);
    return candies != nullptr ? candies->bagCount : 0;
  }
  void Use() {
    ui::ItemDetail::Show(std::make_shared<state::RewardWork>(game.state->tables, kCandy, 1));
    Press(game, "使う");
  }
};

TEST_F(UsingAnItem, IsUsedOnceThoughItsAnswerIsLost) {
  server.Misbehave({.kind = Fault::LoseAnswer, .path = "/use"});
  Use();
  Press(game, "使う");  // uses one item
  game.RunUntil([&] { return game.Words().find("サークルが広がりました。") != std::string::npos; });
  EXPECT_EQ(Candies(), 1);
}

// The server has used the item, but no reply tells of it.
TEST_F(UsingAnItem, WhoeverDoesNotWaitIsToldWhatIsLeftBeforeUsingMore) {
  server.Misbehave({.kind = Fault::LoseAnswer, .path = "/", .times = 1 << 30});
  Use();
  Press(game, "使う");
  Press(game, "戻る");
  Use();
  server.Behave();
  const auto offers = [&] { return game.InWindows<ui::ItemCountChangeWindow>(); };
  game.RunUntil([&] { return !offers().empty() && !ui::BackKey::instance()->isLocked(); });
  EXPECT_EQ(offers()[0]->m_TextMax->text(), "1");
  offers()[0]->OnClickClose();
  RunUntilMap();
  EXPECT_EQ(Candies(), 1);
  EXPECT_EQ(game.state->work.efficacies().byKind().size(), 1u);
}

// Half of its time would be over.
TEST_F(UsingAnItem, OneThatComesTooLateIsKept) {
  server.Misbehave({.kind = Fault::Reset, .path = "/use", .times = 1 << 30});
  Use();
  Press(game, "使う");
  ahead = std::chrono::minutes(20);
  server.Behave();
  game.RunUntil([&] { return game.Words().find("いまは使えません。") != std::string::npos; });
  EXPECT_EQ(Candies(), 2);
}

TEST_F(UsingAnItem, AllAreUsedAtOnce) {
  Use();
  Press(game, "2");  // chooses all items
  Press(game, "使う");
  game.RunUntil([&] { return Candies() == 0; });
  const auto& wider = game.state->work.efficacies().byKind().begin()->second;
  EXPECT_EQ(wider.expire, 2 * kHalfAnHour);
}

TEST_F(UsingAnItem, EachOneIsHeard) {
  for (const auto& item : game.state->tables.itemDataDictionary()) {
    const auto before = game.heard.size();
    game.state->work.onItemUsed.Raise(item.id);
    EXPECT_EQ(game.heard.size() > before, item.efficacyGroupId != 0) << item.id;
  }
}

// ---- A long time of receiving, using and buying

struct Belongings {
  std::int64_t stones = 0, notes = 0, places = 0;
  std::int64_t autoPaint = 0;  // remaining time of automatic painting
  std::map<int, int> items;
  bool operator==(const Belongings&) const = default;
};
void PrintTo(const Belongings& own, std::ostream* out) {
  *out << own.stones << " stones, " << own.notes << " notes, " << own.places << " places, " << own.autoPaint
       << " s of auto paint, items " << testing::PrintToString(own.items);
}

// A long game over a bad connection, in which any reply may be lost. The game is closed now and then, even
// during a payment.
struct LongPlay : testing::TestWithParam<int> {
  LongPlay() {
    game.emplace(server.address(), folder.path);
    game->RunUntilMap();
    Restart();
    ChangeOnServer([this](server::Call& call) {
      for (const auto& present : call.All(server::kinds::kPresent))
        call.Remove(server::kinds::kPresent, present["id"].get<std::string>());
      own = {.stones = call.player().free_stones + call.player().paid_stones,
             .notes = call.player().notes_left,
             .places = call.player().inventory,
             .items = {}};
    });
  }

  // The player is at sea, where no blocks bring additional items.
  struct Ship : engine::FixSource {
    std::optional<engine::Fix> At(std::int64_t now) override {
      return engine::Fix{now / 1000 * 1000, {34.4, 140.6}};
    }
  };
  void Restart() {
    game.reset();
    game.emplace(server.address(), folder.path);
    game->services.location->ExchangeSource(std::make_unique<Ship>());
    game->RunUntilMap();
  }
  void ChangeOnServer(const std::function<void(server::Call&)>& change) const {
    ChangePlayer(folder.path / "server.db", game->save.account.playerId, change);
  }
  int Below(int count) { return std::uniform_int_distribution(0, count - 1)(chance); }
  template <std::size_t size>
  int OneOf(const std::array<int, size>& items) {
    return items[static_cast<std::size_t>(Below(size))];
  }

  // Whether the player has room for all the given items.
  bool Fits(const std::vector<masterdata::ItemCount>& more) const {
    std::map<int, int> items = own.items;
    for (const auto& [item, count] : more) items[item] += count;
    int tools = 0;
    for (const auto& [item, count] : items) {
      if (count > game->state->tables.GetItemData(item)->limitCount) return false;
      if (item < kCloth) tools += count;
    }
    return tools <= own.places;
  }

  // -- What the player does
  void Receive() {
    const int item = OneOf(std::array{kCandy, kPaint, kKit, kCloth, kAcorn}), count = 1 + Below(3),
              notes = 1 + Below(3);
    if (!Fits({{item, count}})) return;
    ChangeOnServer([&](server::Call& call) {
      SendPresent(call, {"a", "a"}, {.item = item, .count = count}, 7);
      SendPresent(call, {"b", "b"}, {.notes = notes}, 7);
    });
    game->flow().RequestChange(screens::PresentBox(), true, false);
    game->RunUntil([&] { return game->IsOpen("PresentBox") && !ui::BackKey::instance()->isLocked(); });
    OnTheMap::ButtonOfScreen("ButtonTakeAll").Click();
    own.items[item] += count;
    own.notes += notes;
    game->RunUntil([&] { return game->CanPress(); });
    game->RunUntil(
        [&] { return game->Press(), game->Words().empty() && !ui::BackKey::instance()->isLocked(); });
    ui::BackKey::instance()->PressBackKey();
  }

  void Use() {
    const int item = OneOf(std::array{kCandy, kBigCandy, kPaint, kKit, kCloth});
    using enum masterdata::EfficacyKind;
    const auto starts = [&](masterdata::EfficacyKind kind, std::set<int> items) {
      return items.contains(item) && !game->state->work.efficacies().IsRunning(kind);
    };
    const bool paints = starts(AutoPaint, {kPaint, kKit});
    const bool isUseful = item == kCloth || paints || starts(CircleRangeUp, {kCandy, kBigCandy, kKit});
    if (own.items[item] == 0 || !isUseful) return;
    ui::ItemBoxWindow::Show();
    ui::TouchReceiver* line = LineOf(item);
    ASSERT_NE(line, nullptr) << item;
    line->onClick.Raise(line->object());
    Press(*game, "使う");
    int count = 1;
    if (item == kCloth) {
      Press(*game, own.items[item] > 1 ? "まとめて使う" : "使う");
      count =
          std::min(own.items[item], static_cast<int>(300 - own.places + 9) / 10);  // the bag's limit is 300
      own.places += 10 * count;
    } else if (own.items[item] > 1) {
      if (Below(2) == 0) {
        count = own.items[item];
        Press(*game, std::to_string(count));
      }
      Press(*game, "使う");
    }
    own.items[item] -= count;
    if (paints) own.autoPaint += kHalfAnHour * count;
  }
  // Returns the line of an item in the open item box.
  ui::TouchReceiver* LineOf(int item) const {
    const std::string name = state::RewardWork(game->state->tables, item, 1).name();
    for (auto* line : game->InWindows<ui::TouchReceiver>()) {
      for (const auto* text : line->object().GetAllInChildren<engine::Text>()) {
        if (text->text() == name) return line;
      }
    }
    return nullptr;
  }

  void BuyForStones() {
    AwaitPaid("stones");
    const auto lines = game->state->tables.opItemShopListDictionary().Where(
        [](const auto& line) { return !masterdata::ItemsOf(line).empty(); });
    const auto& line = *lines[static_cast<std::size_t>(Below(static_cast<int>(lines.size())))];
    std::optional<bool> isBought;
    game->state->work.BuyItem(line.productId, 1, [&] { isBought = true; }, [&](auto) { isBought = false; });
    game->RunUntil([&] { return game->Press(), isBought.has_value(); });
    EXPECT_EQ(*isBought, own.stones >= line.purchasePrice && Fits(masterdata::ItemsOf(line)))
        << line.productId << " with " << testing::PrintToString(own);
    if (!*isBought) return;
    own.stones -= line.purchasePrice;
    for (const auto& [item, count] : masterdata::ItemsOf(line)) own.items[item] += count;
  }

  // Some payments are approved later. Until then, the same product can't be bought again.
  void BuyForMoney() {
    struct Product {
      const char* id;
      int stones, notes, seconds;
    };
    constexpr Product kProducts[] = {{"walkmap.stones260", 260, 0, 0},
                                     {"walkmap.notes30", 0, 30, 0},
                                     {"walkmap.auto30", 0, 0, kHalfAnHour},
                                     {"walkmap.auto120", 0, 0, 4 * kHalfAnHour}};
    const Product& product = kProducts[Below(std::size(kProducts))];
    bool isOver = false;
    app::PurchaseManager::instance()->PurchaseProduct(
        product.id, [&](const auto&) { isOver = true; }, [&](auto) { isOver = true; });
    game->RunUntil([&] { return isOver || !game->InWindows<app::TestPurse>().empty(); });
    if (isOver) return;
    app::TestPurse& purse = *game->InWindows<app::TestPurse>().front();
    for (int cards = product.stones == 0 && Below(2) == 0 ? 2 : 0; cards > 0; --cards) purse.OnClickCard();
    purse.OnClickPay();
    own.stones += product.stones;
    own.notes += product.notes;
    own.autoPaint += product.seconds;
    if (Below(3) == 0) return Restart();
    game->RunUntil([&] { return game->Press(), isOver; });
  }

  // Lets the store approve open payments, as if a minute had passed.
  void Approve() {
    game.reset();
    auto payments = nlohmann::json::parse(engine::ReadFile(openPayments).value_or("[]"));
    for (auto& payment : payments) payment["paidAt"] = payment["paidAt"].get<std::int64_t>() - 60;
    engine::WriteFile(openPayments, payments.dump());
    Restart();
    AwaitPaid("productId");
  }
  // Waits until the store has no open payments of that kind.
  void AwaitPaid(const std::string& kind) {
    game->RunUntil([&] {
      return game->Press(), engine::ReadFile(openPayments).value_or("").find(kind) == std::string::npos;
    });
  }

  Belongings Held() const {
    const state::GameWork& work = game->state->work;
    const auto* paint = work.efficacies().Find(masterdata::EfficacyKind::AutoPaint);
    Belongings held{work.wallet().walkStone(),
                    work.notes().remainCount(),
                    work.itemBox().maxInventoryCount(),
                    paint != nullptr ? paint->expire : 0,
                    {}};
    for (const auto& item : work.bag().items()) held.items[item.id] = item.bagCount;
    return held;
  }

  const engine::TempFolder folder;
  const std::filesystem::path openPayments =
      engine::FindFolders("walkmap", folder.path).state / "purchases.json";
  server::GameServer server{
      {.data = folder.path / "server.db", .masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  std::optional<WholeGame> game;
  std::mt19937 chance{static_cast<unsigned>(GetParam())};
  Belongings own;
};

TEST_P(LongPlay, EverythingIsThereAndCanBeReached) {
  void (LongPlay::* const kDeeds[])() = {&LongPlay::Receive, &LongPlay::Use, &LongPlay::Use,
                                         &LongPlay::BuyForStones, &LongPlay::BuyForMoney};
  PlayRounds(20, [&](int) {
    if (Below(3) == 0) server.Misbehave({.kind = Fault::LoseAnswer, .path = "/my/"});
    (this->*kDeeds[Below(std::size(kDeeds))])();
    game->RunUntilMap();
    server.Behave();
    if (Below(8) == 0) Restart();
  });
  Approve();
  Restart();
  std::erase_if(own.items, [](const auto& item) { return item.second == 0; });
  EXPECT_EQ(Held(), own);
  ui::ItemBoxWindow::Show();
  for (const auto& [item, count] : own.items) {
    const auto* line = LineOf(item);
    ASSERT_NE(line, nullptr) << item;
    EXPECT_EQ(line->object().Find("Count")->Get<engine::Text>()->text(), "×" + std::to_string(count));
  }
}
INSTANTIATE_TEST_SUITE_P(Seeds, LongPlay, testing::Values(1, 2));

}  // namespace
}  // namespace wiring
