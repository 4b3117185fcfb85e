
#include <gmock/gmock.h>

#include "masterdata/store/folder_source.h"
#include "network/records/spots.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/spot_attributes.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/services/player.h"
#include "tests/state/game/add_game.h"

namespace {

using namespace state;
using server::Fault;

// A user with an account who is about to create a player.
struct Newcomer {
  Newcomer() {
    state.InitializeWork();
    network::AccountProvider::Factory::loginType = false;
    network::AccountProvider::Factory::Create(game);
    game.Ask<records::User::Account>(
        [this](auto then) { std::make_shared<services::Users>(game.user)->RegisterAccount(then); });
  }
  std::string Create(const std::string& name, const std::string& recoveryCode = "") {
    return game.Ask<std::string>([&](auto then) {
      state.CreatePlayer(name, 12100020, recoveryCode, then,
                         [then](auto error) { then("error " + std::to_string(static_cast<int>(error))); });
    });
  }

  masterdata::FolderSource files{MASTERDATA_FOLDER};
  Player game;
  GameWork& state = AddGame(game.save, {files, files, nullptr}).work;
};

TEST(Requests, MakesAPlayerAndKeepsThemUpToDate) {
  Newcomer session;
  GameWork& state = session.state;
  EXPECT_EQ(session.Create(" "), "error 1");
  EXPECT_EQ(session.Create("Aoi", "no such code"), "error 2");
  EXPECT_EQ(session.game.user.secretKey(), "");
  EXPECT_EQ(session.Create("Aoi"), session.game.user.playerId);
  EXPECT_EQ(state.playerWork()->name(), "Aoi");
  EXPECT_EQ(state.playerWork()->skinWork->skinId, 12100020);

  // The callback comes once, after all parts have arrived.
  int told = 0;
  const auto home = [&] { state.GetPlayerPackage([&] { ++told; }); };
  home();
  session.game.RunUntil([&] { return told > 0; });
  EXPECT_EQ(state.badges().presentBox(), 2);
  state.outdated() = {};  // clears marks from replies of the same millisecond
  home();
  EXPECT_EQ(told, 2) << "at once: nothing was wanted";
}

// The game has already sent a request by itself, whose reply may take long. The next caller gets a separate
// request.
TEST(Requests, WhoAsksWhileAnAnswerIsOnItsWayIsToldWhenItIsThere) {
  Newcomer session;
  GameWork& state = session.state;
  session.Create("Aoi");
  session.game.server.Misbehave({.path = "/my/badge"});
  state.GetPlayerPackage(nullptr);
  session.game.RunUntil([&] { return session.game.connections.HasRetries(); });
  session.game.Do([&](auto then) { state.GetPlayerPackage(then); });
  EXPECT_EQ(state.badges().presentBox(), 2);
}

// A goal may be reached on streets that are painted already.
TEST(Requests, StepsBringTheNumberOfRewards) {
  Newcomer session;
  session.Create("Aoi");
  EXPECT_EQ(session.state.badges().presentBox(), 0);
  network::records::Spots::Speed report;
  report.totalMoveDistance = "5000";
  session.state.ReflectSpeed(report);
  session.game.RunUntil([&] { return session.state.badges().presentBox() > 0; });
}

// The first attempt fails. Before the player is read again, the name has changed.
TEST(Requests, WhoReadsThePlayerLateBringsNoOldNameBack) {
  Newcomer session;
  GameWork& state = session.state;
  session.Create("Aoi");
  session.game.server.Misbehave({.path = "/my/player"});
  bool isRead = false;
  state.GetPlayerPackage([&] { isRead = true; });
  session.game.RunUntil([&] { return session.game.connections.HasRetries(); });
  session.game.Do([&](auto then) { state.ChangePlayer("Hana", 12100020, then, nullptr); });
  ASSERT_FALSE(isRead);
  session.game.RunUntil([&] { return isRead; });
  EXPECT_EQ(state.playerWork()->name(), "Hana");
  EXPECT_EQ(session.game.Me().name, "Hana");
}

TEST(Requests, SpotAttributesAreMerged) {
  engine::Engine engine;
  FakeSource tables;
  GameWork& state = AddGame({tables, tables, nullptr}).work;
  records::SpotAttribute attribute;
  attribute.attributeId = 3;
  attribute.name = "Tea houses";
  attribute.logoId = 8;
  attribute.availablePeriodEndTime = "1700000000000";
  state.spotAttributes().Update(attribute);
  attribute.name = "";
  attribute.logoId = 0;
  attribute.availablePeriodEndTime = "";
  attribute.description = "Warm";
  state.spotAttributes().Update(attribute);
  const auto work = state.spotAttributes().Get(3);
  EXPECT_EQ(work->name + work->description, "Tea housesWarm");
  EXPECT_EQ(work->logoId, 8);
  EXPECT_TRUE(work->IsAvailableAt(1700000000000));
  EXPECT_FALSE(work->IsAvailableAt(1700000000001));
}

}  // namespace
