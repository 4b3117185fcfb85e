#include "screens/start/startup_screen.h"

#include "app/boot/await.h"
#include "app/system_ui/system_ui.h"
#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "field/camera/camera_controller.h"
#include "field/environment/environment.h"
#include "field/player/character_object_manager.h"
#include "field/walk/kept_walk.h"
#include "field/walk/speed_checker.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/tables/texts.h"
#include "network/services/players.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "screens/destinations/home.h"
#include "screens/destinations/start.h"
#include "screens/kit/screen_template.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/link_message_box.h"
#include "ui/dialogs/speed_alert_window.h"
#include "ui/roots/touch_block.h"
#include "ui/text/localize.h"
#include "ui/text/text_tag.h"
#include "ui/theme/screen_parts.h"

namespace screens {

using namespace field;
using field::Environment;
namespace theme = ui::theme;

namespace {

bool HasPlayerAndMap(const state::GameWork& work, const field::Map& map) {
  return work.playerWork() != nullptr && map.centre->isInitialized();
}

}  // namespace

// ---- Startup

bool StartupScreen::IsReady() { return HasPlayerAndMap(game.work, map); }

void StartupScreen::Open() {
  Screen::Open();
  showSpeedAlertWindow_ = true;
  PlayFieldMusic();
  map.characters->PlacePlayer().TakeCamera();
  // While the player reads, recorded walks are counted, so that the map can show them at once.
  map.keptWalk->SetEnabled(true);
  map.speed->SetEnabled(true);
  Run(Resume());
}

void StartupScreen::OnUpdate() {
  if (!showSpeedAlertWindow_) return;
  const auto onRead = framework::WhileAlive(*this, [this] { hasReadSpeedAlert_ = true; });
  showSpeedAlertWindow_ = !ui::SpeedAlertWindow::Show(onRead);
}

engine::Steps StartupScreen::Resume() {
  network::records::Players::ResumeResult resumed;
  co_await app::Await([this, &resumed](auto done) {
    const auto request = Request({.onLeft = done});
    std::make_shared<network::services::MyResumes>()->Get(request.Answer([&resumed, done](const auto& reply) {
      resumed = reply;
      done();
    }));
  });
  // Whoever was created just before the game closed or lost the connection hasn't been welcomed yet.
  const bool isNew = game.work.playerWork()->rankExp() == 0;
  if (isNew || !resumed.messageBoxes.empty()) co_await engine::Until{[this] { return hasReadSpeedAlert_; }};
  for (const auto& message : resumed.messageBoxes) {
    co_await app::Await([&message](auto onClosed) {
      ui::LinkMessageBox::Show(message.description, message.title, nullptr, onClosed);
    });
  }
  isNew ? MoveOn(Prologue()) : MoveOn(Home());
}

// ---- Prologue

bool PrologueScreen::IsReady() { return HasPlayerAndMap(game.work, map); }

void PrologueScreen::SetUp() {
  m_TextWelcome->SetText(ui::TextTag::ReplaceValue(ui::ClientText("PROLOGUE_WELCOME"),
                                                   ui::TextTag::Literal(game.work.playerWork()->name())));
}

void PrologueScreen::Open() {
  Screen::Open();
  game.save.progress.AddTutorialRequest(int(masterdata::TutorialKind::Rank0));  // shown once the map is open
  map.environment->SetEffectVisible(false);
  // The player doesn't wait for the map, which loads in the background.
  app::SystemUI::instance()->SetVisibleConnectingIcon(false);
  // Moves the camera to the player without a transition, because on the way it would load the tiles of other
  // places.
  auto& figure = map.characters->PlacePlayer();
  map.rig->target().SetRootAmount(figure.position(), false);
  figure.TakeCamera();
  Run(ComeDown());
}

engine::Steps PrologueScreen::ComeDown() {
  constexpr int kRowsAboveGround = 3;
  CameraController& camera = *map.rig;
  camera.target().SetStagedMode(true);
  camera.zoom().SetZoomLevelIndex(camera.zoom().maxZoomLevelIndex() - kRowsAboveGround);
  // A tap ends the text early, but not in the first second, in which it may be a mistake.
  constexpr float kLeastSeconds = 1, kSeconds = 7;
  co_await engine::Seconds{kLeastSeconds};
  const auto isRead = std::make_shared<bool>(false);
  ui::TouchBlock::Show([isRead] { *isRead = true; });
  const double end = engine::GameTime() + kSeconds - kLeastSeconds;
  co_await engine::Until{[=] { return *isRead || engine::GameTime() >= end; }};
  ui::TouchBlock::Hide();
  camera.target().SetStagedMode(false);
  MoveOn(Home());
}

void PrologueScreen::OnDestroy() {
  if (map.environment) map.environment->SetEffectVisible(true);
  if (auto* ui = app::SystemUI::instance()) ui->SetVisibleConnectingIcon(true);
  if (map.rig) map.rig->target().SetStagedMode(false);
  ui::TouchBlock::Hide();
  Screen::OnDestroy();
}

namespace {

void AddWelcome(PrologueScreen& screen, engine::Object& room) {
  engine::Object& card = theme::AddCard(room, "Welcome", {}).object();
  engine::RectOf(card).Place({.5f, 0}, {0, 130}, {theme::kColumnWidth, 180});
  screen.m_TextWelcome = theme::AddTitle(card, "Title", "");
  screen.m_TextWelcome->rect().Place({.5f, 1}, {0, -42}, {theme::kColumnWidth - 2 * theme::kMargin, 44});
  engine::Text& words = theme::AddText(card, "Words", "");
  words.rect().Place({.5f, 0}, {0, 60}, {theme::kColumnWidth - 2 * theme::kMargin, 92});
  const bool isSteered = engine::Services::Current().location->isSteered();
  words.object().Add<ui::Localize>(isSteered ? "PROLOGUE_WALK" : "PROLOGUE_WALK_OUTSIDE");
}

}  // namespace

void AddStartScreens(state::Game& game, const field::Map& map) {
  ui::AddTouchBlockTemplate();
  constexpr ScreenLook kNothing{.paper = false};
  AddScreen<StartupScreen>(game, map,
                           {.name = Startup::kName,
                            .showsField = true,
                            .followsPlayer = false,
                            .connect = [&game](auto onSuccess, auto) { game.work.GetPlayer(onSuccess); }},
                           kNothing, [](StartupScreen&, engine::Object&) {});
  AddScreen<PrologueScreen>(game, map, {.name = Prologue::kName, .showsField = true, .followsPlayer = false},
                            {.paper = false}, AddWelcome);
}

}  // namespace screens
