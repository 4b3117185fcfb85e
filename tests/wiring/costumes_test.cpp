#include "engine/render/drawable.h"
#include "field/look/figure_models.h"
#include "masterdata/store/database.h"
#include "screens/costumes/skin_selection_screen.h"
#include "screens/destinations/player.h"
#include "server/bag.h"
#include "state/game/session/skins.h"
#include "tests/wiring/on_the_map.h"
#include "ui/dialogs/client_text.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/roots/waiting.h"

namespace wiring {
namespace {

using field::CharacterObjectController;
using field::CharacterObjectManager;
using ui::BackKey;
using ui::SkinIcon;

struct Costumes : OnTheMap {
  Costumes() { worn = Player().skinWork->skinId; }

  void Open() {
    game.flow().RequestChange(screens::PlayerStatus(), true, false);
    RunUntilCalm("PlayerStatus");
    ButtonOfScreen("ButtonSkin").Click();
    RunUntilCalm("SkinSelection");
  }
  // Selects the first costume that the player doesn't wear, and returns its id.
  std::int32_t TryOn() {
    SkinIcon* other = nullptr;
    game.RunUntil([&] {
      const auto icons = ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<SkinIcon>();
      const auto found =
          std::ranges::find_if(icons, [](auto* icon) { return !icon->m_Cursor->activeSelf(); });
      other = found != icons.end() ? *found : nullptr;
      return other != nullptr;
    });
    other->object().Get<ui::TouchReceiver>()->onClick.Raise(other->object());
    return other->skinWork()->skinId;
  }
  static void Decide() { ButtonOfScreen("ButtonDecide").Click(); }

  state::PlayerWork& Player() const { return *game.state->work.playerWork(); }
  const CharacterObjectController& OnMap() const { return *game.map->characters->Get(Player().uniqId); }
  const CharacterObjectController& OnStage() const {
    const CharacterObjectController* found = nullptr;
    game.map->characters->live().ForEach(
        [&](const std::string& id, const CharacterObjectController& character) {
          if (id != Player().uniqId) found = &character;
        });
    return *found;
  }
  bool Wears(const CharacterObjectController& character, std::int32_t skinId) const {
    using namespace field;
    const int prefab = game.state->tables.GetSkin(skinId)->prefabId;
    const auto& body = *character.GetViewTransform()->Find("Body")->Get<engine::MeshView>();
    return body.mesh->colours == ToMesh(BuildModel(Figure(prefab).body))->colours;
  }

  std::int32_t worn;
};

TEST_F(Costumes, AreWornOnTheMapOnceTheyAreDecided) {
  Open();
  TryOn();
  Decide();  // chooses the costume
  const std::int32_t tried = TryOn();
  EXPECT_TRUE(Wears(OnStage(), tried));
  EXPECT_TRUE(Wears(OnMap(), worn));
  Decide();  // chooses the colour
  Decide();
  RunUntilCalm("PlayerStatus");
  EXPECT_TRUE(Wears(OnStage(), tried));
  EXPECT_TRUE(Wears(OnMap(), tried)) << "before the map is seen again";
  BackKey::instance()->PressBackKey();
  RunUntilMap();
  EXPECT_TRUE(Wears(OnMap(), tried));
  ChangeOnServer([&](server::Call& call) { EXPECT_EQ(call.player().skin, tried); });
}

TEST_F(Costumes, WhatWasOnlyTriedOnIsTakenOff) {
  Open();
  TryOn();
  Decide();
  BackKey::instance()->PressBackKey();  // returns from the colours to the costumes
  EXPECT_TRUE(game.IsOpen("SkinSelection"));
  BackKey::instance()->PressBackKey();
  RunUntilCalm("PlayerStatus");
  EXPECT_TRUE(Wears(OnStage(), worn));
  EXPECT_EQ(Player().skinWork->skinId, worn);
}

TEST_F(Costumes, OneThatIsAcceptedLateIsWornOnTheOpenPage) {
  Open();
  const std::int32_t tried = TryOn();
  Decide();
  server.Misbehave(
      {.kind = server::Fault::LateAnswer, .path = "/my/player", .delay = std::chrono::seconds(1)});
  Decide();
  ui::Waiting::LeaveAll();
  BackKey::instance()->PressBackKey();
  BackKey::instance()->PressBackKey();
  game.RunUntil([&] { return game.IsOpen("PlayerStatus"); });
  EXPECT_TRUE(Wears(OnStage(), worn));
  game.RunUntil([&] { return Player().skinWork->skinId == tried; });
  game.RunUntil([&] { return Wears(OnStage(), tried); });
}

TEST_F(Costumes, ARefusedOneGivesWayToTheOldOne) {
  Open();
  TryOn();
  Decide();
  server.Misbehave({.path = "/my/player", .status = 404, .code = 1300, .sparesReading = true});
  Decide();
  EXPECT_TRUE(BackKey::instance()->isLocked());
  game.RunUntil([&] { return game.CanPress(); });
  std::string words = ui::ClientText("PLAYER_SKIN_REFUSED");
  std::erase(words, '\n');
  EXPECT_THAT(game.Words(), testing::HasSubstr(words));
  EXPECT_TRUE(Wears(OnStage(), worn));
  game.RunUntil([&] { return game.InWindows<engine::Button>().empty() || (game.Press(), false); });
  RunUntilCalm("SkinSelection");
  const std::int32_t tried = TryOn();
  Decide();
  RunUntilCalm("PlayerStatus");
  EXPECT_EQ(Player().skinWork->skinId, tried) << "another one may still be chosen";
}

TEST_F(Costumes, OneThatWasJustEarnedIsThere) {
  const auto count = [&] {
    return std::ranges::count_if(game.state->work.skins().all(),
                                 [](const auto& skin) { return skin.second->bodyGroupId != 0; });
  };
  Open();
  const auto before = count();
  BackKey::instance()->PressBackKey();
  RunUntilCalm("PlayerStatus");
  ChangeOnServer([](server::Call& call) {
    for (int rally = 0; rally < 3; ++rally) server::RewardRally(call, {});
  });
  ButtonOfScreen("ButtonSkin").Click();
  RunUntilCalm("SkinSelection");
  EXPECT_EQ(count(), before + 1);
}

}  // namespace
}  // namespace wiring
