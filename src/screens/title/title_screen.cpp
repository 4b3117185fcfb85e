#include "screens/title/title_screen.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/boot/app_manager.h"
#include "app/boot/clearing_data_cache.h"
#include "app/boot/location_question.h"
#include "app/sound/player_actions.h"
#include "app/sound/sound_manager.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "engine/canvas/toggle.h"
#include "engine/render/screen.h"
#include "field/camera/camera_controller.h"
#include "field/entities/character_object_manager.h"
#include "field/entities/things/thing_names.h"
#include "field/environment/environment.h"
#include "field/labels/poi_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/players.h"
#include "network/request/app_info.h"
#include "network/request/network_config.h"
#include "network/services/blocks.h"
#include "network/services/players.h"
#include "revision.h"  // made by the build
#include "save/player_save.h"
#include "screens/account/taking_over_account.h"
#include "screens/title/country_view.h"
#include "screens/title/street_lens.h"
#include "state/game/game.h"
#include "tiles/convert.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/theme/look.h"

namespace screens {

using field::CameraController;
using field::ZoomLevelObserver;
using framework::GPSManager;
using framework::WhileAlive;
using ui::ClientText;
using ui::MessageBox;
namespace theme = ui::theme;

namespace {

constexpr engine::Colour kNameByNight = theme::Rgb(0xC4EED4);

}  // namespace

void TitleScreen::Bootstrap(const framework::Parameters& parameters, bool) {
  if (const bool* isValid = Find<bool>(parameters, "IsValidPlayer")) m_IsValidPlayer = *isValid;
}

// On a slow machine, the picture comes after everything else.
bool TitleScreen::IsReady() {
  constexpr float kPatience = 1;  // seconds
  ShowCountry();
  m_Waited += engine::Engine::Current().clock().delta;
  return m_Country->hasTried() || m_Waited > kPatience;
}

void TitleScreen::SetUp() {
  m_Lens->object().parent()->SetActive(m_IsValidPlayer);
  if (m_IsValidPlayer) AskForPaint();
  const int version = app::AppManager::instance()->forceUseClientVersion;
  m_TextVersion->SetText(version > 0 ? "QAMode:" + network::AppInfo::fullVersion()
                                     : ClientText("SYSTEM_TITLE_VERSION") + network::AppInfo::version() +
                                           (*kRevision != 0 ? std::string(" (") + kRevision + ")" : ""));
  m_ButtonQADetail->object().SetActive(version > 0);
  m_ButtonStart->SetInteractable(false);
  m_Listener = GPSManager::AddListenerOfInitialized([this](GPSManager&, bool success) {
    m_GpsInitializing->SetActive(!success);
    m_ButtonStart->SetInteractable(success);
    if (success && m_IsValidPlayer) ShowFigure();
  });
  const auto agree = [this](bool) {
    m_ButtonConfirmation->SetInteractable(m_ToggleTermsOfService->isOn() && m_TogglePrivacyPolicy->isOn());
  };
  m_ToggleTermsOfService->onValueChanged.Add(agree);
  m_TogglePrivacyPolicy->onValueChanged.Add(agree);
  agree(false);
}

void TitleScreen::OnDestroy() {
  GPSManager::RemoveListenerOfInitialized(m_Listener);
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
  m_Map.thingNames->SetVisible(field::ThingNames::Which::None);
  m_Map.placeNames->SetVisible(false);
  CameraController& camera = *m_Map.rig;
  camera.target().SetStagedMode(!m_IsValidPlayer);
  m_Yaw = camera.turning().GetPivotAngle().y;
  m_Map.levels->SetEnabled(true);
  m_Map.levels->SetVisualLevel(m_IsValidPlayer ? VisualLevel::BlocksObject3d : VisualLevel::Countries, true);
  // New players see the whole country, others their figure from near.
  camera.zoom().SetZoomLevelIndex(m_IsValidPlayer ? field::ZoomLevel_StopNearIndex
                                                  : camera.zoom().minZoomLevelIndex() + 1);
}

void TitleScreen::OnUpdate() {
  ShowCountry();
  if (!m_View->isHeld() && m_IsValidPlayer) GoRoundTown();
  if (!m_View->isHeld()) object().Get<app::LocationQuestion>()->AskWhereDenied([this] { return Hold(); });
}

// Only to be looked at: the player begins to walk on the map.
void TitleScreen::ShowFigure() {
  std::make_shared<network::services::MyPlayer>()->Get(WhileAlive(*this, [this](const auto& reply) {
    const auto skin = m_Game.tables.GetSkin(reply.player ? reply.player->skinId : 0);
    const auto here = GPSManager::instance()->location();
    auto* figures = m_Map.characters.get();
    if (!skin || !here || figures == nullptr) return;
    const auto& centre = m_Map.centre->centerLocation();
    figures->Activate(reply.player->id, skin->prefabId,
                      tiles::Convert::CalculateWorldPosition(centre, *here));
  }));
}

void TitleScreen::GoRoundTown() {
  constexpr float kTurn = 4;  // degrees a second
  m_Yaw += kTurn * engine::Engine::Current().clock().delta;
  CameraController& camera = *m_Map.rig;
  camera.turning().SetPivotAngle({camera.turning().GetPivotAngle().x, m_Yaw});
}

// In a wide window the words stand beside the country, in a tall one above and below it.
void TitleScreen::Arrange() {
  constexpr float kWide = 1.2f, kEdge = 34, kLens = 170, kLensInWide = 260;
  const glm::vec2 room = m_Room->size();
  engine::Rect &start = engine::RectOf(*m_StartBase), &consent = engine::RectOf(*m_ConsentBase);
  engine::Rect& lens = engine::RectOf(*m_Lens->object().parent());
  if (room.x > kWide * room.y) {
    lens.Place({1, 0}, glm::vec2(-1, 1) * (kLensInWide / 2 + 2 * kEdge), glm::vec2(kLensInWide));
    const float middle = kEdge + consent.size().x / 2,
                button = engine::RectOf(m_ButtonStart->object()).size().x;
    m_Name->Place({0, .5f}, {middle + (m_Name->size().x - button) / 2, 150}, m_Name->size());
    start.Place({0, .5f}, {middle, -150}, start.size());
    consent.Place({0, .5f}, {middle, -190}, consent.size());
  } else {
    lens.Place({1, 0}, {-kEdge - kLens / 2, start.size().y + kEdge + kLens / 2}, glm::vec2(kLens));
    m_Name->Place({0, 1}, m_Name->size() * glm::vec2(.5f, -.5f) + glm::vec2(kEdge, -kEdge), m_Name->size());
    start.Place({.5f, 0}, {0, start.size().y / 2}, start.size());
    consent.Place({.5f, 0}, {0, consent.size().y / 2 + kEdge}, consent.size());
  }
}

void TitleScreen::ShowCountry() {
  Arrange();
  const bool night = m_Map.environment->isNight();
  m_TextName->SetColour(night ? kNameByNight : theme::kPrimary);
  for (const auto& caption : m_Captions) caption->SetColour(night ? theme::kOnColour : theme::kInk);
  CountryPainting::Wish wish;
  wish.size = engine::Screen::size();
  wish.night = night;
  wish.painted = m_Painted;
  const auto keepClear = [&](const engine::Rect& rect) {
    const auto corners = rect.corners();
    return wish.words.emplace_back(engine::Area{corners[0], corners[2]});
  };
  keepClear(*m_Name);
  keepClear(engine::RectOf(*m_StartBase));
  if (m_IsValidPlayer) {
    if (!m_Here) m_Here = GPSManager::instance()->location();
    wish.here = m_Here;
    wish.lens = keepClear(m_Lens->rect());
  }
  m_Country->Show(wish);
}

// The colours come as soon as the server has told of them.
void TitleScreen::AskForPaint() {
  constexpr int kPrefectures = 47;
  std::vector<std::string> ids;
  for (int code = 1; code <= kPrefectures; ++code) ids.push_back(fmt::format("p{}", code));
  std::make_shared<network::services::MyBlockPercents>()->Put(
      ids, framework::WhileAlive(*this, [this, ids](const auto& percents) {
        for (const auto& block : percents) {
          const auto code = std::ranges::find(ids, block.blockId) - ids.begin() + 1;
          if (block.painted > 0) m_Painted[int(code)] = block.percent.value_or(0) * .01f;
        }
      }));
}

// The walk begins with north at the top.
void TitleScreen::Close() {
  if (m_IsValidPlayer) m_Map.rig->zoom().SetZoomLevelIndex(field::ZoomLevel_InitIndex);
  m_Map.rig->turning().ResetRotation();
  m_Lens->Release();
  Screen::Close();
}

// ---- Buttons

void TitleScreen::OnClickStart() {
  if (m_IsValidPlayer) return MoveOn("Startup");
  m_Game.save.account.lostPlayerId.empty() ? AskForConsent() : AskForLostPlayer();
}

void TitleScreen::AskForLostPlayer() {
  MessageBox::Parameter parameter = MessageBox::DEFAULT_PARAMETER;
  parameter.textIdYes = "TITLE_BRING_BACK";
  parameter.textIdNo = "TITLE_BEGIN_ANEW";
  MessageBox::ShowYesNo(ClientText("TITLE_PLAYER_MOVED"), ClientText("TITLE_PLAYER_MOVED_TITLE"),
                        WhileAlive(*this, [this] { OnClickTakeoverAccount(); }),
                        WhileAlive(*this, [this] { AskForConsent(); }), parameter);
}

void TitleScreen::AskForConsent() {
  m_StartBase->SetActive(false);
  m_ConsentBase->SetActive(true);
  ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Popup);
}

void TitleScreen::OnClickConfirmation() { MoveOn("PlayerCreation"); }

void TitleScreen::OnClickBack() {
  if (m_ConsentBase->activeSelf()) {
    m_ConsentBase->SetActive(false);
    m_StartBase->SetActive(true);
    return;
  }
  MessageBox::ShowYesNo(
      ClientText("SYSTEM_QUIT_APP"), ClientText("SYSTEM_DIALOG_INFORMATION"),
      [] { engine::Engine::Current().Quit(); }, nullptr);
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
  MessageBox::Show(network::NetworkConfig::GetConnectSettings(), "QA settings",
                   MessageBox::QA_SETTING_PARAMETER);
}

}  // namespace screens
