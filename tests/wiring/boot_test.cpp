#include <gmock/gmock.h>
#include <httplib.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <map>
#include <random>

#include "app/boot/app_manager.h"
#include "app/boot/clearing_data_cache.h"
#include "app/flow/sequence_setting.h"
#include "engine/files/files.h"
#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_taps.h"
#include "field/entities/things/criterion_box_manager.h"
#include "field/player/character_object_manager.h"
#include "framework/cache/file_cache.h"
#include "framework/clock/time_manager.h"
#include "framework/http/curl_plugin.h"
#include "network/services/debug.h"
#include "save/account.h"
#include "save/player_save.h"
#include "screens/destinations/player.h"
#include "server/game_server.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/log_guard.h"
#include "tests/support/rounds.h"
#include "tests/wiring/whole_game.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/roots/back_key.h"

namespace wiring {
namespace {

using server::Fault;

class BootTest : public testing::Test {
 protected:
  engine::TempFolder folder;
  server::GameServer server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs", .gifts = true}};
};

TEST_F(BootTest, NewPlayerComesOntoTheMapAndIsTheSameOneNextTime) {
  std::string player;
  {
    WholeGame game(server.address(), folder.path);
    game.RunUntilScreen("Home");
    player = game.save.account.playerId;
    EXPECT_FALSE(player.empty());
    game.RunUntil([&] { return game.state->work.playerWork()->rankExp() > 0; });  // waits for a painted block
  }
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  EXPECT_EQ(game.save.account.playerId, player);
}

TEST_F(BootTest, AtMidnightTheGiftOfTheNewDayComesIntoTheOpenGame) {
  constexpr std::chrono::hours kDay(24);
  std::atomic<std::chrono::hours> ahead{};
  const server::GameServer lasting(
      {.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs", .clock = [&] {
         return std::chrono::system_clock::now() + ahead.load();
       }});
  WholeGame game(lasting.address(), folder.path);
  game.RunUntilMap();
  const auto& badges = game.state->work.badges();
  const int waiting = badges.presentBox();
  ahead = kDay;
  auto* clock = framework::TimeManager::instance();
  const std::int64_t tomorrow = clock->GetUnixTimeMillisecond() + std::chrono::milliseconds(kDay).count();
  game.RunUntil([&] {
    clock->SetUnixTimeMillisecond(tomorrow);  // again, since an answer of yesterday may correct it
    return badges.presentBox() > waiting;
  });
}

// The table arrives completely, but its content is no table.
TEST_F(BootTest, UnreadableTableIsNamedAndFetchedAgain) {
  const auto tables = folder / "served", table = tables / "Skin.pbf", kept = folder / "kept";
  std::filesystem::copy(MASTERDATA_FOLDER, tables);
  const server::GameServer faulty({.masterdata = tables, .sounds = "assets/sound/packs"});
  std::filesystem::rename(table, kept);
  engine::WriteFile(table, "<html>");

  ExpectError expected("Skin.pbf");
  WholeGame game(faulty.address(), folder / "device");
  game.RunUntil([&] { return game.Words().find("Skin.pbf") != std::string::npos || (game.Press(), false); });
  std::filesystem::rename(kept, table);
  game.RunUntilScreen("Home");
}

TEST_F(BootTest, ScreenThatDoesntGetReadyOffersTheTitle) {
  struct Stuck : app::SequenceBase {
    bool IsInitialized() override { return false; }
  };
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  // Replaces the options with a screen that never becomes ready.
  app::AddSequence({.name = "OptionSetting", .build = [](engine::Object& object) { object.Add<Stuck>(); }});
  game.flow().RequestChange(screens::OptionSetting(), false, true);
  std::string text = ui::ClientText("ERROR_NOT_READY");
  std::erase(text, '\n');
  game.RunUntil([&] { return game.Words().find(text) != std::string::npos; });
  game.RunUntil([&] {
    for (auto* question : game.InWindows<ui::UrgentMessageBox>()) question->OnClickNo();
    return game.IsOpen("Title");
  });
}

// Something that goes wrong during the start, and the text of the window that reports it.
struct Failure {
  const char* name;
  Fault fault;
  const char* text;  // a client text, or the server's own words
  bool hasPlayer = false;
  const char* screen = "Loading";  // where it happens; null if that may vary
};
void PrintTo(const Failure& f, std::ostream* out) { *out << f.name; }

class FailedBootTest : public BootTest, public testing::WithParamInterface<Failure> {};

TEST_P(FailedBootTest, EndsInItsWindowAndGoesOnAfterItsButton) {
  if (GetParam().hasPlayer) WholeGame(server.address(), folder.path).RunUntilScreen("Home");
  Fault fault = GetParam().fault;
  fault.times = 1 << 30;
  server.Misbehave(fault);
  WholeGame game(server.address(), folder.path);
  const bool isOurs = ui::LocalizeManager::instance()->HasClientText(GetParam().text);
  std::string text = isOurs ? ui::ClientText(GetParam().text) : GetParam().text;
  std::erase(text, '\n');
  game.RunUntil([&] { return game.Words().find(text) != std::string::npos || (game.Press(), false); });
  if (GetParam().screen != nullptr) {
    EXPECT_EQ(game.flow().sequenceName(), GetParam().screen);
  }
  server.Behave();
  game.RunUntilScreen("Home");
  game.RunUntil([] { return !ui::BackKey::instance()->isLocked(); });  // waits for the first message to open
}

INSTANTIATE_TEST_SUITE_P(
    All, FailedBootTest,
    testing::Values(Failure{"Manifest", {.path = "/AssetBundles"}, "ERROR_GET_11003"},
                    Failure{"Sound", {.kind = Fault::Truncate, .path = "/config.tar"}, "ERROR_GET_11003"},
                    Failure{"Account", {.path = "/registerAccount", .status = 400}, "ERROR_POST_PUT_DELETE"},
                    Failure{"Players", {.path = "/getPlayers", .status = 400}, "ERROR_POST_PUT_DELETE"},
                    Failure{"Login", {.path = "/login", .status = 400}, "ERROR_POST_PUT_DELETE", true},
                    Failure{"Maintenance", Fault::Maintenance("back at noon"), "back at noon"},
                    Failure{"Ban", Fault::Ban("you know why"), "you know why"},
                    Failure{"Revoked",
                            {.path = "/my/player", .status = 401, .code = 1101},
                            "ERROR_UNAUTHORIZED_PLAYER_SESSION_REVOKED",
                            true,
                            nullptr}));

// Whether the page shows this text, and not a window.
bool PageSays(const char* textId) {
  const auto words = ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Text>();
  return std::ranges::any_of(words, [&](auto* word) { return word->text() == ui::ClientText(textId); });
}

TEST_F(BootTest, GetsDataReadyUntilTheFirstMessageToThePlayer) {
  WholeGame game(server.address(), folder.path);
  game.RunUntil([] { return PageSays("SYSTEM_DOWNLOAD"); });
  game.RunUntil([] { return WholeGame::CanPress(); });
  EXPECT_FALSE(PageSays("SYSTEM_DOWNLOAD"));
}

TEST_F(BootTest, SaysWhatItWaitsForWhileTheServerGivesNoAnswerAndOffersTheWayOut) {
  for (const char* path : {"/Skin.pbf", "/login"}) {  // requests of a new player, then of a known one
    SCOPED_TRACE(path);
    server.Misbehave({.kind = Fault::LoseAnswer, .path = path, .times = 1 << 30});
    WholeGame game(server.address(), folder.path);
    game.RunUntil([&] { return PageSays("SYSTEM_WAIT_FOR_SERVER") || (game.Press(), false); });
    EXPECT_EQ(game.Words(), "");
    const auto buttons = ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>();
    ASSERT_EQ(buttons.size(), 1u);
    buttons[0]->Click();
    game.RunUntil([&] { return PageSays("SYSTEM_DOWNLOAD"); });  // the button has restarted the game
    server.Behave();
    game.RunUntilScreen("Home");
  }
}

// The server has created the player, but the device doesn't know that.
TEST_F(BootTest, PlayerWhoseMakingWasNotAnsweredIsFoundAgain) {
  server.Misbehave({.kind = Fault::LoseAnswer, .path = "/my/players"});
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  EXPECT_EQ(game.state->work.playerWork()->uniqId, game.save.account.playerId);
}

// Presses a button of the map if it is there. A treasure box may cover the map.
void PressOnMap(const std::string& name) {
  for (auto* button : ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>()) {
    if (button->object().name == name) return button->Click();
  }
}

TEST_F(BootTest, CameraComesBackToThePlayer) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  auto& camera = *game.map->rig;
  const auto distance = [&] {
    const auto& player = game.state->work.playerWork()->uniqId;
    return glm::distance(camera.root().position(), game.map->characters->Get(player)->position());
  };
  game.RunUntil([&] { return game.Press(), distance() < 1; });  // waits for the camera to reach the player
  game.RunUntil([&] {
    game.Press();  // the map doesn't move while a message is open
    if (!camera.target().isLookAtMode() && distance() > 100) return true;
    camera.gestures().groundMove = glm::vec2(100, 0);
    return false;
  });
  game.RunUntil([&] {  // taps are ignored while a message is open
    game.Press();
    if (game.IsOpen("Home")) PressOnMap("ButtonCameraReset");
    return camera.target().isLookAtMode();
  });
  game.RunUntil([&] { return game.Press(), distance() < 1; });
}

TEST_F(BootTest, WalkingPaintsTheMapToMusicAndIsHeard) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  EXPECT_TRUE(std::ranges::any_of(game.heard, [](const auto& voice) { return voice.second.loop; }));
  const auto experience = [&] { return game.state->work.playerWork()->rankExp(); };
  game.RunUntil([&] { return experience() > 0; });
  const auto before = std::pair(experience(), game.heard.size());
  game.steering = {.direction = {0, 1}, .fast = true};
  game.WalkUntil([&] { return experience() > before.first && game.heard.size() > before.second; });
}

TEST_F(BootTest, WalkingPointsPaintFromAfar) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  const state::GameWork& state = game.state->work;
  constexpr int kMuch = 700;  // experience that a longer walk would bring
  std::make_shared<network::services::Debug::DebugAddRankExp>()->Post({game.save.account.playerId, kMuch},
                                                                      nullptr);
  game.steering = {.direction = {0, 1}, .fast = true};
  game.WalkUntil([&] { return game.Press(), state.playerWork()->remoteEnabled(); });
  EXPECT_GE(state.walkingPoints().current(), state.walkingPoints().max()) << "they come with the rank";
  auto& city = *game.map->city;
  // The tutorial waits for some steps, and then switches to remote painting.
  game.RunUntil([&] { return game.Press(), city.selection().remoteMode(); });
  game.steering = {};
  for (int frame = 0; frame < 90; ++frame) game.engine.Step(game.kFrame);  // waits for the figure to stop

  int calm = 0;  // frames without a window, after which the tutorial goes on
  game.RunUntil([&] {
    calm = game.InWindows<engine::Button>().empty() ? calm + 1 : 0;
    game.Press();
    return calm > 30 && city.selection().remoteMode();
  });
  const auto paint = [&] {
    std::string target;
    game.RunUntil([&] {
      city.ForEachBlock([&](const auto& block) {
        const std::string& id = block.uniqId();
        if (game.map->hiddenBoxes->HasBox(id)) return;  // is explained first
        if (city.taps().IsRemoteTapTarget(id) && !city.selection().IsInCircle(id)) target = id;
      });
      return !target.empty();
    });
    const int painted = city.replies().remotePaintCount;
    city.onPointerClick.Raise(target, city.GetBlock(target)->position());
    // Clicks repeatedly: if the price of the block wasn't visible, the first click only moves the map there.
    game.RunUntil([&, frame = 0]() mutable {
      if (++frame % 60 == 0) city.onPointerClick.Raise(target, city.GetBlock(target)->position());
      return city.replies().remotePaintCount > painted;
    });
  };
  const auto points = state.walkingPoints().current();
  paint();
  EXPECT_LT(state.walkingPoints().current(), points);
  const auto isPraised = [&] { return game.Words().find("塗れました") != std::string::npos; };
  game.RunUntil([&] { return isPraised() || (game.Press(), false); });
  game.RunUntil([&] { return game.Press(), !isPraised(); });
  paint();  // there is time for more before the lesson leads back
  game.RunUntil([&] { return game.Press(), !city.selection().remoteMode(); });  // waits for the lesson to end
}

// Counts the requests whose refusals reach the game. The server also refuses late requests of an ended
// session, but nothing waits for those any more.
class CountsRefusals : public framework::Plugin {
 public:
  using Count = std::map<std::string, int>;  // number of refusals by URL
  explicit CountsRefusals(Count& refusals) : refusals_(refusals) {}

  std::shared_ptr<framework::Transfer> Send(framework::Request request) override {
    const auto sent = curl_.Send(std::move(request));
    if (sent == nullptr) return nullptr;
    return {sent.get(), [&refusals = refusals_, sent](const framework::Transfer* left) {
              if (left->isDone() && (left->code == 400 || left->code == 401)) ++refusals[left->request.url];
            }};
  }

 private:
  framework::CurlPlugin curl_;
  Count& refusals_;
};

// A reset ends a session while its requests are running. None of them may reach the server as a request of
// the next session.
TEST_F(BootTest, ResetsWhileWalkingKeepThePlayer) {
  CountsRefusals::Count refusals;
  WholeGame game(server.address(), folder.path);
  framework::Client::Use(std::make_unique<CountsRefusals>(refusals));
  const auto& user = game.save.account;
  const auto keys = [&] { return user.playerId + user.secretKey() + user.accountSecretKey(); };
  std::string revoked = ui::ClientText("ERROR_UNAUTHORIZED_PLAYER_SESSION_REVOKED");
  std::erase(revoked, '\n');
  game.steering = {.direction = {0, 1}, .fast = true};
  std::mt19937 random(1);
  std::string first;
  int revocations = 0;
  PlayRounds(12, [&](int reset) {
    game.RunUntil([&] {
      revocations += game.Words().find(revoked) != std::string::npos;
      game.Press();
      return game.IsOpen("Home") && !game.save.account.playerId.empty();
    });
    if (first.empty()) first = keys();
    ASSERT_EQ(keys(), first) << "after reset " << reset;
    for (auto frames = random() % 90; frames > 0; --frames) game.engine.Step(game.kFrame);
    app::AppManager::instance()->HotReset();
    // Some resets are followed by another one while the game fades or loads. In between, open windows may be
    // answered.
    for (auto frames = random() % 120; frames > 0; --frames) {
      game.engine.Step(game.kFrame);
      if (reset % 2 == 0) game.Press();
    }
    if (reset % 3 == 0) app::AppManager::instance()->HotReset();
  });
  EXPECT_EQ(revocations, 0);
  EXPECT_THAT(refusals, testing::IsEmpty());
}

// Resets the game in each of the frames in which it requests and loads the map.
TEST_F(BootTest, ResetBeforeTheTitleLeavesNoMapBehind) {
  WholeGame game(server.address(), folder.path);
  int frames = -1;  // frames since the loading screen was closed
  game.flow().onPreDestroy.Add([&](const std::string& screen) {
    if (screen == "Loading") frames = 0;
  });
  bool isLoading = false;
  game.flow().onOpen.Add([&](const std::string& screen) { isLoading = screen == "Loading"; });
  for (int reset = 0; reset < 4; ++reset) {
    SCOPED_TRACE(reset);
    game.RunUntil([&] { return game.Press(), frames >= 0; });
    for (; frames < reset; ++frames) game.engine.Step(game.kFrame);
    frames = -1;  // reset before the loading screen opens, as it may close in the same frame
    isLoading = false;
    app::AppManager::instance()->HotReset();
    game.RunUntil([&] { return isLoading; });
    EXPECT_FALSE(game.map->city);
  }
}

// If the server doesn't know the player any more, the game creates a new one. It doesn't if only the device
// has lost its secrets. The old player is still in the old world.
TEST_F(BootTest, PlayerWhomTheServerDoesntKnowBeginsAnewAndIsToldSo) {
  const auto start = [&](const std::string& address, const char* news = "") {  // returns the player
    WholeGame game(address, folder / "device");
    std::string told;
    game.RunUntil([&] {
      for (const char* id : {"SYSTEM_PLAYER_UNKNOWN", "TAKE_OVER_SUCCESS"}) {
        std::string text = ui::ClientText(id);
        std::erase(text, '\n');
        if (game.Words().find(text) != std::string::npos) told = id;
      }
      game.Press();
      return game.IsOpen("Home") && !game.save.account.playerId.empty();
    });
    EXPECT_EQ(told, news);
    return game.save.account.playerId;
  };
  const std::string old = start(server.address());
  const server::GameServer otherWorld({.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  const std::string player = start(otherWorld.address(), "SYSTEM_PLAYER_UNKNOWN");
  EXPECT_NE(player, old);
  EXPECT_EQ(start(otherWorld.address()), player);
  std::filesystem::remove_all(folder / "device/data/protected");
  EXPECT_EQ(start(otherWorld.address()), player);
  EXPECT_EQ(start(server.address()), old);
  const server::GameServer thirdWorld({.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  std::filesystem::remove_all(folder / "device/data/protected");
  EXPECT_NE(start(thirdWorld.address(), "SYSTEM_PLAYER_UNKNOWN"), old) << "with neither secrets nor world";
}

TEST_F(BootTest, OldBuildIsSentToTheStoreEachTime) {
  // A browser that records the addresses that it opens.
  const std::filesystem::path browser = folder / "xdg-open", visits = folder / "visits";
  std::ofstream(browser) << "#!/bin/sh\necho \"$1\" >> " << visits.string() << "\n";
  std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
  const std::string path = getenv("PATH");
  setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
  const std::shared_ptr<void> restore(nullptr, [&](void*) { setenv("PATH", path.c_str(), 1); });

  httplib::Server meta;
  std::atomic<int> asked = 0;
  meta.Get("/meta/data.json",
           [&](const auto&, auto& response) {  // the first reply doesn't contain any release
             response.set_content(++asked == 1 ? "{}" : R"({"curr": {"android": 374}})", "application/json");
           });
  meta.set_keep_alive_max_count(1);  // the server stops without waiting for idle connections
  const int port = meta.bind_to_any_port("127.0.0.1");
  std::thread listening([&] { meta.listen_after_bind(); });
  const std::shared_ptr<void> stop(nullptr, [&](void*) { meta.stop(), listening.join(); });

  WholeGame game("http://127.0.0.1:" + std::to_string(port), folder.path, "1.1.1.373");
  std::string text = ui::ClientText("SYSTEM_UPDATE_REQUIRED");
  std::erase(text, '\n');
  const auto isShown = [&] { return game.Words().find(text) != std::string::npos; };
  std::string seen;
  for (int start = 0; start < 3; ++start) {
    game.RunUntil(isShown);
    game.RunUntil([&] { return game.Press(), !isShown(); });
    seen += "http://127.0.0.1:" + std::to_string(port) + "/store\n";
    game.RunUntil([&] {
      std::ifstream file(visits);
      return std::string(std::istreambuf_iterator(file), {}) == seen;
    });
  }
}

TEST_F(BootTest, CacheIsClearedOnlyWhenThePlayerSaysSoAndTheGameStartsAnew) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  const auto isKept = [tables = framework::FileCache::CacheDirectoryRoot() / "master"] {
    return std::filesystem::exists(tables) && !std::filesystem::is_empty(tables);
  };
  const auto answer = [&](void (ui::MessageBox::*click)()) {
    std::optional<bool> cleared;
    app::ClearingDataCache::Execute([&](bool value) { cleared = value; });
    game.RunUntil([&] { return game.CanPress(); });
    (game.InWindows<ui::MessageBox>().front()->*click)();
    game.RunUntil([&] { return game.Press(), cleared.has_value(); });
    return *cleared;
  };
  EXPECT_FALSE(answer(&ui::MessageBox::OnClickNo));
  EXPECT_TRUE(isKept());
  EXPECT_TRUE(answer(&ui::MessageBox::OnClickYes));
  EXPECT_FALSE(isKept());

  app::AppManager::instance()->clearCache = true;
  app::AppManager::instance()->HotReset();
  game.RunUntil([&] { return game.flow().sequenceName() == "Loading"; });
  game.RunUntilScreen("Home");
  EXPECT_TRUE(isKept());
  EXPECT_FALSE(app::AppManager::instance()->clearCache);
}

// The game is reset on the map, and repeatedly while it loads or changes screens.
TEST_F(BootTest, TwentyResetsLeaveNothingBehind) {
  WholeGame game(server.address(), folder.path);
  std::vector<std::size_t> objects;
  for (int reset = 0; reset < 20; ++reset) {
    if (reset % 4 == 0) {
      game.RunUntilScreen("Home");
      game.RunUntil([] { return !ui::BackKey::instance()->isLocked(); });
    }
    app::AppManager::instance()->HotReset();
    if (reset % 4 == 0) {
      game.RunUntil([&] { return game.flow().sequenceName() == "Loading"; });
      objects.push_back(game.engine.objectCount());
    }
    for (int frame = 0; frame < reset; ++frame) game.engine.Step(game.kFrame);
  }
  game.RunUntilScreen("Home");
  // The objects may include the sign of a running request. If each reset left one object, there would be
  // sixteen.
  EXPECT_THAT(objects, testing::Each(testing::Le(objects.front() + 3)));
}

}  // namespace
}  // namespace wiring
