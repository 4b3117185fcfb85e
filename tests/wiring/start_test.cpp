#include <gmock/gmock.h>

#include "app/boot/app_manager.h"
#include "engine/canvas/input_field.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/maths.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/camera/camera_controller.h"
#include "field/player/character_object_manager.h"
#include "network/services/players.h"
#include "save/account.h"
#include "save/player_save.h"
#include "screens/home/view/tutorial_bar.h"
#include "server/game_server.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/full_download_window.h"
#include "ui/dialogs/message_box.h"
#include "ui/items/skin_picker.h"
#include "ui/roots/back_key.h"
#include "ui/roots/fade.h"

namespace wiring {
namespace {

using testing::AllOf, testing::HasSubstr, testing::Not;

class StartTest : public testing::Test {
 protected:
  static std::string TextOf(const char* id) {
    std::string text = ui::ClientText(id);
    std::erase(text, '\n');
    return text;
  }
  // Returns the screen's button with this name, or with a parent of this name.
  static engine::Button& Find(const std::string& name) {
    for (auto* button : ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>()) {
      if (button->object().name == name || button->object().parent()->name == name) return *button;
    }
    throw std::runtime_error("no " + name);
  }
  static void Wait(WholeGame& game) {
    for (int i = 0; i < 15; ++i) game.engine.Step(WholeGame::kFrame);
  }
  static void RunUntilCountryIsSeen(WholeGame& game) {
    game.RunUntil([&] {
      if (game.flow().sequenceName() != "Title") game.Press();
      return game.IsOpen("Title");
    });
    const auto& zoom = game.map->rig->zoom();
    game.RunUntil([&] { return zoom.amountZ() < -1'000'000 && zoom.isViewpointStopped(); });
  }

  engine::TempFolder folder;
  server::GameServer server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
};

TEST_F(StartTest, NameIsWhatCanBeReadOfIt) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("PlayerCreation");
  for (int step = 0; step < 2; ++step) Wait(game), Find("ButtonDecide").Click();
  auto& name = *ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::InputField>().front();
  const auto type = [&](const char* text) {
    name.Set(text);
    Find("ButtonDecide").Click();
    Wait(game);
    return game.Words();
  };
  const std::string question = TextOf("PLAYER_MAKE_CONFIRM_TITLE");
  EXPECT_THAT(type("\u3000\u3000"),
              AllOf(HasSubstr(TextOf("PLAYER_MAKE_NO_NAME")), Not(HasSubstr(question))));
  EXPECT_THAT(type("\u3000太郎 "), HasSubstr("「太郎」"));
  game.RunUntilScreen("Home");
  EXPECT_EQ(game.state->work.playerWork()->name(), "太郎");
}

TEST_F(StartTest, NameOutlivesTheWayBackFromASilentServer) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("PlayerCreation");
  for (int step = 0; step < 2; ++step) Wait(game), Find("ButtonDecide").Click();
  ui::UIRoot::FindRoot("Root Main")->GetInChildren<engine::InputField>()->Set("太郎");
  server.Misbehave({.kind = server::Fault::Reset, .path = "/my/players", .times = 1 << 30});
  const std::string unknown = TextOf("ERROR_NO_OUTCOME");
  game.RunUntil([&] { return game.Press(), game.Words().find(unknown) != std::string::npos; });
  game.RunUntil([&] {
    for (auto* question : game.InWindows<ui::UrgentMessageBox>()) question->OnClickNo();
    return game.flow().sequenceName() != "PlayerCreation";
  });
  server.Behave();
  game.RunUntilScreen("Home");
  EXPECT_EQ(game.state->work.playerWork()->name(), "太郎");
}

TEST_F(StartTest, EachLookProposesItsName) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("PlayerCreation");
  engine::Object& root = *ui::UIRoot::FindRoot("Root Main");
  const auto proposed = [&](int look) {
    Wait(game);
    auto& looks = *root.GetInChildren<ui::SkinScrollList>();
    looks.OnClickIcon(*looks.object().GetAllInChildren<ui::SkinIcon>()[look]->skinWork());
    for (int step = 0; step < 2; ++step) Wait(game), Find("ButtonDecide").Click();
    const std::string name = root.GetInChildren<engine::InputField>()->text();
    for (int step = 0; step < 2; ++step) Wait(game), ui::BackKey::instance()->PressBackKey();
    return name;
  };
  EXPECT_EQ(proposed(0), "お散歩");
  EXPECT_EQ(proposed(1), "ランナー");
}

TEST_F(StartTest, ATappedBodyIsShownInItsOwnColour) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("PlayerCreation");
  const auto& picker = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<ui::SkinPicker>();
  const auto tap = [&](int place) {
    Wait(game);
    auto& looks = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<ui::SkinScrollList>();
    looks.OnClickIcon(*looks.object().GetAllInChildren<ui::SkinIcon>()[place]->skinWork());
  };
  Wait(game);
  const int own = picker.selected()->skinId;
  Wait(game), Find("ButtonDecide").Click();
  tap(1);
  EXPECT_NE(picker.selected()->skinId, own);
  Wait(game), ui::BackKey::instance()->PressBackKey();
  tap(0);
  EXPECT_EQ(picker.selected()->skinId, own);
}

TEST_F(StartTest, ReturnAfterTheNameAsksWhetherItIsRight) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("PlayerCreation");
  for (int step = 0; step < 2; ++step) Wait(game), Find("ButtonDecide").Click();
  auto& name = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<engine::InputField>();
  ASSERT_TRUE(name.isFocused());
  name.OnTyped(engine::KeyEvent{.key = engine::Key::Return, .down = true});
  Wait(game);
  EXPECT_THAT(game.Words(), HasSubstr(TextOf("PLAYER_MAKE_CONFIRM_TITLE")));
}

TEST_F(StartTest, TheReturnKeyStartsButAgreesToNothing) {
  WholeGame game(server.address(), folder.path);
  RunUntilCountryIsSeen(game);
  const auto hit = [&] {
    for (int press = 0; press < 9; ++press) game.PressReturn(), Wait(game);
  };
  hit();
  const auto& agree = Find("ButtonConfirmation");
  for (auto* box : agree.object().parent()->GetAllInChildren<engine::Toggle>()) box->Set(true);
  hit();
  EXPECT_TRUE(agree.isUsable());
  EXPECT_TRUE(game.IsOpen("Title"));
}

// The new player must be fully visible, whatever the distance of the title's camera was.
TEST_F(StartTest, TheNewPlayerIsSeenFromHeadToFoot) {
  WholeGame game(server.address(), folder.path);
  RunUntilCountryIsSeen(game);
  game.RunUntilScreen("PlayerCreation");
  Wait(game);
  const auto& figure = *game.map->characters->Get("new player");
  const engine::Camera& camera = *engine::Camera::Main();
  const glm::vec3 feet = camera.WorldToViewport(figure.GetViewTransform()->position());
  const glm::vec3 middle = camera.WorldToViewport(figure.GetMiddle());
  EXPECT_GT(feet.y, .45);
  EXPECT_GT(middle.y, feet.y + .1);
  EXPECT_LT(middle.y, .85);
  EXPECT_FALSE(figure.GetViewTransform()->Find("Boat")->activeSelf());
}

TEST_F(StartTest, TheParkIsThereBeforeTheNewPlayerIsSeen) {
  WholeGame game(server.address(), folder.path);
  const auto isBuilding = [&] { return game.map->builders && game.map->builders->isBusy(); };
  game.RunUntil([&] {
    if (game.flow().sequenceName() != "PlayerCreation") game.Press();
    return isBuilding();
  });
  const auto& curtain = *ui::Fade::instance()->m_Image;
  EXPECT_EQ(curtain.colour().a, 1);
  game.RunUntil([&] { return curtain.colour().a < 1; });
  EXPECT_FALSE(isBuilding());
}

// The window may have any shape, and the player may be new or known.
TEST_F(StartTest, TheTitleKeepsItsPartsApart) {
  for (const glm::ivec2 window : {glm::ivec2(400, 700), {1600, 1000}}) {
    engine::Screen::SetSize(window);
    for (const bool isNew : {true, false}) {
      SCOPED_TRACE(testing::Message() << window.x << (isNew ? ", new" : ", known"));
      const auto data = folder / std::to_string(window.x);
      WholeGame game(server.address(), data);
      game.RunUntil([&] {
        if (game.flow().sequenceName() != "Title") game.Press();
        return game.IsOpen("Title");
      });
      Wait(game);
      std::vector<engine::Area> parts;
      game.RunUntil([&] {
        parts.clear();
        for (const auto& root : ui::UIRoot::instance()->roots()) {
          for (const auto* rect : root->GetAllInChildren<engine::Rect>()) {
            const std::string& name = rect->object().name;
            if (name != "Name" && name != "Start" && name != "Lens") continue;
            parts.push_back({rect->corners()[0], rect->corners()[2]});
          }
        }
        return parts.size() == (isNew ? 2u : 3u);
      });
      const engine::Area screen{{-1, -1}, window + 1};
      for (std::size_t i = 0; i < parts.size(); ++i) {
        EXPECT_EQ(parts[i].Cut(screen), parts[i]);
        for (std::size_t j = 0; j < i; ++j) {
          const glm::vec2 shared = parts[i].Cut(parts[j]).size();
          EXPECT_EQ(shared.x * shared.y, 0) << i << " and " << j;
        }
      }
      if (isNew) game.RunUntilScreen("Home");
    }
  }
}

// The camera of the title may have turned around the town for any time.
TEST_F(StartTest, AWalkBeginsWithNorthAtTheTop) {
  WholeGame(server.address(), folder.path).RunUntilScreen("Home");
  WholeGame game(server.address(), folder.path);
  game.RunUntil([] { return WholeGame::IsOpen("Title"); });
  const auto yaw = [&] { return game.map->rig->turning().GetPivotAngle().y; };
  game.RunUntil([&] { return yaw() > 120; });
  game.RunUntilScreen("Home");
  Wait(game);
  EXPECT_NEAR(engine::DeltaAngle(yaw(), 0), 0, 1);
}

// The player has been welcomed before, so no other window interrupts the first walk.
TEST_F(StartTest, NewPlayerIsAskedToWalkAsSoonAsTheMapIsThere) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  const auto* lesson = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::TutorialBar>(true);
  game.RunUntil([&] { return lesson->m_Base->activeInHierarchy(); });
  EXPECT_THAT(lesson->m_TextMessage->text(), HasSubstr("さあ、歩いてみましょう！"));
  EXPECT_EQ(game.Words(), "");
}

// The game may close between the creation of a player and the first step.
TEST_F(StartTest, NewPlayerIsWelcomedAtTheNextStartIfTheFirstWasInterrupted) {
  WholeGame(server.address(), folder.path).RunUntilScreen("Prologue");
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Prologue");
  game.RunUntilScreen("Home");
}

TEST_F(StartTest, ATapEndsThePrologue) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Prologue");
  const auto& clock = game.engine.clock();
  const double begin = clock.time;
  game.RunUntil([&] {
    ui::BackKey::instance()->PressBackKey();
    return game.flow().sequenceName() == "Home";
  });
  EXPECT_GT(clock.time, begin + .6) << "not by mistake";
  EXPECT_LT(clock.time, begin + 3);
}

TEST_F(StartTest, FullDownloadWaitsUntilItsEndIsRead) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  const auto download = [&] {
    app::AppManager::instance()->loadAssetBundleAll = true;
    app::AppManager::instance()->HotReset();
    game.RunUntil([] { return ui::FullDownloadWindow::instance() != nullptr; });
  };
  download();
  const std::string end = TextOf("OPTION_FULL_DOWNLOAD_SUCCESS");
  game.RunUntil([&] { return game.Words().find(end) != std::string::npos; });
  Wait(game);
  EXPECT_EQ(game.flow().sequenceName(), "Loading");
  game.RunUntilScreen("Title");

  download();
  ui::FullDownloadWindow::instance()->OnClickInterruption();
  game.RunUntil([&] {
    EXPECT_EQ(game.Words().find(end), std::string::npos);
    return game.IsOpen("Title");
  });
}

TEST_F(StartTest, CodeBringsThePlayerToAnotherDevice) {
  std::string moved, name, code;
  const auto takeCode = [&](WholeGame& game) {
    code.clear();
    std::make_shared<network::services::MyPlayer>()->GetRecoveryCode(
        [&](const auto& reply) { code = reply.code; });
    game.RunUntil([&] { return !code.empty(); });
  };
  const auto takeOver = [&](const char* device, bool isAnswered = true) {
    WholeGame game(server.address(), folder / device);
    game.RunUntil([&] {
      if (game.flow().sequenceName() == "Loading") game.Press();
      return game.IsOpen("Title");
    });
    Find("TITLE_TAKE_OVER").Click();
    Wait(game);
    const auto inputs = game.InWindows<engine::InputField>();
    ASSERT_EQ(inputs.size(), 2u);
    inputs[0]->Set(name);
    inputs[1]->Set(code);
    game.Press();
    game.RunUntil([&] { return !game.InWindows<ui::MessageBox>().empty(); });  // a question or the result
    Wait(game);
    if (!isAnswered) server.Misbehave({.kind = server::Fault::LoseAnswer, .path = "/my/players"});
    game.RunUntil([&] { return game.Press(), game.IsOpen("Home"); });
    EXPECT_EQ(game.save.account.playerId, moved);
    takeCode(game);
  };
  {
    WholeGame old(server.address(), folder / "old");
    old.RunUntilScreen("Home");
    moved = old.save.account.playerId;
    name = old.state->work.playerWork()->name();
    takeCode(old);
  }
  takeOver("new");
  takeOver("new");  // has no effect, as the player is already there
  for (const bool isAnswered : {true, false}) {
    SCOPED_TRACE(isAnswered);
    const char* device = isAnswered ? "started" : "unanswered";
    WholeGame(server.address(), folder / device).RunUntilScreen("Home");
    takeOver(device, isAnswered);  // replaces the device's player
  }

  const auto runUntilWords = [&](WholeGame& game, const char* textId) {
    const std::string text = TextOf(textId);
    game.RunUntil([&] { return game.Words().find(text) != std::string::npos || (game.Press(), false); });
    Wait(game);
  };
  const auto press = [](WholeGame& game, const char* textId) {
    for (auto* button : game.InWindows<engine::Button>()) {
      const auto* label = button->object().GetInChildren<engine::Text>();
      if (label != nullptr && label->text() == ui::ClientText(textId)) return button->Click();
    }
    FAIL() << textId;
  };
  {
    WholeGame old(server.address(), folder / "old");
    runUntilWords(old, "ERROR_UNAUTHORIZED_PLAYER_SESSION_REVOKED");
    runUntilWords(old, "TITLE_PLAYER_MOVED");
    press(old, "TITLE_BRING_BACK");
    runUntilWords(old, "TAKE_OVER_MESSAGE");
  }
  WholeGame old(server.address(), folder / "old");
  runUntilWords(old, "TITLE_PLAYER_MOVED");
  press(old, "TITLE_BEGIN_ANEW");
  old.RunUntil([&] { return old.Press(), old.IsOpen("Home"); });
  EXPECT_NE(old.save.account.playerId, moved);
  EXPECT_EQ(old.save.account.lostPlayerId, "");
}

// For each kind of request during a start, one reply gets lost. The server has done what it was asked.
TEST_F(StartTest, EveryFirstAnswerMayBeLost) {
  std::string made;
  for (const bool isNew : {true, false}) {
    for (const char* path :
         {"/meta/data.json", "/AssetBundles", "/Skin.pbf", "/config.tar", "/pack1.tar", "/registerAccount",
          "/getPlayers", "/login", "/my/players", "/my/player", "/my/resumes", "/my/walkStones",
          "/badgeCount", "/my/states/visit", "/my/blockPercents"}) {
      server.Misbehave({.kind = server::Fault::LoseAnswer, .path = path});
    }
    WholeGame game(server.address(), folder.path);
    game.RunUntilScreen("Home");
    game.RunUntil([&] {
      game.Press();
      const auto* player = game.state->work.playerWork();
      return player != nullptr && player->rankExp() > 0;
    });
    if (isNew) made = game.save.account.playerId;
    EXPECT_EQ(game.save.account.playerId, made);
    server.Behave();
  }
}

}  // namespace
}  // namespace wiring
