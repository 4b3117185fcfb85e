#include "app/boot/app_manager.h"

#include <spdlog/spdlog.h>

#include "app/analytics/analytics.h"
#include "app/boot/bootstrap.h"
#include "app/boot/downloader.h"
#include "app/flow/sequence_manager.h"
#include "app/links/dynamic_link_handler.h"
#include "app/resources/texture_loader.h"
#include "app/sound/player_actions.h"
#include "app/system_ui/system_ui.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/entities/things/place_object_manager.h"
#include "field/entities/things/thing_names.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/labels/paint_percent_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/player/character_object_manager.h"
#include "field/walk/kept_walk.h"
#include "field/walk/speed_checker.h"
#include "field/world/map.h"
#include "framework/cache/file_cache.h"
#include "framework/clock/time_manager.h"
#include "framework/connection/connection_manager.h"
#include "framework/objects/background.h"
#include "network/request/file_cache_settings.h"
#include "network/request/network_window.h"
#include "network/services/accounts.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/reading/reading.h"
#include "ui/dialogs/dialog.h"
#include "ui/roots/back_key.h"
#include "ui/roots/raycast_guard.h"

namespace app {

using framework::ConnectionManager;

namespace {

// Calls a function of a manager, if the manager exists.
template <class Manager, class Call>
void With(Call call) {
  if (Manager* manager = Manager::instance()) call(*manager);
}

}  // namespace

void AppManager::OnCreateSingleton() {
  permission_ = engine::Object::Create("PermissionObject", &object()).Add<framework::PermissionObject>();
  engine::Services::Current().analytics->CatchExceptions();
  StartAnalytics();
}

void AppManager::OnDestroySingleton() { Analytics::ready = false; }

void AppManager::StartAnalytics() {
  engine::Services::Current().analytics->Start(framework::WhileAlive(*this, [this](bool available) {
    if (!available) return;
    Analytics::ready = true;
    Analytics::LogAppOpen();
    engine::Services::Current().messaging->Start(
        {.onToken = framework::WhileAlive(*this, [this](const std::string& token) { pushToken = token; }),
         .onMessage = [](const std::string& text) { spdlog::info("message: {}", text); },
         .onLinkReceived = DynamicLinkHandler::OnReceived,
         .onLinkResolved = DynamicLinkHandler::OnResolved});
  }));
}

void AppManager::InitializeGame() {
  enableGame = true;
  network::FileCacheSettings::Apply();
  With<ConnectionManager>([](auto& m) { m.Open(); });
  With<network::NetworkWindow>([](auto& m) { m.Create(); });
  enableForegroundEvent = true;
}

// Ends the game and its managers. The order ensures that no manager is used after its own end. Late answers
// from other threads have no effect: requests end with their session, and all other work is detached.
void AppManager::FinalizeGame() {
  enableGame = false;
  if (map_.speed) map_.speed->SetEnabled(false);
  if (map_.levels) map_.levels->SetEnabled(false);
  With<ui::BackKey>([](auto& m) { m.Clear(); });
  With<SequenceManager>([](auto& m) { m.ClearRequest(); });
  With<ui::RaycastGuard>([](auto& m) { m.Out(); });
  ui::Dialog::ClearAll();  // otherwise a celebration would continue after the end of the game
  With<SystemUI>([](auto& m) { m.ClearAll(); });
  framework::FileCache::Finalize();
  With<ConnectionManager>([](auto& m) { m.Close(); });
  With<framework::Background>([](auto& m) { m.Detach(); });
  With<network::NetworkWindow>([](auto& m) { m.Destroy(); });
  With<PlayerActions>([](auto& m) { m.UnloadActionData(); });
  With<Downloader>([](auto& m) { m.Destroy(); });
  game_.save.Close();
  field::KeptWalk::WriteLeft();
  With<TextureLoader>([](auto& m) { m.UnloadAll(); });
  enableForegroundEvent = false;
}

void AppManager::HotReset() {
  FinalizeGame();
  // Replaces a running change of screens, which may be waiting for an answer that can no longer arrive.
  SequenceManager::instance()->RequestChange(Loading(), false, true);
}

void AppManager::FollowLink() {
  const auto link = DynamicLinkHandler::Take();
  if (!link || link->path != "/app/launch") return;
  const std::int32_t version = link->Number("forceUseClientVersion").value_or(0);
  const std::string source = link->Text("from"), guestLogin = link->Text("guestLogin");
  if (version > 0 || !source.empty()) {
    installSource = source;
    forceUseClientVersion = version;
    if (game_.work.isEnabled()) HotReset();
  } else if (guestLogin == "true" || guestLogin == "false") {
    game_.save.account.SetGuestLoginBlocked(guestLogin == "true");
  }
}

void AppManager::OnUpdate() {
  FollowLink();
  WatchDay();
}

// Logs the player in again when a new day begins, even if the game stays open over midnight: with the login,
// the server finds out who gets the gift of the day.
void AppManager::WatchDay() {
  if (!enableForegroundEvent || !framework::TimeManager::instance()->IsValid()) return;
  const auto day = state::DayOf(state::Now());
  if (!day_) day_ = day;
  if (game_.work.playerWork() != nullptr && std::exchange(day_, day) != day)
    LoginAgain([this] { onNewDay.Raise(); });
}

void AppManager::OnPause(bool paused) {
  if (paused) return DestroyFieldObjects();
  permission_->CheckPermission_LOCATION();  // the player may have changed the permission in the settings
  if (enableForegroundEvent && game_.save.account.initialized && !game_.save.account.playerId.empty()) {
    LoginAgain();
  }
}

// Destroys the objects that the map keeps for reuse.
void AppManager::DestroyFieldObjects() const {
  const auto clear = [](const auto& manager) {
    if (manager) manager->DestroyUnused();
  };
  clear(map_.city);
  clear(map_.characters);
  clear(map_.marks);
  clear(map_.regionNames);
  clear(map_.placeObjects);
  clear(map_.thingNames);
  clear(map_.boxObjects);
}

// Logs the player in and reloads the player's data, which may have changed while the game was in the
// background.
void AppManager::LoginAgain(std::function<void()> then) {
  const auto onLogin = [&game = game_, then = std::move(then)](const auto&) {
    const std::string& provider = game.save.account.accountProvider;
    if (!provider.empty()) Analytics::LogLogin(provider);
    if (game.work.playerWork() != nullptr) game.work.GetPlayer(then);
  };
  std::make_shared<network::services::Login>(game_.save.account)->Post(false, onLogin);
}

}  // namespace app
