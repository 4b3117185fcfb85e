#include "app/boot/app_manager.h"
#include "field/camera/gesture_input.h"
#include "field/city/background_visits.h"
#include "field/city/city_block_manager.h"
#include "field/city/speed_checker.h"
#include "field/entities/character_object_manager.h"
#include "field/entities/city_block_visitor.h"
#include "field/entities/works/registries.h"
#include "field/regions/region_block_manager.h"
#include "field/world/map_location_observer.h"
#include "framework/location/gps_manager.h"
#include "network/request/hooks.h"
#include "save/player_save.h"
#include "state/game/game_work.h"
#include "state/game/game_work_updater.h"
#include "state/game/player_work.h"
#include "state/game/reading/hooks.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/circle.h"
#include "state/game/session/session_context.h"
#include "state/game/session/spot_attributes.h"
#include "tiles/convert.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/speed_alert_window.h"
#include "ui/logs/information_log_manager.h"
#include "wiring/city/game_work_city_game.h"
#include "wiring/wiring.h"

namespace wiring {

using namespace field;
using framework::GPSManager;
using save::PlayerSave;
using state::GameWork;

namespace {

state::PlayerWork* Player() {
  const auto* game = GameWork::instance();
  return game != nullptr ? game->playerWork() : nullptr;
}

}  // namespace

network::Hooks::Location LocationOfPlayer() {
  const auto* gps = GPSManager::instance();
  if (gps == nullptr || !gps->isInitialized()) return {};
  network::Hooks::Location location{.position = {}, .time = gps->time()};
  const auto* characters = CharacterObjectManager::instance();
  const auto* player = Player();
  if (characters == nullptr || player == nullptr) return location;
  if (const auto* character = characters->Get(player->uniqId)) {
    location.position = tiles::Convert::WorldPositionToLocation(
        MapLocationObserver::instance()->centerLocation(), character->position());
  }
  return location;
}

namespace {

void ConnectPlayer() {
  CityBlockVisitor::sources = {
      .player = []() -> std::optional<CityBlockVisitor::Player> {
        const auto* player = Player();
        if (player == nullptr) return std::nullopt;
        return {{player->uniqId, GameWork::instance()->circle().radius(), player->visitEnabled()}};
      },
      .isPermissionGranted = [] { return GPSManager::instance()->isPermissionGranted(); }};
  SpeedChecker::sources.showSpeedAlertWindow = ui::SpeedAlertWindow::Show;
  GestureInput::settings = [] {
    const auto& save = PlayerSave::instance().settings;
    return GestureInput::Settings{.singleSwipeRotate2D = save.singleSwipeRotate2D,
                                  .singleSwipeRotate3D = save.singleSwipeRotate3D,
                                  .isVerticalCameraReverse = save.isVerticalCameraReverse,
                                  .isHorizontalCameraReverse = save.isHorizontalCameraReverse};
  };
}

// What the spots on the map know of the player.
void ConnectSpots() {
  const auto seen = [](const state::SpotAttributeWork& work) {
    return SpotWork::Attribute{work.id, work.logoId, work.isAvailable()};
  };
  SpotWork::sources = {
      .updateAttribute =
          [=](const auto& record) { return seen(*GameWork::instance()->spotAttributes().Update(record)); },
      .attribute = [=](int id) -> std::optional<SpotWork::Attribute> {
        const auto work = GameWork::instance()->spotAttributes().Get(id);
        return work != nullptr ? std::optional(seen(*work)) : std::nullopt;
      }};
  CityBlockSpotManager::player = []() -> SpotWork::Player {
    const auto* characters = CharacterObjectManager::instance();
    const auto* player = Player();
    const auto* character =
        characters != nullptr && player != nullptr ? characters->Get(player->uniqId) : nullptr;
    if (character == nullptr) return std::nullopt;
    return SpotWork::Reach{character->position(), GameWork::instance()->circle().radius()};
  };
}

// Walks while the app is away.
void ConnectBackground() {
  const auto enable = [] { GPSManager::instance()->SetBackgroundEnabled(true, std::nullopt); };
  state::hooks.enableBackgroundLocation = enable;
  BackgroundVisits::sources = {
      .circleRangeUpEfficacyList = [] { return GameWork::instance()->circle().efficacies(); },
      .circleRadius =
          [](std::int64_t unixTime, const auto& efficacies) {
            return GameWork::instance()->circle().GetRadiusByUnixTime(unixTime, &efficacies);
          },
      .enableBackgroundLocation = enable,
      .addBackgroundVisitedCount =
          [](int count) {
            if (auto* log = ui::InformationLogManager::instance()) log->AddBackgroundVisitedCount(count);
            GameWork::instance()->GetUpdateRequest() = {};  // the walk has brought more than blocks
            state::GameWorkUpdater::GetPlayerPackage(nullptr);
            state::hooks.map.finishBatchPaint();
          },
      .showMessage = [](const std::string& title) { ui::MessageBox::Show("", title); }};
}

// The map from afar.
void ConnectRegions() {
  RegionBlockManager::game = {
      .shareOf = [](int level, const std::string& id) -> std::optional<RegionBlockManager::Game::Share> {
        const auto* state = GameWork::instance();
        const auto* percent = state != nullptr ? state->blockPaints().Find(level, id) : nullptr;
        if (percent == nullptr) return std::nullopt;
        return {{percent->value_or(0), percent->has_value()}};
      },
      .setPercent =
          [](int level, const std::string& id, std::optional<int> percent) {
            const auto* state = GameWork::instance();
            if (state == nullptr) return false;
            if (percent) return state->blockPaints().Set(level, id, *percent);
            state->blockPaints().SetUnknown(level, id);
            return false;
          },
      .hasPlayer = [] { return !PlayerSave::instance().account.playerId.empty(); },
      .playerLocation = []() -> std::optional<engine::GeoPoint> {
        if (Player() == nullptr) return std::nullopt;
        return LocationOfPlayer().position;
      }};
}

void ConnectMap() {
  GameWorkCityGame::Connect([] {
    const auto* app = app::AppManager::instance();
    return app != nullptr && app->enableGame;
  });
}

}  // namespace

void ConnectField() {
  ConnectPlayer();
  ConnectSpots();
  ConnectBackground();
  ConnectMap();
  ConnectRegions();
}

}  // namespace wiring
