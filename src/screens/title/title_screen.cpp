#include "screens/title/title_screen.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/boot/app_manager.h"
#include "app/boot/clearing_data_cache.h"
#include "app/boot/location_question.h"
#include "app/boot/lost_position.h"
#include "app/sound/player_actions.h"
#include "app/sound/sound_manager.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "engine/canvas/toggle.h"
#include "engine/scene/closing.h"
#include "field/camera/camera_controller.h"
#include "field/entities/things/thing_names.h"
#include "field/environment/player_window.h"
#include "field/labels/poi_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/players.h"
#include "network/request/app_info.h"
#include "network/request/network_config.h"
#include "network/services/blocks.h"
#include "network/services/players.h"
#include "revision.h"  // made by the build
#include "save/account.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "screens/account/taking_over_account.h"
#include "screens/title/game_face.h"
#include "screens/title/street_lens.h"
#include "state/game/game.h"
#include "tiles/convert.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/text/localize.h"

namespace screens {

using field::CameraController;
using field::ZoomLevelObserver;
using framework::GPSManager;
using framework::WhileAlive;
using ui::ClientText;
using ui::MessageBox;

void TitleScreen::Bootstrap(std::any& parameters, bool forward) {
  ScreenWith::Bootstrap(parameters, forward);
  if (visit.face == nullptr) visit.face = GameFace::Make(game.save.settings);
  visit.face->player = visit.isValidPlayer ? std::optional(GameFace::Player()) : std::nullopt;
  Arrange();
}

// Doesn't keep the face, which would cover the 3D scene of the next screen.
void TitleScreen::Backup(std::any& parameters) { parameters = Title{.isValidPlayer = visit.isValidPlayer}; }

void TitleScreen::SetUp() {
  m_StartBase->Add<engine::CanvasGroup>().recolouring = &visit.face->night;
  if (visit.isValidPlayer) AskForPaint();
  const int version = app::AppManager::instance()->forceUseClientVersion;
  m_TextVersion->SetText(version > 0 ? "QAMode:" + network::AppInfo::fullVersion()
                                     : ClientText("SYSTEM_TITLE_VERSION") + network::AppInfo::version() +
                                           (*kRevision != 0 ? std::string(" (") + kRevision + ")" : ""));
  m_ButtonQADetail->object().SetActive(version > 0);
  m_ButtonStart->SetInteractable(false);
  listener_ = GPSManager::AddListenerOfInitialized([this](GPSManager&, bool success) {
    m_GpsInitializing->SetActive(!success);
    m_ButtonStart->SetInteractable(success);
    if (success && visit.isValidPlayer) ShowFigure();
  });
  const auto agree = [this](bool) {
    m_ButtonConfirmation->SetInteractable(m_ToggleTermsOfService->isOn() && m_TogglePrivacyPolicy->isOn());
  };
  m_ToggleTermsOfService->onValueChanged.Add(agree);
  m_TogglePrivacyPolicy->onValueChanged.Add(agree);
  agree(false);
}

void TitleScreen::OnDestroy() {
  GPSManager::RemoveListenerOfInitialized(listener_);
  Screen::OnDestroy();
}

void TitleScreen::Open() {
  Screen::Open();
  app::PlayerActions::instance()->LoadActionData();
  ShowMap();
  app::SoundManager::instance().Play("BGM_TITLE", false);
}

void TitleScreen::ShowMap() {
  using VisualLevel = ZoomLevelObserver::VisualLevel;
  map.thingNames->SetVisible(field::ThingNames::Which::None);
  map.placeNames->SetNamesVisible(false);
  CameraController& camera = *map.rig;
  camera.target().SetStagedMode(!visit.isValidPlayer);
  yaw_ = camera.turning().GetPivotAngle().y;
  map.levels->SetEnabled(true);
  map.levels->SetVisualLevel(visit.isValidPlayer ? VisualLevel::BlocksObject3d : VisualLevel::Countries,
                             true);
  // New players see the whole country, others their character from nearby.
  camera.zoom().SetZoomLevelIndex(visit.isValidPlayer ? field::kNearestZoom
                                                      : camera.zoom().minZoomLevelIndex() + 1);
}

void TitleScreen::OnUpdate() {
  Arrange();
  m_GpsInitializing->Get<ui::Localize>()->SetId(app::LostPosition::ReasonId());
  if (!m_View->isHeld() && visit.isValidPlayer) GoRoundTown();
  if (figure_) field::SetPlayerPosition(figure_->position());
  if (!m_View->isHeld()) object().Get<app::LocationQuestion>()->AskWhereDenied([this] { return Hold(); });
}

// Shows the player's character in the lens. It doesn't walk before the map opens.
void TitleScreen::ShowFigure() {
  std::make_shared<network::services::MyPlayer>()->Get(WhileAlive(*this, [this](const auto& reply) {
    const auto skin = game.tables.GetSkin(reply.player ? reply.player->skinId : 0);
    const auto here = GPSManager::instance()->location();
    auto* figures = map.characters.get();
    if (!skin || !here || figures == nullptr) return;
    const auto& centre = map.centre->centerLocation();
    figure_ = figures
                  ->Activate(reply.player->id, skin->prefabId,
                             tiles::Convert::CalculateWorldPosition(centre, *here))
                  .object();
  }));
}

void TitleScreen::GoRoundTown() {
  constexpr float kTurn = 4;  // degrees a second
  yaw_ = std::fmod(yaw_ + kTurn * engine::Engine::Current().clock().delta, 360.f);
  CameraController& camera = *map.rig;
  camera.turning().SetPivotAngle({camera.turning().GetPivotAngle().x, yaw_});
}

void TitleScreen::Arrange() {
  constexpr float kAbove = 34, kBelowMiddle = 190;
  const GameFace::Places places = visit.face->places();
  places.controls.Take(engine::RectOf(*m_StartBase));
  places.lens.Take(engine::RectOf(*m_Lens->object().parent()));
  engine::Rect& consent = engine::RectOf(*m_ConsentBase);
  const glm::vec2 size = consent.size();
  consent.Place(places.controls.anchor,
                {places.controls.position.x, places.isWide ? -kBelowMiddle : size.y / 2 + kAbove}, size);
  if (!visit.isValidPlayer) return;
  auto& here = visit.face->player->here;
  if (!here) here = GPSManager::instance()->location();
  m_Lens->object().parent()->SetActive(here.has_value());
}

// Loads the painted shares of the prefectures, which are shown as soon as they arrive.
void TitleScreen::AskForPaint() {
  constexpr int kPrefectures = 47;
  std::vector<std::string> ids;
  for (int code = 1; code <= kPrefectures; ++code) ids.push_back(fmt::format("p{}", code));
  std::make_shared<network::services::MyBlockPercents>()->Put(
      ids, framework::WhileAlive(*this, [this, ids](const auto& percents) {
        for (const auto& block : percents) {
          const auto code = std::ranges::find(ids, block.blockId) - ids.begin() + 1;
          if (block.painted > 0) visit.face->player->painted[int(code)] = block.percent.value_or(0) * .01f;
        }
      }));
}

// Prepares the map, which opens with north at the top.
void TitleScreen::Close() {
  if (visit.isValidPlayer) map.rig->zoom().SetZoomLevelIndex(field::kFirstZoom);
  map.rig->turning().ResetRotation();
  m_Lens->Release();
  figure_ = nullptr;
  field::SetPlayerPosition(std::nullopt);
  Screen::Close();
}

// ---- Buttons

void TitleScreen::OnClickStart() {
  if (visit.isValidPlayer) return MoveOn(Startup());
  if (game.save.account.lostPlayerId.empty()) return AskForConsent();
  MessageBox::Parameter look = MessageBox::kDefault;
  look.textIdYes = "TITLE_BRING_BACK";
  look.textIdNo = "TITLE_BEGIN_ANEW";
  look.mayWait = true;
  MessageBox::ShowYesNo(ClientText("TITLE_PLAYER_MOVED"), ClientText("TITLE_PLAYER_MOVED_TITLE"),
                        WhileAlive(*this, [this] { OnClickTakeoverAccount(); }),
                        WhileAlive(*this, [this] { AskForConsent(); }), look);
}

void TitleScreen::AskForConsent() {
  m_StartBase->SetActive(false);
  m_ConsentBase->SetActive(true);
  ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Popup);
}

void TitleScreen::OnClickConfirmation() { MoveOn(PlayerCreation()); }

void TitleScreen::OnClickBack() {
  if (m_ConsentBase->activeSelf()) {
    m_ConsentBase->SetActive(false);
    m_StartBase->SetActive(true);
    return;
  }
  MessageBox::ShowYesNo(
      ClientText("SYSTEM_QUIT_APP"), ClientText("SYSTEM_DIALOG_INFORMATION"),
      [] { engine::Closing::Begin(); }, nullptr);
}

void TitleScreen::Restart() {
  app::AppManager::instance()->clearCache = true;
  app::AppManager::instance()->HotReset();
}

void TitleScreen::OnClickClearDataCache() {
  app::ClearingDataCache::Execute(WhileAlive(*this, [this](bool cleared) {
    if (cleared) Restart();
  }));
}

void TitleScreen::OnClickTakeoverAccount() {
  TakingOverAccount::Execute(WhileAlive(*this, [this] { Restart(); }), nullptr);
}

void TitleScreen::OnClickQADetail() {
  MessageBox::Show(network::NetworkConfig::GetConnectSettings(), "QA settings", MessageBox::kQaSetting);
}

}  // namespace screens
