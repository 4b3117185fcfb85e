#include <gtest/gtest.h>

#include "app/resources/asset_bundle_manager.h"
#include "app/sound/sound_manager.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/slider.h"
#include "engine/files/files.h"
#include "network/records/players.h"
#include "network/services/players.h"
#include "save/account.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "screens/account/taking_over_account.h"
#include "screens/destinations/home.h"
#include "screens/destinations/player.h"
#include "server/game_server.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/roots/back_key.h"
#include "ui/widgets/switch.h"

namespace wiring {
namespace {

using save::PlayerSave;

class SettingsTest : public testing::Test {
 protected:
  static engine::Object& Layer() { return *ui::UIRoot::FindRoot("Root Main"); }
  // Returns the control in the row with this text.
  template <class Control>
  static Control& Find(const char* textId) {
    for (Control* control : Layer().GetAllInChildren<Control>(true)) {
      for (const engine::Object* o = &control->object(); o != nullptr; o = o->parent()) {
        if (o->name == textId) return *control;
      }
    }
    throw std::runtime_error(std::string("there is no ") + textId);
  }
  static void Wait(WholeGame& game) {
    for (int i = 0; i < 15; ++i) game.engine.Step(WholeGame::kFrame);
  }
  static bool IsShown(const std::string& words) {
    for (const auto* text : Layer().GetAllInChildren<engine::Text>()) {
      if (text->object().activeInHierarchy() && text->text().find(words) != std::string::npos) return true;
    }
    return false;
  }
  static void Open(WholeGame& game) {
    game.RunUntilScreen("Home");
    game.flow().RequestChange(screens::OptionSetting(), true, false);
    game.RunUntil([] { return WholeGame::IsOpen("OptionSetting"); });
    Wait(game);
  }

  engine::TempFolder folder;
  server::GameServer server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
};

TEST_F(SettingsTest, ATransferCodeBringsThePlayerHoweverItIsTyped) {
  std::string player, name, code;
  {
    WholeGame game(server.address(), folder / "old");
    game.RunUntilScreen("Home");
    player = game.save.account.playerId;
    name = game.state->work.playerWork()->name();
    std::make_shared<network::services::MyPlayer>()->GetRecoveryCode(
        [&](const auto& reply) { code = reply.code; });
    game.RunUntil([&] { return !code.empty(); });
  }
  std::ranges::transform(code, code.begin(), [](unsigned char c) { return std::toupper(c); });
  WholeGame game(server.address(), folder / "new");
  game.RunUntil([&] { return game.IsOpen("Title") || (game.Press(), false); });
  screens::TakingOverAccount::Execute(nullptr, nullptr);
  auto& window = *game.InWindows<screens::TakingOverAccount>().at(0);
  window.m_InputPlayerName->Set(" " + name);
  window.m_InputRecoveryCode->Set(code + "\u3000");
  window.OnClickRecoveryCode();
  game.RunUntil([&] { return game.save.account.playerId == player; });
}

TEST_F(SettingsTest, NobodyIsOfferedADownloadOfNothing) {
  WholeGame game(server.address(), folder.path);
  auto& bundles = *app::AssetBundleManager::instance();
  for (const bool isThere : {false, true}) {
    if (isThere) bundles.LoadAssetBundleAll();
    game.RunUntil([&] {
      if (game.CanPress()) game.Press();  // presses "Try again" if the server is slow
      return bundles.isInitialized() && bundles.HasMore() != isThere;
    });
    Open(game);
    Find<engine::Button>("OPTION_PAGE_ACCOUNT").Click();
    Wait(game);
    EXPECT_TRUE(Find<engine::Button>("OPTION_USER_ID").object().activeInHierarchy());
    EXPECT_EQ(Find<engine::Button>("OPTION_FULL_DOWNLOAD").object().activeSelf(), !isThere);
    game.flow().RequestChange(screens::Home(), false, false);
    game.RunUntilMap();
  }
}

constexpr std::pair<const char*, bool save::Settings::*> kSwitches[] = {
    {"OPTION_NIGHT_MODE", &save::Settings::nightMode},
    {"OPTION_MAP_TEXT", &save::Settings::visibleMapText},
    {"OPTION_MAP_TARGET", &save::Settings::mapTargetMode},
    {"OPTION_UI_SPOT", &save::Settings::homeUISpotMode},
    {"OPTION_SHAKE", &save::Settings::paintVibrateMode},
    {"OPTION_AUTO_SLEEP", &save::Settings::autoSleep},
    {"OPTION_SWIPE_3D", &save::Settings::singleSwipeRotate3D},
    {"OPTION_SWIPE_2D", &save::Settings::singleSwipeRotate2D},
    {"OPTION_VERTICAL_REVERSE", &save::Settings::isVerticalCameraReverse},
    {"OPTION_HORIZONTAL_REVERSE", &save::Settings::isHorizontalCameraReverse},
};

TEST_F(SettingsTest, EveryChangeWorksAtOnceAndIsThereAfterARestart) {
  std::map<const char*, bool> chosen;
  {
    WholeGame game(server.address(), folder.path);
    Open(game);
    for (const auto& [id, setting] : kSwitches) {
      chosen[id] = !(game.save.settings.*setting);
      Find<ui::Switch>(id).Set(chosen[id]);
      EXPECT_EQ(game.save.settings.*setting, chosen[id]) << id;
    }
    Find<engine::Slider>("OPTION_BGM").Set(35);
    Find<engine::Slider>("OPTION_PAINT_LIMIT").Set(2);
    EXPECT_FLOAT_EQ(app::SoundManager::instance().GetVolume(app::SoundManager::Category::BGM), .35f);
    ui::BackKey::instance()->PressBackKey();
    game.RunUntil([] { return WholeGame::IsOpen("Home"); });
  }
  WholeGame game(server.address(), folder.path);
  Open(game);
  for (const auto& [id, setting] : kSwitches) {
    EXPECT_EQ(game.save.settings.*setting, chosen[id]) << id;
    EXPECT_EQ(Find<ui::Switch>(id).isOn(), chosen[id]) << id;
  }
  EXPECT_FLOAT_EQ(Find<engine::Slider>("OPTION_BGM").value(), 35);
  EXPECT_FLOAT_EQ(Find<engine::Slider>("OPTION_PAINT_LIMIT").value(), 2);
  EXPECT_EQ(game.save.settings.remoteWalkingPointLimit, 1000);
}

TEST_F(SettingsTest, AreKeptWhenTheGameIsClosedOnTheirPage) {
  {
    WholeGame game(server.address(), folder.path);
    Open(game);
    Find<engine::Slider>("OPTION_BGM").Set(35);
  }
  WholeGame game(server.address(), folder.path);
  Open(game);
  EXPECT_FLOAT_EQ(game.save.settings.bgmVolume, .35f);
  EXPECT_EQ(game.save.account.userId, game.state->work.playerWork()->uniqId)
      << "the page copies it for the help desk";
}

TEST_F(SettingsTest, BackLeadsThroughThePagesToTheMap) {
  WholeGame game(server.address(), folder.path);
  Open(game);
  Find<engine::Button>("OPTION_PAGE_ACCOUNT").Click();
  Wait(game);
  Find<engine::Button>("OPTION_RECOVERY_CODE").Click();
  const std::string name = game.state->work.playerWork()->name();
  game.RunUntil([&] { return IsShown(name + "さんの"); });
  Wait(game);
  for (const char* page : {"OPTION_USER_ID", "OPTION_PAGE_SUPPORT"}) {
    ui::BackKey::instance()->PressBackKey();
    Wait(game);
    EXPECT_TRUE(IsShown(ui::ClientText(page))) << page;
  }
  ui::BackKey::instance()->PressBackKey();
  game.RunUntil([] { return WholeGame::IsOpen("Home"); });
}

TEST_F(SettingsTest, WhoTurnsBackFromTheInquiryGetsNoBrowser) {
  WholeGame game(server.address(), folder.path);
  game.RunUntilMap();
  int opened = 0;
  for (const bool goesOn : {false, true}) {
    engine::Services::Current().helpDesk->onDetails("", [&] { ++opened; });
    game.RunUntil([&] {
      if (!WholeGame::CanPress()) return false;
      if (!goesOn) return ui::BackKey::instance()->PressBackKey();
      WholeGame::Press();
      return true;
    });
    game.RunUntil([] { return WholeGame::InWindows<ui::Dialog>().empty(); });
    EXPECT_EQ(opened, goesOn ? 1 : 0);
  }
}

TEST_F(SettingsTest, ReturnOpensNoPageBehindTheOneInFront) {
  WholeGame game(server.address(), folder.path);
  Open(game);
  auto& account = Find<engine::Button>("OPTION_PAGE_ACCOUNT");
  account.Select();
  account.Click();
  account.Click();
  Wait(game);
  game.ui.events.Feed(engine::KeyEvent{engine::Key::Return, true});
  for (int page = 0; page < 2; ++page) {
    Wait(game);
    ui::BackKey::instance()->PressBackKey();
  }
  game.RunUntil([] { return WholeGame::IsOpen("Home"); });
}

// While a request is running, the player can go back: a question opens, which closes by itself when the reply
// arrives.
TEST_F(SettingsTest, NobodyHasToWaitForTheServer) {
  WholeGame game(server.address(), folder.path);
  Open(game);
  Find<engine::Button>("OPTION_PAGE_ACCOUNT").Click();
  Wait(game);
  server.Misbehave({.path = "/my/player/recoveryCode", .times = 1 << 30});
  const auto& clock = game.engine.clock();
  const std::string page = ui::ClientText("OPTION_RECOVERY_CODE_NEW");
  for (int round = 0; round < 2; ++round) {
    Find<engine::Button>("OPTION_RECOVERY_CODE").Click();
    const double begin = clock.realtime;
    game.RunUntil([&] { return !game.InWindows<ui::UrgentMessageBox>().empty(); });
    EXPECT_NEAR(clock.realtime - begin, 5, .5);
    Wait(game);
    ui::BackKey::instance()->PressBackKey();
    Wait(game);
    EXPECT_FALSE(ui::BackKey::instance()->isLocked());
    EXPECT_FALSE(IsShown(page));
  }
  Find<engine::Button>("OPTION_RECOVERY_CODE").Click();
  game.RunUntil([&] { return !game.InWindows<ui::UrgentMessageBox>().empty(); });
  server.Behave();
  game.RunUntil([&] { return IsShown(page); });
}

}  // namespace
}  // namespace wiring
