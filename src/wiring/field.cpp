#include "app/boot/app_manager.h"
#include "app/sound/sound_manager.h"
#include "field/blocks/block_effects.h"
#include "field/boxes/box_objects.h"
#include "field/camera/camera_controller.h"
#include "field/camera/gesture_input.h"
#include "field/city/background_visits.h"
#include "field/city/city_block_manager.h"
#include "field/city/speed_checker.h"
#include "field/city/spot_updater.h"
#include "field/entities/character_object_manager.h"
#include "field/entities/city_block_visitor.h"
#include "field/entities/criterion_box_manager.h"
#include "field/entities/things/dynamic_spot_object_manager.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/place_object_manager.h"
#include "field/entities/things/thing_names.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/entities/works/registries.h"
#include "field/labels/poi_manager.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/regions/region_block_manager.h"
#include "field/world/map_location_observer.h"
#include "framework/device/vibrate.h"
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
  field::SpotUpdater::reflectCheckin = [](const field::SpotUpdater::Checkin& checkin) {
    const auto* spots = CityBlockSpotManager::instance();
    SpotWork* spot = spots != nullptr ? spots->GetSpotWork(checkin.id) : nullptr;
    if (spot != nullptr) spot->Checkin(checkin);
  };
}

// What the blocks, and the way between them, bring along.
void ConnectFoundThings() {
  SpeedChecker::sources.syncDynamicSpots = [](const auto& spots) {
    if (auto* animals = DynamicSpotObjectManager::instance()) animals->Sync(spots);
  };
  BlockEffects& effects = BlockEffects::Current();
  effects.setMinimumMark = [](const std::string& block, const glm::vec3& position) {
    if (auto* marks = MinimumMarkObjectManager::instance()) marks->Activate(block, position);
  };
  effects.unsetMinimumMark = [](const std::string& block) {
    if (auto* marks = MinimumMarkObjectManager::instance()) marks->Release(block);
  };
  effects.addCriterionBox = [](const auto& block, const auto& section, const auto& location, int box) {
    auto* boxes = CriterionBoxManager::instance();
    return boxes != nullptr && boxes->AddToCityBlock(block, section, location, box);
  };
  effects.removeCriterionBox = [](const std::string& block) {
    if (auto* boxes = CriterionBoxManager::instance()) boxes->RemoveFromCityBlock(block);
  };
  effects.addSectionBlock = [](const std::string& section) {
    if (auto* boxes = CriterionBoxManager::instance()) boxes->AddSectionBlock(section);
  };
  field::BoxObjects::Current() = {
      .activate =
          [](const auto& id, int model, const glm::vec3& position, const glm::vec3& lookAt) {
            const glm::vec3 way = position - lookAt;  // boxes look south
            auto* boxes = TreasureBoxObjectManager::instance();
            if (boxes != nullptr)
              boxes->Activate(id, model, position, glm::degrees(std::atan2(way.x, way.z)));
          },
      .release =
          [](const auto& id) {
            if (auto* boxes = TreasureBoxObjectManager::instance()) boxes->Release(id);
          }};
  effects.setThingsVisible = [](const std::string& block, bool visible) {
    const auto show = [=](auto* manager, const std::string& id) {
      if (manager != nullptr) visible ? manager->SetVisible(id) : manager->SetInvisible(id);
    };
    show(TreasureBoxObjectManager::instance(), block);
    if (const auto* places = CityBlockPlaceManager::instance())
      show(PlaceObjectManager::instance(), places->PlaceOn(block));
  };
  effects.setNotesVisible = [](bool visible) {
    if (auto* notes = NoteObjectManager::instance()) notes->SetHidden(!visible);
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
  PoiManager::taken = [] {
    const auto* names = ThingNames::instance();
    return names != nullptr ? names->Taken() : std::vector<LabelBox>();
  };
  BlockEffects::Current().putSectionPercents = [] {
    if (auto* sections = RegionBlockManager::Of(2)) sections->PutBlockPercents();
  };
}

void ConnectMap() {
  GameWorkCityGame::Connect([] {
    const auto* app = app::AppManager::instance();
    return app != nullptr && app->enableGame;
  });
  CityBlockManager::tileCentre = [](const glm::ivec3& tile) {
    const glm::vec2 centre = MapManager::instance()->grid().RectOf(tile).centre();
    return glm::vec3(centre.x, 0, centre.y);
  };
  MapLocationObserver::sources.hasPlayer = [] { return !PlayerSave::instance().account.playerId.empty(); };
  MapLocationObserver::sources.beforeReset = [](const glm::vec3&, const auto& location) {
    if (auto* map = MapManager::instance()) map->PreviousResetPosition(location);
  };
  MapManager::setJapanBoundary = [](const auto& box) { GPSManager::instance()->SetJapanBoundary(box); };
  ZoomLevelObserver::instance().onVisualLevelChanged.AddFixed([](ZoomLevelObserver::VisualLevel level) {
    if (auto* characters = CharacterObjectManager::instance()) {
      const bool in3d = level == ZoomLevelObserver::VisualLevel::BlocksObject3d;
      characters->SetDisplayMode(in3d ? DisplayMode::Display3D : DisplayMode::Display2D);
    }
  });
  BlockEffects::Current().playSound = [](std::string_view id) { app::SoundManager::instance().Play(id); };
  BlockEffects::Current().vibratePaint = [] {
    if (!PlayerSave::instance().settings.paintViberateMode) return;
    framework::Vibrate::VibratePaint();
    if (auto* camera = CameraController::instance()) camera->PlayShake(.25f);
  };
}

}  // namespace

void ConnectField() {
  ConnectPlayer();
  ConnectSpots();
  ConnectFoundThings();
  ConnectBackground();
  ConnectMap();
  ConnectRegions();
}

}  // namespace wiring
