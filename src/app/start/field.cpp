#include "app/sound/cri_sound_manager.h"
#include "app/start/start.h"
#include "engine/render/light.h"
#include "engine/scene/maths.h"
#include "field/blocks/aurora_manager.h"
#include "field/blocks/block_resource_manager.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/camera/camera_controller.h"
#include "field/camera/field_camera.h"
#include "field/city/city_block_manager.h"
#include "field/entities/character_object_manager.h"
#include "field/entities/city_block_visitor.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/tiles/convert.h"
#include "field/world/look_points.h"
#include "field/world/map_location_observer.h"
#include "field/world/world_ground.h"
#include "framework/location/gps_manager.h"
#include "state/game/game_work.h"
#include "ui/logs/ui_initializer.h"

namespace App {

using namespace engine;
using namespace Field::Maps;
using Fwk::Core::GPSManager;

namespace {

template <class... Managers>
void AddManagers(Object& parent) {
  (Object::Create(typeid(Managers).name(), &parent).template Add<Managers>(), ...);
}

// Puts the player's character onto the map once it is known where that is, and keeps it informed.
class PlayerEntry : public Component {
 public:
  void OnStart() override {
    GPSManager::AddListenerOfInitialized([ref = Ref<PlayerEntry>(this)](GPSManager& gps, bool) {
      if (ref) ref->Enter(gps);
    });
    GPSManager::AddListenerOfUpdateLocationInformation([](GPSManager&, const auto& location, int seconds) {
      if (auto* visitor = CityBlockVisitor::instance())
        visitor->OnUpdateLocationInformation(location, seconds);
    });
  }

 private:
  void Enter(const GPSManager& gps) {
    auto* observer = MapLocationObserver::instance();
    if (observer->isInitialized() || !gps.location()) return;
    observer->OnInitializeGPSManager(gps.location());
    const auto* game = Work::GameWork::instance();
    const Work::PlayerWork& player = *game->playerWork();
    auto& character = CharacterObjectManager::instance()->Activate(
        player.uniqId, player.name(), player.skinWork != nullptr ? player.skinWork->prefabId : 0,
        Convert::CalculateWorldPosition(observer->centerLocation(), *gps.location()));
    character.playerCircle().SetPlayerCircleVisible(true);
    character.playerCircle().SetPlayerCircleRadius(game->playerCircleRadius(), true);
    CameraController::instance()->LookAt(character.object(), nullptr, nullptr, true);
    CRISoundManager::instance().Play("BGM_FIELD_01");
  }
};

}  // namespace

void BuildField(Object& object) {
  CityBlockManager::tileCentre = [](const glm::ivec3& tile) {
    const glm::vec2 centre = MapManager::instance()->grid().RectOf(tile).centre();
    return glm::vec3(centre.x, 0, centre.y);
  };
  MapLocationObserver::sources.hasPlayer = [] { return true; };
  MapLocationObserver::sources.beforeReset = [](const glm::vec3&, const auto& location) {
    if (auto* map = MapManager::instance()) map->PreviousResetPosition(location);
  };
  CityBlockVisitor::sources.player = []() -> std::optional<CityBlockVisitor::Player> {
    const auto* game = Work::GameWork::instance();
    const auto* player = game != nullptr ? game->playerWork() : nullptr;
    if (player == nullptr) return std::nullopt;
    return CityBlockVisitor::Player{player->uniqId, game->playerCircleRadius(), player->visitEnabled()};
  };
  AddManagers<BlockResourceManager, MeshBuilderDirector, AuroraManager, MapLocationObserver, CityBlockManager,
              MapManager, TileBlockManager, WorldGround, LookPointManager, CharacterObjectManager,
              CityBlockVisitor>(object);
  BuildFieldCamera(Object::Create("FieldCamera", &object));
  Engine::Current().SetOrder(kHookUpdate, UpdateOrder());
  Engine::Current().SetOrder(kHookLateUpdate, LateUpdateOrder());
  Object& sun = Object::Create("Sun", &object);
  sun.Add<Light>().intensity = .6f;
  sun.SetLocalRotation(FromEuler({55, 35, 0}));
  Ambience::Current().light = glm::vec3(.6f);
  Object::Create("Player", &object).Add<PlayerEntry>();
  Object::Create("Logs", &object).Add<Field::UIInitializer>();
  object.GetInChildren<MapLocationObserver>(true)->m_OnInitialized.Add([](MapLocationObserver& observer) {
    MapManager::instance()->OnInitializeMapLocationObserver(observer);
  });
  object.GetInChildren<MapManager>(true)->onMapLevelChanged.Add(
      [](float level) { ZoomLevelObserver::instance().OnMapLevelChanged(level); });
  ZoomLevelObserver::instance().onVisualLevelChanged.Add([](ZoomLevelObserver::VisualLevel level) {
    if (auto* characters = CharacterObjectManager::instance()) {
      characters->SetDisplayMode(level == ZoomLevelObserver::VisualLevel::BlocksObject3d
                                     ? DisplayMode::Display3D
                                     : DisplayMode::Display2D);
    }
  });
  ZoomLevelObserver::instance().enabled = true;
}

}  // namespace App
