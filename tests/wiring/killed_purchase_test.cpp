#include <gmock/gmock.h>

#include <fstream>
#include <iostream>
#include <random>

#include "engine/files/files.h"
#include "engine/services/folders.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/rounds.h"
#include "tests/support/victim.h"
#include "tests/wiring/customer.h"

// The game is killed at a random moment of a purchase, again and again. At the next start, the player must
// have everything that was paid for, exactly once.

namespace wiring {
namespace {

constexpr int kStones = 80;  // walk stones in each pack

// Runs in a separate process. The diary remains when it is killed.
TEST(KilledPurchase, DISABLED_Victim) {
  Victim::DieWithParent();
  const std::filesystem::path folder = std::getenv("WALKMAP_DIRECTORY");
  const auto owed = std::atoll(std::getenv("WALKMAP_OWED"));
  std::ofstream diary(folder / "diary");
  WholeGame game(std::getenv("WALKMAP_SERVER"), folder);
  const Customer customer(game);
  game.RunUntil(
      [&] { return game.Press(), game.IsOpen("Home") && customer.Wallet().paidWalkStone() >= owed; });
  for (int i = 0; i < 60; ++i) game.engine.Step(game.kFrame);  // waits: no stones may arrive a second time
  game.RunUntil([&] { return game.Press(), game.InWindows<engine::Button>().empty() && customer.IsFree(); });
  customer.AskForStones();
  diary << customer.Wallet().paidWalkStone() << " found" << std::endl;
  customer.Enter(screens::WalkStoneShop());
  diary << "buys" << std::endl;
  customer.Offer("80個").Click();
  customer.Pay();
  diary << "paid" << std::endl;
  for (;; std::this_thread::sleep_for(std::chrono::milliseconds(1))) game.engine.Step(game.kFrame);
}

TEST(KilledPurchase, ArrivesOnce) {
  engine::TempFolder folder;
  const server::GameServer server(
      {.data = folder.path / "server.db", .masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  ::setenv("WALKMAP_SERVER", server.address().c_str(), 1);
  ::setenv("WALKMAP_DIRECTORY", folder.path.c_str(), 1);
  const auto isOpen = [open = engine::FindFolders("walkmap", folder.path).state / "purchases.json"] {
    return engine::ReadFile(open).value_or("").find("transactionId") != std::string::npos;
  };

  std::mt19937 random(std::random_device{}());
  int paid = 0, unpaid = 0, open = 0;
  const auto diary = [&] { return engine::ReadFile(folder.path / "diary").value_or(""); };
  const auto waitFor = [&](const char* entry, const Victim& victim) {
    while (diary().find(entry) == std::string::npos && victim.isAlive())
      std::this_thread::sleep_for(std::chrono::microseconds(100));
  };
  const auto startAndCount = [&] {
    ::setenv("WALKMAP_OWED", std::to_string(paid * kStones).c_str(), 1);
    std::filesystem::remove(folder.path / "diary");
    auto victim = std::make_unique<Victim>("KilledPurchase");
    waitFor("buys", *victim);
    EXPECT_THAT(diary(), testing::StartsWith(std::to_string(paid * kStones) + " found"));
    return victim;
  };
  PlayRounds(4, [&](int) {
    const auto victim = startAndCount();
    // Mostly kills the game just after the payment, since most errors are possible within the next
    // milliseconds.
    if (random() % 4 != 0) waitFor("paid", *victim);
    std::this_thread::sleep_for(std::chrono::microseconds(random() % (2 << random() % 17)));
    ASSERT_TRUE(victim->Kill()) << "it ended by itself";
    const bool isPaid = isOpen() || diary().find("paid") != std::string::npos;
    ++(isPaid ? paid : unpaid);
    open += isOpen();
  });
  startAndCount();
  std::cout << unpaid << " kills before the payment, " << open << " before the goods had come, "
            << paid - open << " after that; " << paid * kStones << " stones paid and found\n";
}

}  // namespace
}  // namespace wiring
