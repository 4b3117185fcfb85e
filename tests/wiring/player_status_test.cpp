#include "engine/canvas/input_field.h"
#include "field/camera/camera_controller.h"
#include "field/effects/energy_ball_manager.h"
#include "field/entities/things/note_object_manager.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "network/services/debug.h"
#include "screens/destinations/player.h"
#include "screens/status/player_status_screen.h"
#include "state/game/session/bag.h"
#include "state/game/session/profile.h"
#include "tests/wiring/items.h"
#include "tests/wiring/on_the_map.h"
#include "ui/dialogs/client_text.h"

namespace wiring {
namespace {

using screens::StatusPage;
using namespace std::chrono_literals;
using testing::ElementsAre;
using ui::BackKey;

struct PlayerStatus : OnTheMap {
  void Open() {
    game.flow().RequestChange(screens::PlayerStatus(), true, false);
    RunUntilCalm();
  }
  void RunUntilCalm() { OnTheMap::RunUntilCalm("PlayerStatus"); }
  void RunUntilWords(const char* textId) {
    std::string text = ui::ClientText(textId);
    std::erase(text, '\n');
    game.RunUntil([&] { return game.Words().find(text) != std::string::npos; });
  }
  void AnswerWindow() {
    game.RunUntil([&] { return game.Press(), game.InWindows<ui::Dialog>().empty(); });
  }
  static StatusPage& Page() { return *ui::UIRoot::FindRoot("Root Main")->GetInChildren<StatusPage>(true); }
  state::PlayerWork& Player() { return *game.state->work.playerWork(); }
  static void TypeName(const char* name, bool cancel = false) {
    engine::InputField& field = *Page().m_InputFieldName;
    field.Focus();
    field.Set(name);
    field.EndEdit(cancel);
  }
};

TEST_F(PlayerStatus, TheNameIsWhatTheServerAccepts) {
  Open();
  const std::string before = Player().name();
  TypeName("さくら", true);
  TypeName("");
  EXPECT_FALSE(BackKey::instance()->isLocked()) << "nobody was asked";
  EXPECT_EQ(Page().m_InputFieldName->text(), before);

  server.Misbehave({.path = "/my/player", .status = 400, .code = 1021, .sparesReading = true});
  TypeName("だめ");
  RunUntilWords("ERROR_1021");
  AnswerWindow();
  EXPECT_EQ(Page().m_InputFieldName->text(), before);
  EXPECT_EQ(Player().name(), before);

  TypeName("さくら");
  EXPECT_TRUE(BackKey::instance()->isLocked()) << "while the server is asked";
  EXPECT_FALSE(TakesTouches());
  RunUntilCalm();
  EXPECT_EQ(Player().name(), "さくら");
  ChangeOnServer([](server::Call& call) { EXPECT_EQ(call.player().name, "さくら"); });
}

TEST_F(PlayerStatus, TheTapThatEndsTheNameIsHeard) {
  Open();
  engine::InputField& field = *Page().m_InputFieldName;
  field.Focus();
  field.Set("さくら");
  server.Misbehave({.kind = server::Fault::LateAnswer, .path = "/my/player", .delay = 300ms});
  using engine::MouseEvent;
  const glm::vec2 back = engine::FindRect(ButtonOfScreen("ButtonBack").object())->corners()[0] + glm::vec3(9);
  for (const auto kind : {MouseEvent::Press, MouseEvent::Release}) {
    game.input.Inject(MouseEvent{kind, back});
    for (int frame = 0; frame < 3; ++frame) game.engine.Step(game.kFrame);
  }
  game.RunUntil([this] { return game.IsOpen("Home"); });
  EXPECT_EQ(Player().name(), "さくら");
  game.RunUntil([this] { return Player().nameOnServer() == "さくら"; });
}

TEST_F(PlayerStatus, TellsWhatWorksForThePlayer) {
  const auto signs = [] { return Page().m_Efficacies->object().GetAllInChildren<ui::EfficacyIcon>(); };
  Open();
  EXPECT_THAT(signs(), testing::IsEmpty());
  BackKey::instance()->PressBackKey();
  RunUntilMap();
  std::make_shared<network::services::Debug::DebugAddItem>()->Post({"", kCandy, 1}, nullptr);
  game.RunUntil([&] { return game.state->work.bag().Find(kCandy) != nullptr; });
  bool isUsed = false;
  game.state->work.UseItem(kCandy, 1, [&] { isUsed = true; });
  game.RunUntil([&] { return isUsed; });
  Open();
  ASSERT_EQ(signs().size(), 1u);
  signs()[0]->m_Button->Click();
  game.RunUntil([&] { return game.Words().find("サークルの半径が広がります") != std::string::npos; });
}

TEST_F(PlayerStatus, TellsHowFarThePlayerHasJustWalked) {
  constexpr double kWalk = 40, kSoon = 20;  // seconds
  const double begin = game.engine.clock().realtime;
  const auto hasPassed = [&](double seconds) { return game.engine.clock().realtime > begin + seconds; };
  game.steering.direction = {0, 1};
  game.RunUntil([&] { return hasPassed(kWalk); });
  Open();
  game.RunUntil([] { return Page().m_TextDistanceToday->text() > "0.040"; });
  EXPECT_FALSE(hasPassed(kWalk + kSoon)) << "sooner than the report of each minute";
}

// It would fly through the figure's portrait.
TEST_F(PlayerStatus, ShowsNoEnergyThatFliesToThePlayer) {
  const auto balls = [&] { return game.map->energyBalls->aliveCount(); };
  game.steering.direction = {0, 1};
  game.RunUntil([&] { return balls() > 0; });
  game.flow().RequestChange(screens::PlayerStatus(), true, false);
  game.RunUntil([&] { return game.IsOpen("PlayerStatus"); });
  EXPECT_EQ(balls(), 0);
}

// A walk of another day is counted while the player looks at the page.
TEST_F(PlayerStatus, FollowsWhatTheServerTellsUnasked) {
  Open();
  const std::string rank = Page().m_TextRank->text(), today = Page().m_TextDistanceToday->text();
  ChangeOnServer([](server::Call& call) {
    call.player().experience = 20'000;
    call.player().distance += 5'000;
  });
  game.state->work.GetPlayer(nullptr);
  game.RunUntil([&] { return Page().m_TextRank->text() != rank; });
  EXPECT_EQ(Page().m_TextDistanceToday->text(), today);
}

TEST_F(PlayerStatus, ShowsTheBadgesThatThePlayerChooses) {
  ChangeOnServer([](server::Call& call) {
    for (const char* goal : {"1", "5"})
      call.Put(server::kinds::kAchievement, goal, call.now);  // these goals bring a badge each
  });
  Open();
  EXPECT_TRUE(Page().m_EmptyMessage->activeSelf());
  for (const auto& [row, shown] : {std::pair(1, std::vector{2}), {0, {2, 1}}}) {
    Page().m_ButtonAppeal->Click();
    game.RunUntil([&] { return game.InWindows<engine::Button>().size() == 4; });  // waits for both badges
    game.InWindows<engine::Button>()[row]->Click();
    AnswerWindow();
    game.RunUntil([&, &shown = shown] { return game.state->work.profile().appeals == shown; });
    EXPECT_EQ(Page().m_Appeals->children().size(), shown.size());
  }
  ChangeOnServer([](server::Call& call) { EXPECT_THAT(call.player().appeals, ElementsAre(2, 1)); });
}

TEST_F(PlayerStatus, TheFigureIsLookedAtAloneUntilThePlayerGoesBack) {
  auto& notes = *game.map->noteObjects;
  notes.Activate("here", "", field::PlayerFigure(*game.map)->position(), false);
  Open();
  EXPECT_FALSE(notes.Get("here")->isActiveAndEnabled()) << "it stands where the player does";
  Page().m_ButtonPreview->Click();
  Page().m_ButtonPreview->Click();
  game.RunUntil([] { return !Page().object().activeSelf() && !BackKey::instance()->isLocked(); });
  BackKey::instance()->PressBackKey();
  RunUntilCalm();
  EXPECT_TRUE(Page().object().activeSelf());
  BackKey::instance()->PressBackKey();
  RunUntilMap();
  EXPECT_TRUE(notes.Get("here")->isActiveAndEnabled());
}

// The page opens even if the server refuses the player. Otherwise the player could never see what is wrong.
TEST_F(PlayerStatus, OpensThoughTheServerRefusesThePlayer) {
  server.Misbehave({.path = "/my/player", .status = 404, .code = 1300});
  Open();
  EXPECT_EQ(Page().m_InputFieldName->text(), Player().name());
}

// Otherwise, the seas of the distant map would lie on the street.
TEST_F(PlayerStatus, ShowsTheStreetWhereverTheMapWas) {
  const auto& map = *game.map->tiles;
  const auto width = [&] { return map.RectOf({0, 0, 15}).width; };
  const float street = width();
  game.map->rig->zoom().SetZoomLevelIndex(field::kFarthestZoom);
  game.RunUntil([&] { return game.map->rig->zoom().isViewpointStopped(); });
  const float far = width();
  EXPECT_LT(far, street / 1000);
  Open();
  EXPECT_EQ(width(), street);
  Page().m_ButtonSkin->Click();
  OnTheMap::RunUntilCalm("SkinSelection");
  EXPECT_EQ(width(), street);
  for (const char* screen : {"PlayerStatus", "Home"}) {
    BackKey::instance()->PressBackKey();
    OnTheMap::RunUntilCalm(screen);
  }
  EXPECT_NEAR(width(), far, far * .01f);
}

TEST_F(PlayerStatus, LeavesTheMapAsItWas) {
  using field::ZoomLevelObserver;
  using enum ZoomLevelObserver::VisualLevel;
  game.map->rig->zoom().SetZoomLevelIndex(6);
  game.RunUntil([this] { return game.map->levels->visualLevel() == BlocksObject2d; });
  Open();
  EXPECT_EQ(game.map->levels->visualLevel(), BlocksObject3d);
  Page().m_ButtonSkin->Click();
  OnTheMap::RunUntilCalm("SkinSelection");
  BackKey::instance()->PressBackKey();
  RunUntilCalm();
  EXPECT_EQ(game.map->levels->visualLevel(), BlocksObject3d);
  BackKey::instance()->PressBackKey();
  RunUntilMap();
  EXPECT_EQ(game.map->levels->visualLevel(), BlocksObject2d);
}

}  // namespace
}  // namespace wiring
