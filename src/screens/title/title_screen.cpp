#include "screens/title/title_screen.h"

#include "app/boot/app_manager.h"
#include "app/boot/clearing_data_cache.h"
#include "app/boot/location_question.h"
#include "app/sound/player_actions.h"
#include "app/sound/sound_manager.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/toggle.h"
#include "engine/render/screen.h"
#include "field/camera/camera_controller.h"
#include "field/entities/things/thing_names.h"
#include "field/labels/poi_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map_location_observer.h"
#include "network/request/app_info.h"
#include "network/request/network_config.h"
#include "revision.h"  // made by the build
#include "save/player_save.h"
#include "screens/account/taking_over_account.h"
#include "state/game/game.h"
#include "tiles/convert.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"

namespace screens {

using field::CameraController;
using field::ZoomLevelObserver;
using framework::GPSManager;
using framework::WhileAlive;
using ui::ClientText;
using ui::MessageBox;

void TitleScreen::Bootstrap(const framework::Parameters& parameters, bool) {
  if (const bool* isValid = Find<bool>(parameters, "IsValidPlayer")) m_IsValidPlayer = *isValid;
}

void TitleScreen::SetUp() {
  const int version = app::AppManager::instance()->forceUseClientVersion;
  m_TextVersion->SetText(version > 0 ? "QAMode:" + network::AppInfo::fullVersion()
                                     : ClientText("SYSTEM_TITLE_VERSION") + network::AppInfo::version() +
                                           (*kRevision != 0 ? std::string(" (") + kRevision + ")" : ""));
  m_ButtonQADetail->object().SetActive(version > 0);
  m_ButtonStart->SetInteractable(false);
  m_Listener = GPSManager::AddListenerOfInitialized([this](GPSManager&, bool success) {
    m_GpsInitializing->SetActive(!success);
    m_ButtonStart->SetInteractable(success);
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
  field::ThingNames::instance()->SetVisible(field::ThingNames::Which::None);
  field::PoiManager::instance()->SetVisible(false);
  CameraController& camera = *CameraController::instance();
  camera.target().SetStagedMode(!m_IsValidPlayer);
  m_Yaw = camera.turning().GetPivotAngle().y;
  ZoomLevelObserver::instance().enabled = true;
  ZoomLevelObserver::instance().SetVisualLevel(
      m_IsValidPlayer ? VisualLevel::BlocksObject3d : VisualLevel::Countries, true);
}

void TitleScreen::OnUpdate() {
  if (!m_View->isHeld()) m_IsValidPlayer ? GoRoundTown() : ShowCountry();
  if (!m_View->isHeld()) object().Get<app::LocationQuestion>()->AskWhereDenied([this] { return Hold(); });
}

void TitleScreen::GoRoundTown() {
  constexpr float kTurn = 4;  // degrees a second
  m_Yaw += kTurn * engine::Engine::Current().clock().delta;
  CameraController& camera = *CameraController::instance();
  camera.turning().SetPivotAngle({camera.turning().GetPivotAngle().x, m_Yaw});
}

// All of it between the name of the game and what lies below, whatever becomes of the window.
void TitleScreen::ShowCountry() {
  constexpr engine::GeoBox kCountry{{24, 122.9}, {45.6, 148.9}};  // but for islands far out in the ocean
  constexpr float kMargin = .015f;                                // of the picture, on each side
  const auto& centre = *field::MapLocationObserver::instance();
  if (!centre.isInitialized()) return;
  const auto place = [&](const engine::GeoPoint& corner) {
    return tiles::Convert::CalculateWorldPosition(centre.centerLocation(), corner);
  };
  const glm::vec3 from = place(kCountry.southWest), to = place(kCountry.northEast);
  const glm::vec2 window = engine::Screen::size(), size(to.x - from.x, to.z - from.z);
  const engine::Object& below = m_ConsentBase->activeSelf() ? *m_ConsentBase : m_ButtonStart->object();
  const float low = engine::FindRect(below)->corners()[1].y / window.y + kMargin,
              high = m_Name->corners()[0].y / window.y - kMargin;
  const float aspectRatio = window.x / window.y;
  const float distance = field::DistanceToSee(size / glm::vec2(1 - 2 * kMargin, high - low), aspectRatio);
  const float up = ((low + high) / 2 - .5f) * field::GroundSeenFrom(distance, aspectRatio).y;
  CameraController& camera = *CameraController::instance();
  camera.target().SetRootAmount((from + to) / 2.f - glm::vec3(0, 0, up), false);
  camera.zoom().SetIdealAmountZ(-distance);
}

// The walk begins with north at the top.
void TitleScreen::Close() {
  CameraController::instance()->turning().ResetRotation();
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
