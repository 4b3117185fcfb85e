#include "app/purchases/purchase_manager.h"

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "engine/files/files.h"
#include "field/world/map.h"
#include "masterdata/store/folder_source.h"
#include "network/services/debug.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/wallet.h"
#include "tests/network/services/player.h"
#include "tests/state/game/add_game.h"

namespace app {
namespace {

using engine::Store;
using testing::ElementsAre;
using enum PurchaseManager::FailureReason;

constexpr char kStones[] = "walkmap.stones80";
constexpr int kCount = 80;

// A player with a store that answers each payment immediately.
struct Buyer : testing::Test {
  Buyer() {
    game.SignUp();
    state = &AddGame(game.save, {tables, tables, nullptr});
    game.RunUntil([this] { return state->tables.ready(); });
    game.Do([this](auto then) { state->work.GetPlayer(then); });
    Start();
  }

  // Starts the game, on the same device each time.
  void Start() {
    const auto offer = [](const std::string& id) -> std::optional<engine::StoreProduct> {
      return engine::StoreProduct{id, id, "", 160, "JPY", "￥160", "", ""};
    };
    const auto ask = [this](const engine::StoreProduct&, const auto& onAnswer) {
      paid += payment == Store::Payment::Paid;
      onAnswer(payment);
    };
    engine::Services::Current().store =
        std::make_shared<Store>(Store::Shop{offer, ask}, game.folder / "purchases.json");
    manager = engine::Object::Create("Purchases").Add<PurchaseManager>(*state, map);
    game.engine.Step(0);
    game.engine.Step(0);
  }
  void Kill() {
    engine::Services::Current().store->Release();
    engine::Destroy(manager->object());
    game.engine.Step(0);
  }
  void Buy() {
    manager->PurchaseProduct(
        kStones, [this](const auto&) { ends.push_back("bought"); },
        [this](auto reason) { ends.push_back(std::to_string(static_cast<int>(reason))); });
  }
  std::vector<std::string> End() {
    game.RunUntil([&] { return !ends.empty() || !game.dialogs.empty(); });
    return std::exchange(ends, {});
  }
  static std::string Code(PurchaseManager::FailureReason reason) {
    return std::to_string(static_cast<int>(reason));
  }
  bool HasOpenPayment() {
    const auto text = engine::ReadFile(game.folder / "purchases.json");
    return text && text->find(kStones) != std::string::npos;
  }
  std::int64_t PaidStones() {
    game.Do([this](auto then) { state->work.GetWalkStone(then); });
    return state->work.wallet().paidWalkStone();
  }

  field::Map map;
  Player game;
  masterdata::FolderSource tables{MASTERDATA_FOLDER};
  state::Game* state = nullptr;
  engine::Ref<PurchaseManager> manager;
  Store::Payment payment = Store::Payment::Paid;
  int paid = 0;
  std::vector<std::string> ends;
};

TEST_F(Buyer, HearsHowItEnded) {
  using enum Store::Payment;
  const std::pair<Store::Payment, PurchaseManager::FailureReason> kFailures[] = {
      {Cancelled, Cancel}, {Refused, PurchaseProduct}, {Forged, BuyWalkStoneFailed}};
  for (const auto& [way, reason] : kFailures) {
    payment = way;
    Buy();
    EXPECT_THAT(End(), ElementsAre(Code(reason)));
  }
  EXPECT_EQ(PaidStones(), 0);
  payment = Paid;
  Buy();
  EXPECT_THAT(End(), ElementsAre("bought")) << "what was refused can be bought again";
}

TEST_F(Buyer, GetsTheStonesBeforeItIsTold) {
  manager->PurchaseProduct(
      kStones, [this](const auto&) { ends.push_back(std::to_string(state->work.wallet().paidWalkStone())); },
      nullptr);
  Buy();  // refused, because the first purchase is still running
  EXPECT_THAT(End(), ElementsAre(Code(Deferred)));
  EXPECT_THAT(End(), ElementsAre("80"));
  EXPECT_FALSE(HasOpenPayment());
}

// When the reply is lost or the server fails, the game sends the same receipt again.
TEST_F(Buyer, GetsThemThoughTheServerStumbles) {
  for (const auto kind : {server::Fault::LoseAnswer, server::Fault::Error, server::Fault::Reset}) {
    game.server.Misbehave({.kind = kind, .path = "/my/walkStonesShop"});
    Buy();
    EXPECT_THAT(End(), ElementsAre("bought"));
  }
  EXPECT_EQ(PaidStones(), 3 * kCount);
}

// Replies about maintenance, too many requests, or a required update say nothing about the payment.
TEST_F(Buyer, GetsThemThoughSomethingElseHasAnswered) {
  const std::pair<int, int> kNoAnswers[] = {{429, 1000}, {503, 1800}, {410, 1500}};
  int stones = 0;
  for (const auto& [status, code] : kNoAnswers) {
    game.server.Misbehave({.path = "/my/walkStonesShop", .status = status, .code = code});
    Buy();
    game.RunUntil([this] { return !ends.empty() || !game.dialogs.empty(); });
    EXPECT_THAT(std::exchange(ends, {}), testing::Each("bought")) << status;
    game.dialogs.clear();
    game.window.Create();
    Kill();
    Start();
    game.RunUntil([this] { return !HasOpenPayment(); });
    EXPECT_EQ(PaidStones(), stones += kCount) << status;
  }
}

// The player gets the money back and the game goes on, for each reason of a refusal.
TEST_F(Buyer, IsToldOnceOfEachRefusal) {
  const auto isToldOnTheMap = [&] {
    const auto news = state->work.announces().Dequeue();
    return news && std::get<state::RefusedPurchaseAnnounce>(*news).product == kStones;
  };
  constexpr int kBoughtBefore = 1011;
  game.server.Misbehave({.path = "/my/walkStonesShop", .status = 400, .code = kBoughtBefore});
  Buy();
  EXPECT_THAT(End(), ElementsAre(Code(BuyWalkStoneFailed)));
  EXPECT_FALSE(state->work.announces().Dequeue());
  EXPECT_FALSE(HasOpenPayment());

  payment = Store::Payment::Forged;
  Buy();
  manager->Leave();
  game.RunUntil([&] { return !HasOpenPayment(); });
  EXPECT_TRUE(isToldOnTheMap());

  Buy();
  ASSERT_TRUE(HasOpenPayment());
  Kill();
  Start();
  game.RunUntil([&] { return !HasOpenPayment(); });
  EXPECT_TRUE(isToldOnTheMap());
  EXPECT_TRUE(game.dialogs.empty());
}

// A payment is approved too late for half an hour of auto paint, and another player uses the device by then.
// The server informs the one who has paid.
TEST_F(Buyer, IsNotToldWhatAnotherIsRefused) {
  constexpr char kHalfAnHour[] = "walkmap.auto30";
  const std::string buyer = state->work.playerWork()->uniqId;
  Kill();
  state->work.FinalizeWork();
  state->work.InitializeWork();
  game.user.Reset();
  game.SignUp();
  game.Do([this](auto then) { state->work.GetPlayer(then); });
  ASSERT_NE(state->work.playerWork()->uniqId, buyer);
  const nlohmann::json receipt{
      {"productId", kHalfAnHour}, {"transactionId", "1"}, {"accountId", buyer}, {"purchaseTime", 0}};
  const nlohmann::json open{{"productId", kHalfAnHour},
                            {"transactionId", "1"},
                            {"receipt", receipt.dump()},
                            {"paidAt", 0},
                            {"buyer", buyer}};
  engine::WriteFile(game.folder / "purchases.json", nlohmann::json::array({open}).dump());
  Start();
  ASSERT_THAT(manager->openPurchases(), ElementsAre(kHalfAnHour));
  game.RunUntil([&] { return manager->openPurchases().empty(); });
  EXPECT_FALSE(state->work.announces().Dequeue());
  EXPECT_EQ(manager->WhyOpen(kHalfAnHour), std::nullopt) << "the product is on sale again";
}

// The game dies after any number of frames, and starts again.
TEST_F(Buyer, LosesAndDoublesNothingWhereverTheGameDies) {
  constexpr int kDeaths = 200;
  int interrupted = 0;
  for (int frames = 0; frames < kDeaths; ++frames) {
    Buy();
    for (int i = 0; i < frames && HasOpenPayment(); ++i) game.engine.Step(.001f);
    interrupted += HasOpenPayment();
    Kill();
    Start();
    game.RunUntil([&] { return !HasOpenPayment(); });
  }
  EXPECT_GT(interrupted, 10);
  EXPECT_EQ(paid, kDeaths);
  EXPECT_EQ(PaidStones(), paid * kCount);
}

}  // namespace
}  // namespace app
