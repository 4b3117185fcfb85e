#include "screens/home/home_screen.h"

#include "app/boot/app_manager.h"
#include "app/boot/location_question.h"
#include "app/help_desk/help_desk.h"
#include "engine/scene/now.h"
#include "field/boxes/treasure_box_effect_manager.h"
#include "field/camera/camera_controller.h"
#include "field/camera/cross_fade_camera.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/effects/energy_ball_manager.h"
#include "field/environment/environment.h"
#include "field/environment/player_window.h"
#include "field/loading/map_manager.h"
#include "field/player/character_object_manager.h"
#include "field/walk/kept_walk.h"
#include "field/walk/speed_checker.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/location/gps_manager.h"
#include "framework/text/numbers.h"
#include "masterdata/tables/shops.h"
#include "network/services/resource.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "save/settings.h"
#include "screens/destinations/shops.h"
#include "screens/home/announcer.h"
#include "screens/home/circles.h"
#include "screens/home/home_camera.h"
#include "screens/home/home_notes.h"
#include "screens/home/map_mode.h"
#include "screens/home/map_taps.h"
#include "screens/home/rally_on_map.h"
#include "screens/home/walk_on_map.h"
#include "screens/kit/screen_template.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/circle.h"
#include "state/game/session/home_state.h"
#include "state/game/session/shop_offers.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/items/item_use.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace screens {

using namespace field;
using framework::GPSManager;
using framework::WhileAlive;
using ui::ClientText;

// ---- Life

void HomeScreen::Backup(std::any& parameters) {
  visit.noteMenuMode = m_Home->notes().mode();
  visit.note = m_Home->notes().note();
  ScreenWith::Backup(parameters);
}

bool HomeScreen::IsReady() { return game.work.playerWork() != nullptr && map.centre->isInitialized(); }

void HomeScreen::SetUp() {
  m_Home->SetUp(MakeEvents());
  map.environment->onTypeChanged.Add(*this, [this](const auto&) { PlayFieldMusic(); });
  camera().SetUp();
}

void HomeScreen::ShowState() {
  m_Home->SetWalkingPoints(true);
  m_Home->SetRangePaint();
  m_Home->SetEfficacies();
  object().Get<HomeNotes>()->ShowState();
}

// Loads the offers of the shops, because this screen marks new ones.
void HomeScreen::Renew() { game.work.shopOffers().Fetch(state::ShopOffers::ReflectType::Home, nullptr); }

// Opens the map. The screen before may already have placed the player's character.
void HomeScreen::Open() {
  Screen::Open();
  auto* character = PlayerFigure(map);
  if (character == nullptr) character = &map.characters->PlacePlayer();
  character->headLookMode = true;
  character->playerCircle().SetPlayerCircleVisible(true);
  character->playerCircle().SetPlayerCircleRadius(game.work.circle().radius(), false);
  if (visit.isFreeCamera) {
    map.rig->target().LookAt();
  } else {
    camera().TakeToPlayer();
  }
  ApplyFieldMode();
  m_Home->SetMapLevel(map.tiles->displayMapLevel());
  m_Home->Open(fieldMode(), game.save.settings.isRootMenuOpened);
  PlayFieldMusic();
  map.keptWalk->SetEnabled(true);
  map.speed->SetEnabled(true);
  map.energyBalls->SetListenerOfFinish([this](const glm::vec3& at, auto) { return OnGain(at); });
  map.boxEffects->SetListenerOfFinish([this](const glm::vec3& at) { return OnGain(at); });
  object().Get<Announcer>()->Begin();
  Renew();
  ShowOpening();
}

void HomeScreen::Close() {
  map.keptWalk->Tell();  // the next screen may show how far the player has walked
  object().Get<WalkOnMap>()->End();
  if (auto* character = PlayerFigure(map)) character->headLookMode = false;
  object().Get<Announcer>()->SetEnabled(false);
  field::SetPlayerPosition(std::nullopt);
  map.energyBalls->SetTargetPosition(std::nullopt);
  map.boxEffects->SetTargetPosition(std::nullopt);
  map.city->selection().SetRemoteMode(false);
  m_Home->Close();
  Screen::Close();
}

void HomeScreen::OnDestroy() {
  if (map.energyBalls) map.energyBalls->SetListenerOfFinish(nullptr);
  if (map.boxEffects) map.boxEffects->SetListenerOfFinish(nullptr);
  Screen::OnDestroy();
}

void HomeScreen::OnClickBack() {
  if (fieldMode() == FieldMode::StampRally) return ReturnToNormalMode();
  if (m_Home->isInputLocked()) return;
  if (fieldMode() == FieldMode::Note) return object().Get<HomeNotes>()->OnBackKey();
  if (fieldMode() == FieldMode::Remote) return ReturnToNormalMode();
  ui::MessageBox::ShowYesNo(
      ClientText("SYSTEM_BACK_TO_TITLE"), ClientText("SYSTEM_DIALOG_INFORMATION"),
      [busy = Hold()] { app::AppManager::instance()->HotReset(); }, nullptr);
}

bool HomeScreen::OnGain(const glm::vec3& position) {
  constexpr float kReach = 5;  // world units
  const auto* character = PlayerFigure(map);
  if (character == nullptr || glm::distance(position, character->GetMiddle()) > kReach) return false;
  m_Home->PlayGain();
  return true;
}

HomeScreen::Busy HomeScreen::Hold() {
  if (const Busy held = busy_.lock()) return held;
  m_Home->SetTouchLock(true);
  if (map.rig) map.rig->SetEnabled(true, false);
  const Busy busy(this, WhileAlive(*this, [this](void*) {
                    m_Home->SetTouchLock(false);
                    if (map.rig && m_Home->isOpen()) map.rig->SetEnabled(true, true);
                  }));
  busy_ = busy;
  return busy;
}

void HomeScreen::Buy(const std::string& productId, int count, const std::string& failureId,
                     std::function<void()> then) {
  const auto product = game.tables.GetOpItemShopList(productId);
  const std::string name =
      product ? ui::LocalizeManager::instance()->GetServerText(product->nameTextId) : productId;
  const auto request = Request({.done = "LOG_PURCHASE",
                                .refused = "LOG_PURCHASE_REFUSED",
                                .subject = ui::TextTag::RemoveWordWrapTags(name)});
  const auto tell = [this, failureId](auto) {
    ui::MessageBox::Show(
        ClientText(failureId), ClientText(failureId + "_TITLE"), [busy = Hold()] {},
        ui::MessageBox::kWarning);
  };
  game.work.BuyItem(productId, count, request.Answer(std::move(then)), request.Refusal(tell));
}

void HomeScreen::ShowShop() { Visit(WalkStoneShop()); }

// ---- What the map is for

HomeCamera& HomeScreen::camera() const { return *object().Get<HomeCamera>(); }

void HomeScreen::SetFieldMode(FieldMode fieldMode) {
  if (std::exchange(visit.fieldMode, fieldMode) == fieldMode) return;
  ApplyFieldMode();
  if (fieldMode == FieldMode::Remote) Run(camera().ShowPaintable());
  m_Home->SetFieldMode(fieldMode);
  m_Home->SetWalkingPoints(true);
  m_Home->aids().SetMapTarget(false);
  if (fieldMode == FieldMode::Normal) game.work.badges().Fetch(nullptr);
}

// Changes the mode with a cross-fade from the last picture.
engine::Steps HomeScreen::GoOverTo(FieldMode fieldMode) {
  constexpr float kSeconds = .25f;
  const Busy busy = Hold();  // taps are meant for the new mode, and have to wait for it
  map.crossFade->Hold();
  co_await engine::NextFrame{};
  SetFieldMode(fieldMode);
  map.crossFade->BeginCrossfade(kSeconds);
}

void HomeScreen::ApplyFieldMode() {
  camera().KeepViewOfWalk();
  SetMapMode(map, fieldMode(), game.save.settings);
  camera().TurnWithPlayer(map.rig->turning().compassAndGyroMode());
  ShowGainsInStatus();
}

void HomeScreen::ReturnToNormalMode() {
  if (fieldMode() == FieldMode::StampRally) return object().Get<RallyOnMap>()->GoBack();
  auto& lesson = *m_Home->m_TutorialMessage;
  if (lesson.m_RemoteSkipButton->activeInHierarchy()) return lesson.OnClickSkip();
  Run(GoOverTo(FieldMode::Normal));
}

void HomeScreen::OnRootMenuChanged(bool isOpen) {
  bool& stored = game.save.settings.isRootMenuOpened;
  if (std::exchange(stored, isOpen) != isOpen) game.save.settings.Save();
  ShowSpots(map, fieldMode(), game.save.settings);
  ShowGainsInStatus();
  if (!isOpen) ExplainOnce(Topic::Menu, ClientText("HOME_MENU_MESSAGE"));
}

// Lets the counters for gains open only while the menu is closed. When it is open, the status shows the same
// numbers. The lines of gains are where the notes have their menu.
void HomeScreen::ShowGainsInStatus() {
  auto* log = ui::AcquisitionLogManager::instance();
  if (log == nullptr) return;
  log->statusDisplay = fieldMode() == FieldMode::Normal && !game.save.settings.isRootMenuOpened;
  log->linesDisplay = fieldMode() != FieldMode::Note;
}

// Shows what the parameters of this visit ask for, such as a rally, a note or a place.
void HomeScreen::ShowOpening() {
  HomeNotes& notes = *object().Get<HomeNotes>();
  const bool isRally = fieldMode() == FieldMode::StampRally, isNote = fieldMode() == FieldMode::Note;
  if (isRally && visit.rallySpots.rally != nullptr) object().Get<RallyOnMap>()->Show();
  if (isNote) {
    const bool isFromList = visit.noteMenuMode == NoteMenuMode::DetailNoteFromList;
    if (isFromList && visit.note != nullptr) {
      notes.ShowFromList(visit.note);
    } else {
      notes.ShowRecent();
    }
  }
  const auto randomPlace = std::exchange(visit.randomPlace, std::nullopt);
  if (randomPlace) camera().Stage(*randomPlace, HomeCamera::kBlocksZoomLevel);
  if (randomPlace || isRally) {
    Run(camera().Settle());
  } else if (!isNote) {
    camera().EndStaging();
  }
}

// ---- Every frame

void HomeScreen::OnUpdate() {
  if (!m_Home->isOpen() || game.work.playerWork() == nullptr) return;
  camera().Update();
  m_Home->SetMapLevel(map.tiles->displayMapLevel());
  UpdatePlayer();
  if (!isBusy() && !m_Home->isInputLocked())
    object().Get<app::LocationQuestion>()->AskWhereDenied([this] { return Hold(); });
  const int second = static_cast<int>(engine::RealTime());
  if (std::exchange(lastSecond_, second) != second) m_Home->SetWalkingPoints(true);
}

void HomeScreen::UpdatePlayer() {
  GPSManager::instance()->SetBackgroundActive(game.work.home().isOnInBackground);
  auto* character = PlayerFigure(map);
  if (character == nullptr) return;
  // The circle grows only while the player can see it: not behind a window, and not before the new rank was
  // announced.
  if (!isBusy() && !game.work.announces().ExistsRankup())
    character->playerCircle().SetPlayerCircleRadius(game.work.circle().radius(), true);
  field::SetPlayerPosition(character->position());
  // Points and items that the player earns fly to the character, but not across the country from a recorded
  // walk.
  const glm::vec3 target = character->GetMiddle();
  const bool isFar = object().Get<WalkOnMap>()->isShowing() && !camera().IsInView(target);
  map.energyBalls->SetTargetPosition(isFar ? std::nullopt : std::optional(target));
  map.boxEffects->SetTargetPosition(target);
}

// ---- What is tapped

void HomeScreen::ExplainRank() {
  const state::PlayerWork& player = *game.work.playerWork();
  const state::RankProgress progress = player.rankProgress();
  const std::string next = ui::NewsOfNextRank(game.tables, player.rank());
  std::string text = ClientText(next.empty() ? "HOME_RANK_TOP" : "HOME_RANK_MESSAGE");
  if (!next.empty()) {
    text += "\n" + ui::TextTag::ReplaceValue(
                       ClientText("HOME_RANK_NEXT"), std::to_string(player.rank() + 1),
                       framework::GroupDigits(static_cast<double>(progress.denominator - progress.numerator)),
                       next);
  }
  ui::FieldMessageDialog::Show(text, [busy = Hold()] {});
}

bool HomeScreen::ExplainOnce(Topic topic, const std::string& words) {
  auto& progress = game.save.progress;
  const auto id = static_cast<std::int32_t>(topic);
  if (progress.CheckMessageHistory(id)) return false;
  ui::FieldMessageDialog::Show(words, [&progress, id, busy = Hold()] { progress.SetMessageHistory(id); });
  return true;
}

HomeView::Events HomeScreen::MakeEvents() {
  MapTaps& taps = *object().Get<MapTaps>();
  Circles& circles = *object().Get<Circles>();
  HomeNotes& notes = *object().Get<HomeNotes>();
  // Waits for running purchases first, because they may make another offer unnecessary.
  const auto whenSettled = [this](std::function<void()> offer) {
    return
        [offer = WhileAlive(*this, std::move(offer))] { ui::WhenSettled(network::services::kPurse, offer); };
  };
  return {.onClickScreen = [this](const std::string& name) { Visit(Destination(name)); },
          .onClickCameraReset = [this] { camera().OnClickReset(); },
          .onClickCompass = [this] { camera().OnClickCompass(); },
          .onClickGyro = [this] { camera().OnClickGyro(); },
          .onClickZoomLevel = [this](bool closer) { map.rig->zoom().ChangeZoomLevel(closer); },
          .onHoldZoom = [this](bool closer) { map.rig->gestures().zoomButton = closer; },
          .onClickRank = [this] { ExplainRank(); },
          .onClickWalkingPointCharge = whenSettled([&taps] { taps.OfferCharge(); }),
          .onClickRemoteModeBegin = [this] { Run(GoOverTo(FieldMode::Remote)); },
          .onClickNormalModeReturn = [this] { ReturnToNormalMode(); },
          .onClickRemoteModeHelp =
              [this] { app::HelpDesk(game).ShowByPlacement(app::HelpDesk::Placement::RemoteMode); },
          .onClickRangePaint = whenSettled([&circles] { circles.OnClickRangePaint(); }),
          .onClickCircleExpansion = whenSettled([&circles] { circles.OnClickCircleExpansion(); }),
          .onClickFlag = [&circles] { circles.OnClickFlag(); },
          .onClickBackground = [&circles] { circles.OnClickBackground(); },
          .onRootMenuChanged = [this](bool isOpen) { OnRootMenuChanged(isOpen); },
          .onClickNote = [&notes] { notes.OnClickNote(); },
          .onClickNoteMenuBack = [&notes] { notes.OnClickBack(); },
          .onClickNoteMenuClose = [&notes] { notes.OnClickClose(); },
          .onClickNoteMenuBuy = [&notes] { notes.OnClickBuy(); },
          .onClickNoteMenuPut = [&notes] { notes.OnClickPut(); },
          .onClickNoteMenuList = [&notes] { notes.OnClickList(); },
          .onClickNoteMenuPutDecide = [&notes] { notes.OnClickPutDecide(); },
          .onClickNoteMenuPutCancel = [&notes] { notes.OnClickPutCancel(); },
          .onClickNoteMenuHistoryView = [&notes](const NoteRef& note) { notes.OnClickHistoryView(note); },
          .onClickNoteMenuHistoryEdit = [&notes](const NoteRef& note) { notes.OnClickHistoryEdit(note); },
          .onClickNoteMenuDetail = [&notes](const NoteRef& note) { notes.OnClickDetail(note); }};
}

void AddHomeScreen(state::Game& game, const field::Map& map) {
  AddScreen<HomeScreen>(game, map,
                        {.name = Home::kName,
                         .showsField = true,
                         .playsField = true,
                         .connect = [&game](auto onSuccess, auto) { game.work.GetPlayerPackage(onSuccess); },
                         .waitsForReply = false},
                        {.paper = false}, [](HomeScreen& screen, engine::Object& room) {
                          screen.m_Home = AddHomeView(room, screen.game, screen.map);
                          screen.object().Add<app::LocationQuestion>();
                          screen.object().Add<HomeCamera>(screen);
                          screen.object().Add<RallyOnMap>(screen);
                          screen.object().Add<WalkOnMap>(screen);
                          screen.object().Add<MapTaps>(screen);
                          screen.object().Add<Circles>(screen);
                          screen.object().Add<HomeNotes>(screen);
                          screen.object().Add<Announcer>(screen);
                        });
}

}  // namespace screens
