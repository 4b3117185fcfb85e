#include "state/game/game_work_updater.h"

#include <gmock/gmock.h>

#include "masterdata/store/folder_source.h"
#include "network/services/inventory.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/spot_attributes.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/services/player.h"
#include "tests/state/game/add_game.h"
#include "tests/state/quiet_hooks.h"

namespace {

using namespace state;
using network::records::Responses::ApiResponse;
using server::Fault;
using services::MyInventory;
using testing::ElementsAre;
using testing::IsEmpty;
using Updater = GameWorkUpdater;

// Someone with an account, at the screen where new players are made.
struct Newcomer {
  Newcomer() {
    hooks = QuietHooks();
    state.InitializeWork();
    network::AccountProvider::Factory::loginType = false;
    network::AccountProvider::Factory::Create(game);
    game.Ask<records::User::Account>(
        [this](auto then) { std::make_shared<services::Users>(game.user)->RegisterAccount(then); });
  }
  std::string Create(const std::string& name, const std::string& recoveryCode = "") {
    return game.Ask<std::string>([&](auto then) {
      Updater::CreatePlayer(name, 12100020, recoveryCode, then,
                            [then](auto error) { then("error " + std::to_string(static_cast<int>(error))); });
    });
  }

  masterdata::FolderSource files{MASTERDATA_FOLDER};
  Player game;
  GameWork& state = AddGame(game.save, {files, files, nullptr}).work;
};

TEST(Updater, MakesAPlayerAndKeepsThemUpToDate) {
  Newcomer session;
  GameWork& state = session.state;
  EXPECT_EQ(session.Create(" "), "error 1");
  EXPECT_EQ(session.Create("Aoi", "no such code"), "error 2");
  EXPECT_EQ(session.game.user.secretKey(), "");
  EXPECT_EQ(session.Create("Aoi"), session.game.user.playerId);
  EXPECT_EQ(state.playerWork()->name(), "Aoi");
  EXPECT_EQ(state.playerWork()->skinWork->skinId, 12100020);

  // One part fails; the others are there before the one answer comes.
  std::vector<std::string> told;
  const auto home = [&] {
    Updater::GetPlayerPackage([&] { told.push_back("done"); }, [&] { told.push_back("failed"); });
  };
  state.playerWork()->SetName(" ");
  home();
  session.game.RunUntil([&] { return !told.empty(); });
  EXPECT_THAT(std::exchange(told, {}), ElementsAre("failed"));
  EXPECT_EQ(state.badges().presentBox(), 2);
  home();
  EXPECT_THAT(told, ElementsAre("done")) << "at once: nothing was wanted";
}

// Events count only for players whose inventory they keep.
TEST(Updater, GameEvents) {
  const auto send = [](std::vector<Updater::Event> events) {
    ApiResponse reply;
    reply.ev = std::move(events);
    Updater::EmitEvent(reply);
  };
  const auto bag = [](int item, int count) {
    return Updater::Event{
        "UpdateBag",
        fmt::format(R"({{"itemId":{},"count":{},"lastGain":"2027-01-01T00:00:00Z"}})", item, count)};
  };
  const auto held = [] {
    std::vector<std::string> items;
    for (const auto& item : MyInventory::FilterCache(MyInventory::Filter::All))
      items.push_back(fmt::format("{}x{}", item.id, item.bagCount));
    return items;
  };
  Updater::InitEventHandlers({"Sync_Inventory", "sync_inventory "}, nullptr);
  send({bag(1, 1)});
  EXPECT_THAT(Updater::EventHistory(), IsEmpty());

  bool ready = false;
  Updater::InitEventHandlers({"other", "sync_inventory"}, [&] { ready = true; });
  EXPECT_TRUE(ready);
  send({bag(1, 3), bag(2, 1), {"Else", ""}, bag(2, 0)});
  EXPECT_THAT(held(), ElementsAre("1x3"));
  EXPECT_THROW(send({bag(4, 4), {"UpdateBag", "{"}, bag(5, 5)}), std::runtime_error);
  EXPECT_THAT(held(), ElementsAre("1x3", "4x4"));
  for (int i = 0; i < 100; ++i) send({{"Event " + std::to_string(i), ""}});
  EXPECT_EQ(Updater::EventHistory().size(), 100u);
  EXPECT_EQ(Updater::EventHistory().front().type, "Event 0");
  Updater::InitEventHandlers({}, nullptr);
}

TEST(Updater, SpotAttributesAreMerged) {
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
  EXPECT_TRUE(work->CheckAvaliable(1700000000000));
  EXPECT_FALSE(work->CheckAvaliable(1700000000001));
}

}  // namespace
