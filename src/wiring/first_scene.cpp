#include "app/boot/app_manager.h"
#include "app/boot/bootstrap.h"
#include "app/boot/downloader.h"
#include "app/boot/full_disk.h"
#include "app/boot/lost_connection.h"
#include "app/boot/lost_position.h"
#include "app/flow/scene_loader.h"
#include "app/flow/sequence_manager.h"
#include "app/flow/sequence_setting.h"
#include "app/purchases/purchase_manager.h"
#include "app/resources/asset_bundle_manager.h"
#include "app/resources/resource_loader.h"
#include "app/resources/texture_loader.h"
#include "app/sound/audio_manager.h"
#include "app/sound/player_actions.h"
#include "app/system_ui/system_ui.h"
#include "engine/services/services.h"
#include "field/blocks/block_resource_manager.h"
#include "field/camera/camera_controller.h"
#include "field/camera/cross_fade_camera.h"
#include "field/city/city_block_manager.h"
#include "field/player/city_block_visitor.h"
#include "field/walk/kept_walk.h"
#include "field/world/map.h"
#include "framework/clock/time_manager.h"
#include "framework/connection/connection_manager.h"
#include "framework/location/gps_manager.h"
#include "framework/objects/scene_search.h"
#include "masterdata/store/folder_source.h"
#include "network/request/network_window.h"
#include "network/request/outbox.h"
#include "network/services/downloads.h"
#include "save/data_versions.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "ui/dialogs/speed_alert_window.h"
#include "ui/logs/ui_initializer.h"
#include "ui/roots/back_key.h"
#include "ui/roots/fade.h"
#include "ui/roots/layers.h"
#include "ui/roots/raycast_guard.h"
#include "ui/roots/ui_root.h"
#include "ui/roots/waiting.h"
#include "ui/theme/night.h"
#include "ui/theme/shapes.h"
#include "ui/widgets/sound_setting.h"
#include "wiring/wiring.h"

namespace wiring {

using app::SequenceManager;
using engine::Object;
using framework::GPSManager;
using ui::Fade;

namespace {

// The sources of the master data: the server, and the files that the game ships.
struct Tables : engine::Component {
  explicit Tables(std::filesystem::path folder) : local(std::move(folder)) {}
  network::services::MasterDataSource server;
  masterdata::FolderSource local;
};

// Owns the map, which stays while scenes change.
struct Map : engine::Component {
  field::Map map;
};

// Creates pictures that take longer to draw than a frame lasts. They are drawn before the first frame, and
// kept.
struct Pictures : engine::Component {
  void OnCreate() override {
    object().Add<field::BlockResourceManager>();
    for (int i = 0; i <= static_cast<int>(ui::theme::Icon::Top); ++i) {
      icons.push_back(ui::theme::Picture(static_cast<ui::theme::Icon>(i)));
    }
  }
  std::vector<std::shared_ptr<engine::Sprite>> icons;
};

void FollowPlayer(const field::Map& map, bool on) {
  if (map.visitor) map.visitor->SetListening(on);
  if (map.keptWalk) map.keptWalk->SetListening(on);
}

// The map may open behind the warning of the start.
engine::Steps FollowPlayerOnceWarned(const field::Map& map) {
  co_await engine::Until{[] { return !ui::SpeedAlertWindow::IsOpen(); }};
  FollowPlayer(map, true);
}

// Fades to white before the screen changes, by night to navy.
void CoverScreen() {
  const engine::Recolouring& night = ui::theme::night;
  Fade::instance()->SetFadeColor(night.of(engine::Graphic::Role::Ground, engine::Colour(1), night.share));
  Fade::instance()->Out();
}

void AddFlow(Object& managers, const field::Map& map) {
  managers.Add<ui::BackKey>();
  managers.Add<app::SceneLoader>();
  auto& flow = managers.Add<SequenceManager>();
  flow.fade = {.Hold = [] { return Fade::instance()->Hold(); },
               .Out = CoverScreen,
               .In = [] { Fade::instance()->In(); },
               .isPlaying = [] { return Fade::instance()->isPlaying(); }};
  // If the screen changes without a fade, darkens the old picture while the player waits.
  flow.onPreDestroy.Add([&flow](const std::string&) {
    if (!flow.fades()) ui::RaycastGuard::instance()->In();
  });
  flow.onPreCreate.Add([&map](const std::string& sequenceName) {
    const auto& screen = app::SequenceSettingOf(sequenceName);
    if (map.rig) map.rig->SetEnabled(screen.showsField, screen.playsField);
    if (map.crossFade) map.crossFade->EndCrossfade();  // the last screen's picture covers the map anyway
    // Shows the buildings again that a close-up has hidden because they stood in its way.
    if (map.city && screen.showsField) map.city->RestoreVisible();
    if (!screen.followsPlayer) FollowPlayer(map, false);
    if (!screen.playsField) ui::ShowLogs(false);
  });
  // Blocks are visited only once the player sees the map, so that their news comes after the welcome.
  flow.onOpen.Add([&map, &flow](const std::string& sequenceName) {
    ui::RaycastGuard::instance()->Out();
    const auto& screen = app::SequenceSettingOf(sequenceName);
    if (screen.followsPlayer) flow.Run(FollowPlayerOnceWarned(map));
    ui::ShowLogs(screen.playsField);
  });
}

void AddSystemUi(Object& managers) {
  auto& ui = managers.Add<app::SystemUI>();
  ui.m_FindRoot = [] { return ui::UIRoot::FindRoot("Root System"); };
  ui.m_ConnectingIconPrefab = engine::Catalogue::Current().Load<engine::Template>("Prefabs/UI/Connecting");
}

void AddLocation(Object& managers) {
  auto& gps = managers.Add<GPSManager>();
  gps.takesFixes = true;
}

void AskForLocation(framework::PermissionObject& permission) {
  const auto tell = [](bool granted) {
    return [granted] { GPSManager::instance()->SetPermission(granted); };
  };
  permission.onLocationPermissionGranted = tell(true);
  permission.onLocationPermissionRestricted = permission.onLocationPermissionDenied =
      permission.onLocationPermissionReduced = tell(false);
  permission.CheckPermission_LOCATION();
}

}  // namespace

ui::LocalizeManager& AddTexts(engine::Object& object, const app::Options& options, state::Game& game) {
  auto& texts = object.Add<ui::LocalizeManager>();
  texts.m_TableFolder = options.tables;
  texts.m_Tables = game.tables;
  texts.m_PlayerName = [&game] {
    const auto* player = game.work.playerWork();
    return player != nullptr ? player->name() : std::string();
  };
  return texts;
}

Started Start(const app::Options& options, save::PlayerSave& save) {
  // The first object is destroyed last, so that all others can use it until their end.
  engine::Object& first = engine::Object::Create("Game");
  first.Add<framework::StaticObject>();
  auto& tables = first.Add<Tables>(options.tables);
  auto& game = first.Add<state::Game>(
      save, masterdata::DatabaseSources{tables.server, tables.local,
                                        [] { return framework::TimeManager::instance()->GetUnixTime(); }});
  field::Map& map = first.Add<Map>().map;
  ConnectLayers(options, game, map);
  BuildFirstScene(options, game, map);
  engine::Engine::Current().LoadScene("Default");  // the first frame already shows the first screen
  return {game, map};
}

void BuildFirstScene(const app::Options& options, state::Game& game, const field::Map& map) {
  ui::CreateLayers();
  Object& managers = engine::Instantiate("Managers", nullptr, [&](Object& object) {
    object.Add<framework::StaticObject>();
    const bool isJapanese = engine::Services::Current().device->facts().language == "ja";
    AddTexts(object, options, game).m_Language = isJapanese ? "Japanese" : "English";
    object.Add<app::Downloader>(game.tables, game.save.versions);
    object.Add<framework::ConnectionManager>();
    object.Add<framework::TimeManager>();
    object.Add<network::NetworkWindow>();
    object.Add<network::Outbox>().onChange.AddFixed([] { ui::Waiting::onAnswer.Raise(); });
    object.Add<app::AudioManager>();
    object.Add<app::PlayerActions>(game.tables);
    object.Add<app::ResourceLoader>();
    object.Add<app::TextureLoader>();
    object.Add<app::AssetBundleManager>().cache =
        app::BundleCache(engine::Services::Current().folders.cache / "bundles");
    object.Add<app::PurchaseManager>(game, map);
  });
  managers.Add<Pictures>();
  AddSystemUi(managers);
  AddLocation(managers);
  AddFlow(managers, map);
  AskForLocation(managers.Add<app::AppManager>(game, map).permission());
  managers.Add<app::FullDisk>(game.save, map);
  managers.Add<app::LostConnection>();
  managers.Add<app::LostPosition>();
  managers.Add<app::Bootstrap>();
}

}  // namespace wiring
