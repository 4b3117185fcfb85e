#include "screens/status/player_status_screen.h"

#include <algorithm>

#include "engine/canvas/input_field.h"
#include "engine/input/input.h"
#include "network/services/players.h"
#include "screens/destinations/player.h"
#include "screens/kit/screen_template.h"
#include "screens/status/appeal_edit_window.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/profile.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/item_box_window.h"
#include "ui/text/localize.h"
#include "ui/theme/parts.h"

namespace screens {

using framework::WhileAlive;
using ui::ClientText;

namespace {

// The character is above the sheet; alone, it fills the screen.
constexpr CloseUpPose kBesidePage{.height = -2.5f, .angle = {6, 0}, .distance = 40};
constexpr CloseUpPose kAlone{.height = 3.6f, .angle = {6, 0}, .distance = 19};

}  // namespace

// ---- Opening

// If the server doesn't return the player's record, the page shows what the game already knows.
void PlayerStatusScreen::ConnectFinish(bool) {}

bool PlayerStatusScreen::IsReady() { return game.work.playerWork() != nullptr; }

void PlayerStatusScreen::ShowState() {
  m_Page->Setup();
  if (const auto& skin = game.work.playerWork()->skinWork) m_Stage->Dress(*skin);
}

// ---- Viewing the character

void PlayerStatusScreen::SetPreview(bool on) {
  const CloseUpPose& pose = on ? kAlone : kBesidePage;
  m_Stage->m_Camera->SetPivotAmount({0, pose.height, 0});
  m_Stage->m_Camera->SetViewpointAmount({0, 0, -pose.distance});
  if (!on) m_Stage->m_Camera->SetPivotAngle(pose.angle);
  m_Preview->SetActive(on);
  ui::SoundSetting::PlaySound(on ? ui::SoundSetting::Type::Close : ui::SoundSetting::Type::Open);
  m_Page->m_Tweener->Begin(on);
  m_Page->m_Tweener->OnceFinished(Request().Answer([] {}));
}

void PlayerStatusScreen::OnClickPreview() { SetPreview(true); }

void PlayerStatusScreen::OnClickBack() {
  if (m_View->isHeld()) return;
  if (m_Page->m_InputFieldName->isFocused()) return m_Page->m_InputFieldName->EndEdit(true);
  if (m_Preview->activeSelf()) return SetPreview(false);
  Back();
}

void PlayerStatusScreen::OnClickInheriting() {
  ui::MessageBox::Show(ClientText("PLAYER_STATUS_INHERITING_MESSAGE"),
                       ClientText("PLAYER_STATUS_INHERITING_TITLE"));
}

// ---- The name

void PlayerStatusScreen::OnEndEditName(const std::string& name) {
  const bool isNew = !name.empty() && name != game.work.playerWork()->name();
  if (!isNew || m_Page->m_InputFieldName->wasCancelled()) return m_Page->SetName();
  newName_ = name;
  OnUpdate();
}

// Sends a new name once no finger touches the screen: the tap that has ended the editing must be handled
// first, because the screen takes no touches during a request. If the tap leads to another screen, nobody
// waits for the answer.
void PlayerStatusScreen::OnUpdate() {
  const auto isOver = [](const engine::Finger& finger) { return finger.phase == engine::Finger::Ended; };
  if (newName_.empty() || !std::ranges::all_of(engine::Input::Current().fingers(), isOver)) return;
  const std::string name = std::exchange(newName_, "");
  if (m_View->isHeld()) return game.work.ChangePlayer(name, {}, nullptr, nullptr);
  const auto request = Request();
  game.work.ChangePlayer(name, {}, request.Answer([this] { m_Page->SetName(); }), request.Refusal([this] {
    ui::MessageBox::Show(ClientText("ERROR_1021"), ClientText("SYSTEM_DIALOG_INFORMATION"),
                         WhileAlive(*this, [this] {
                           m_Page->SetName();
                           m_Page->m_InputFieldName->Focus();
                         }));
  }));
}

// ---- The badges

void PlayerStatusScreen::OnClickEditAppeal() {
  if (appealAlls_) return ShowAppeals();
  std::make_shared<network::services::MyAppeals>()->Get(
      Request().Answer([this](const std::vector<std::int32_t>& appeals) {
        appealAlls_ = appeals;
        ShowAppeals();
      }));
}

void PlayerStatusScreen::ShowAppeals() {
  const state::GameWork& work = game.work;
  const auto choose = [this](const std::vector<std::int32_t>& appeals) {
    const auto reflect = [&work = game.work, appeals] { work.profile().appeals = appeals; };
    std::make_shared<network::services::MyPlayerAppeals>()->Put(appeals, Request().Answer(reflect, [] {}));
  };
  AppealEditWindow::Show(
      {game.tables, *appealAlls_, work.profile().chosenAppeals(), work.constants().appealSelectMax},
      WhileAlive(*this, choose));
}

// ---- The template

namespace {

namespace theme = ui::theme;

// Adds the hint that explains drags and taps.
void AddHint(engine::Object& preview) {
  constexpr glm::vec2 kSize(440, 64);
  engine::Image& paper = theme::AddArea(preview, "Hint", {}, theme::kGlass, kSize.y / 2);
  paper.rect().Place({.5f, 0}, {0, 70}, kSize);
  paper.SetTakesHits(false);
  engine::Text& words = theme::AddText(paper.object(), "Text", "", theme::kSmallSize);
  words.rect().Fill(theme::kGap, 0, theme::kGap, 0);
  words.object().Add<ui::Localize>("PLAYER_STATUS_PREVIEW_HINT");
}

void Fill(PlayerStatusScreen& screen, engine::Object& room) {
  screen.m_Stage = AddFigureStage(screen, kBesidePage);
  auto& touch = AddFigureTouch(room, *screen.m_Stage);
  touch.onClick.AddFixed([&screen](engine::Object&) { screen.m_Stage->PlayGesture(); });
  AddHint(touch.object());
  touch.object().SetActive(false);
  screen.m_Preview = touch.object();

  StatusPage& page = AddStatusPage(room, screen.game);
  screen.m_Page = page;
  page.m_InputFieldName->onEndEdit.AddFixed(
      [&screen](const std::string& name) { screen.OnEndEditName(name); });
  page.m_ButtonSkin->onClick.AddFixed([&screen] { screen.Visit(SkinSelection()); });
  page.m_ButtonOption->onClick.AddFixed([&screen] { screen.Visit(OptionSetting()); });
  page.m_ButtonPreview->onClick.AddFixed([&screen] { screen.OnClickPreview(); });
  page.m_ButtonAppeal->onClick.AddFixed([&screen] { screen.OnClickEditAppeal(); });
  page.m_ButtonItemBox->onClick.AddFixed(
      [&page] { ui::ItemBoxWindow::Show(WhileAlive(page, [&page] { page.Setup(); })); });
  page.m_ButtonInheriting->onClick.AddFixed([&screen] { screen.OnClickInheriting(); });
}

}  // namespace

void AddPlayerStatusScreen(state::Game& game, const field::Map& map) {
  AddAppealEditWindow();
  AddScreen<PlayerStatusScreen>(
      game, map,
      {.name = PlayerStatus::kName,
       .connect = [&game](auto onSuccess, auto) { game.work.GetPlayer(onSuccess); },
       .waitsForReply = false},
      {.titleId = "PLAYER_STATUS_TITLE", .help = app::HelpDesk::Placement::Account, .paper = false}, Fill);
}

}  // namespace screens
