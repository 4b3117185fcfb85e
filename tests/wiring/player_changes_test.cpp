// Tests the requests that give a device its player, or that add an earlier record to the player. The reply
// may be late, lost or a refusal. If the player doesn't wait for it, the game restarts and finds out what has
// happened. A player who waits gets the lost reply.
#include <gmock/gmock.h>

#include "network/services/debug.h"
#include "network/services/players.h"
#include "save/account.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "screens/destinations/player.h"
#include "screens/notes/note_draft.h"
#include "screens/option_setting/account_actions.h"
#include "server/game_server.h"
#include "server/store.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/customer.h"
#include "tests/wiring/take_over.h"
#include "ui/logs/information_log_manager.h"
#include "ui/productions/production.h"
#include "ui/roots/waiting.h"

namespace wiring {
namespace {

using server::Fault;

constexpr char kEarlierPlayer[] = "11111111-2222-3333-4444-555555555555";

struct World {
  std::string Ask(const char* query) const {
    server::Store store(folder / "server.db");
    auto row = store.Query(query);
    return row.Next() ? row.Text(0) : "";
  }
  // Starts the game, again if it is running.
  WholeGame& Start() {
    game = nullptr;
    game = std::make_unique<WholeGame>(server.address(), folder / "device");
    return *game;
  }
  // Presses buttons until a request to the server is waiting.
  void PressUntilAsked(const std::string& screen) {
    game->RunUntil([&] {
      const bool isThere = game->flow().sequenceName() == screen;
      if (!isThere || !ui::Waiting::isAny()) game->Press();
      return isThere && ui::Waiting::isAny();
    });
  }

  engine::TempFolder folder;
  server::GameServer server{{.data = folder / "server.db",
                             .masterdata = MASTERDATA_FOLDER,
                             .sounds = "assets/sound/packs",
                             .gifts = true}};
  std::string name, code;  // name and code of a player on another device
  std::unique_ptr<WholeGame> game;
};

struct Change {
  const char* name;
  const char* path;     // path of the request
  const char* isThere;  // a query that shows whether the server has made the change
  std::function<void(World&)> prepare, begin;
};
void PrintTo(const Change& change, std::ostream* out) { *out << change.name; }

void TakeCode(World& world, WholeGame& game) {
  world.code.clear();
  world.name = game.state->work.playerWork()->name();
  std::make_shared<network::services::MyPlayer>()->GetRecoveryCode(
      [&](const auto& reply) { world.code = reply.code; });
  game.RunUntil([&] { return !world.code.empty(); });
}

void TakeCodeElsewhere(World& world) {
  WholeGame old(world.server.address(), world.folder / "old");
  old.RunUntilScreen("Home");
  TakeCode(world, old);
}

void TakeOver(World& world) {
  EnterCode(*world.game, world.name, world.code);
  world.PressUntilAsked("Title");
}

void TakeOverEarlierRecord(World& world) {
  world.game->RunUntilMap();
  world.game->flow().RequestChange(screens::OptionSetting(), true, false);
  world.game->RunUntil(
      [&] { return world.game->IsOpen("OptionSetting") && !ui::BackKey::instance()->isLocked(); });
  auto& actions = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::AccountActions>(true);
  actions.m_InputFieldPlayerId->Set(kEarlierPlayer);
  actions.OnClickMigratePlayerId();
  world.game->RunUntil([] { return !ui::Waiting::isAny(); });
  actions.OnClickMigrateCheck();
}

const Change kChanges[] = {
    {"NewPlayer", "/my/players", "SELECT 1 FROM players", [](World&) {},
     [](World& world) { world.PressUntilAsked("PlayerCreation"); }},
    {"PlayerOfAnotherDevice", "/my/players",
     "SELECT 1 WHERE NOT EXISTS (SELECT 1 FROM things WHERE kind = 'recovery')",  // true if the code was used
     TakeCodeElsewhere, TakeOver},
    {"EarlierRecord", "/my/player/orvelMigrate", "SELECT 1 FROM things WHERE kind = 'earlier'", [](World&) {},
     TakeOverEarlierRecord},
};

enum class Trouble { Late, Lost, Refused, LostAndWaitedFor };

struct PlayerChanges : testing::TestWithParam<std::tuple<Change, Trouble>> {};

TEST_P(PlayerChanges, HappenOnce) {
  const auto& [change, trouble] = GetParam();
  World world;
  change.prepare(world);
  WholeGame& game = world.Start();
  RunUntilTitle(game);
  world.server.Misbehave(
      trouble == Trouble::Late
          ? Fault{.kind = Fault::LateAnswer, .path = change.path, .delay = std::chrono::seconds(2)}
      : trouble == Trouble::Refused ? Fault{.path = change.path, .status = 400, .code = 1000}
                                    : Fault{.kind = Fault::LoseAnswer, .path = change.path});
  change.begin(world);
  const bool isRefused = trouble == Trouble::Refused, isWaitedFor = trouble == Trouble::LostAndWaitedFor;
  if (isRefused) {
    game.RunUntil([&] { return game.Press(), game.flow().sequenceName() == "Loading"; });
  } else if (!isWaitedFor) {
    game.RunUntil([&, &change = change] { return world.Ask(change.isThere) == "1"; });
    ui::Waiting::LeaveAll();
  }
  if (!isWaitedFor) RunUntilTitle(game);
  if (isRefused) change.begin(world);
  game.RunUntilMap();

  EXPECT_EQ(world.Ask(change.isThere), "1");
  EXPECT_EQ(world.Ask("SELECT group_concat(id) FROM players"), game.save.account.playerId) << "and no other";
  EXPECT_EQ(game.state->work.playerWork()->uniqId, game.save.account.playerId);
}

std::string NameOf(const testing::TestParamInfo<PlayerChanges::ParamType>& test) {
  constexpr const char* kTroubles[] = {"Late", "Lost", "Refused", "LostAndWaitedFor"};
  const auto& [change, trouble] = test.param;
  return std::string(change.name) + kTroubles[static_cast<int>(trouble)];
}
INSTANTIATE_TEST_SUITE_P(All, PlayerChanges,
                         testing::Combine(testing::ValuesIn(kChanges),
                                          testing::Values(Trouble::Late, Trouble::Lost, Trouble::Refused,
                                                          Trouble::LostAndWaitedFor)),
                         NameOf);

// The player who is taken over replaces another one, and the answer comes too late.
TEST(PlayerOfAnotherDevice, IsAnnouncedAfterTheRestart) {
  World world;
  TakeCodeElsewhere(world);
  world.Start().RunUntilMap();
  WholeGame& game = world.Start();
  RunUntilTitle(game);
  EnterCode(game, world.name, world.code);
  world.server.Misbehave(
      {.kind = Fault::LateAnswer, .path = "/my/players", .times = 2, .delay = std::chrono::seconds(2)});
  game.RunUntil(
      [&] { return game.Press(), world.Ask("SELECT count(*) FROM players WHERE account <> ''") == "1"; });
  ui::Waiting::LeaveAll();
  game.RunUntil([&] { return game.Words().find("ここに引っ越しました") != std::string::npos; });
}

// Buys walk stones, while no receipt reaches the server.
void Pay(World& world) {
  WholeGame& buyer = world.Start();
  buyer.RunUntilMap();
  const Customer customer(buyer);
  customer.Enter(screens::WalkStoneShop());
  world.server.Misbehave(
      {.kind = Fault::Reset, .path = "/my/walkStonesShop", .times = 1 << 30, .sparesReading = true});
  customer.Offer("80個").Click();
  customer.Pay();
  buyer.RunUntil([&] { return buyer.Words().find("支払いは済んでいます") != std::string::npos; });
}

// Texts that a lost player hasn't sent are shown until they were read, and only once.
TEST(LostPlayer, LeavesTextsToBeRead) {
  World world, other;  // the other world doesn't know the player
  world.Start().RunUntilMap();
  const auto draft = screens::NoteDraft::Begin();
  draft->note.title = "桜";
  draft->Keep();
  const auto startElsewhere = [&]() -> WholeGame& {
    world.game = nullptr;
    world.game = std::make_unique<WholeGame>(other.server.address(), world.folder / "device");
    return *world.game;
  };
  const auto shows = [](const char* text) { return WholeGame::Words().find(text) != std::string::npos; };
  const auto readUntil = [&](WholeGame& game, const char* text) {
    game.RunUntil([&] { return shows(text) || (game.Press(), false); });
  };
  readUntil(startElsewhere(), "見つかりませんでした");  // the game is closed there
  readUntil(startElsewhere(), "桜");
  world.game->RunUntil([&] { return world.game->Press(), world.game->IsOpen("Title"); });
  bool isShown = false;
  startElsewhere().RunUntil([&] {
    isShown |= shows("桜");
    return world.game->Press(), world.game->IsOpen("Title");
  });
  EXPECT_FALSE(isShown);
}

TEST(PlayerOfAnotherDevice, GetsWhatTheReplacedPlayerHasPaid) {
  World world;
  TakeCodeElsewhere(world);
  Pay(world);
  WholeGame& game = world.Start();
  RunUntilTitle(game);
  EnterCode(game, world.name, world.code);
  game.RunUntil([&] { return game.Press(), game.IsOpen("Home"); });
  EXPECT_EQ(game.state->work.playerWork()->name(), world.name);
  world.server.Behave();
  game.RunUntil([&] { return game.Press(), game.state->work.wallet().paidWalkStone() == 80; });
}

TEST(PlayerOfAnotherDevice, ReadsOnTheMapWhatArrivesAfterTheWayBack) {
  World world;
  Pay(world);
  TakeCode(world, *world.game);
  world.game = nullptr;
  world.server.Behave();
  {
    WholeGame other(world.server.address(), world.folder / "other");
    RunUntilTitle(other);
    EnterCode(other, world.name, world.code);
    other.RunUntilMap();
    TakeCode(world, other);
  }
  WholeGame& game = world.Start();
  RunUntilTitle(game);
  EnterCode(game, world.name, world.code);
  // Reads slowly that the player is back, so that the receipt could be answered before the game restarts.
  game.RunUntil([&] {
    return game.Words().find("ここに引っ越しました") != std::string::npos || (game.Press(), false);
  });
  int calm = 0;
  game.RunUntil([&] { return (calm = game.asking == 0 ? calm + 1 : 0) > 30; });
  game.RunUntil([&] {
    game.Press();
    const auto* log = ui::InformationLogManager::instance();
    if (!game.IsOpen("Home") || log == nullptr) return false;
    return std::ranges::any_of(log->object().GetAllInChildren<engine::Text>(), [](const auto* text) {
      return text->text().find("届きました") != std::string::npos;
    });
  });
  EXPECT_EQ(game.state->work.wallet().paidWalkStone(), 80);
}

TEST(PlayerOfAnotherDevice, CelebratesARankOnlyWhereItWasReached) {
  World world;
  world.Start().RunUntilMap();
  TakeCode(world, *world.game);
  world.game = nullptr;
  {
    WholeGame other(world.server.address(), world.folder / "other");
    RunUntilTitle(other);
    EnterCode(other, world.name, world.code);
    other.RunUntilMap();
    std::make_shared<network::services::Debug::DebugAddRankExp>()->Post(
        {other.save.account.playerId, 10'000}, [&] { other.state->work.GetPlayer(nullptr); });
    other.RunUntil([&] { return other.Press(), other.save.progress.celebratedRank() > 1; });
    TakeCode(world, other);
  }
  WholeGame& game = world.Start();
  RunUntilTitle(game);
  EnterCode(game, world.name, world.code);
  bool isCelebrated = false;
  game.RunUntil([&] {
    isCelebrated |= !game.InWindows<ui::RankupProduction>().empty();
    return game.Press(), game.save.progress.celebratedRank() > 1;
  });
  EXPECT_FALSE(isCelebrated);
}

}  // namespace
}  // namespace wiring
