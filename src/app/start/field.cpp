#include "app/start/start.h"
#include "engine/render/light.h"
#include "engine/scene/maths.h"
#include "engine/services/services.h"
#include "field/blocks/aurora_manager.h"
#include "field/blocks/block_resource_manager.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/camera/camera_controller.h"
#include "field/camera/field_camera.h"
#include "field/city/city_block_manager.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/look_points.h"
#include "field/world/map_location_observer.h"
#include "field/world/world_ground.h"
#include "state/game/game_work.h"

namespace App {

using namespace engine;
using namespace Field::Maps;

namespace {

template <class... Managers>
void AddManagers(Object& parent) {
  (Object::Create(typeid(Managers).name(), &parent).template Add<Managers>(), ...);
}

class StandIn : public Component {
 public:
  void OnStart() override { Services::Current().location->Start(1, 0, false); }
  void OnUpdate() override {
    long long ms;
    double lat, lng;
    if (std::sscanf(Services::Current().location->GetData().c_str(), "%lld,%lf,%lf", &ms, &lat, &lng) != 3 ||
        ms == 0)
      return;
    auto* observer = MapLocationObserver::instance();
    if (!observer->isInitialized()) {
      observer->OnInitializeGPSManager(Fwk::Core::Vector2d{lat, lng});
      CameraController::instance()->LookAt(object(), nullptr, nullptr, true);
    }
    object().SetPosition(Convert::CalculateWorldPosition(observer->centerLocation(), {lat, lng}));
    CityBlockManager::instance()->CheckInArea(object().position(), 30);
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
  AddManagers<BlockResourceManager, MeshBuilderDirector, AuroraManager, MapLocationObserver, CityBlockManager,
              MapManager, TileBlockManager, WorldGround, LookPointManager>(object);
  BuildFieldCamera(Object::Create("FieldCamera", &object));
  Engine::Current().SetOrder(kHookUpdate, UpdateOrder());
  Engine::Current().SetOrder(kHookLateUpdate, LateUpdateOrder());
  Object& sun = Object::Create("Sun", &object);
  sun.Add<Light>().intensity = .6f;
  sun.SetLocalRotation(FromEuler({55, 35, 0}));
  Ambience::Current().light = glm::vec3(.6f);
  Object::Create("Player", &object).Add<StandIn>();
  object.GetInChildren<MapLocationObserver>(true)->m_OnInitialized.Add([](MapLocationObserver& observer) {
    MapManager::instance()->OnInitializeMapLocationObserver(observer);
  });
  object.GetInChildren<MapManager>(true)->onMapLevelChanged.Add(
      [](float level) { ZoomLevelObserver::instance().OnMapLevelChanged(level); });
  ZoomLevelObserver::instance().enabled = true;
}

}  // namespace App
