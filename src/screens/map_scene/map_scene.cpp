#include "screens/map_scene/map_scene.h"

#include <spdlog/spdlog.h>

#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "field/actions/action_content.h"
#include "field/blocks/aurora_manager.h"
#include "field/blocks/city_block.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/boxes/treasure_box_effect_manager.h"
#include "field/camera/field_camera.h"
#include "field/city/background_visits.h"
#include "field/city/city_block_manager.h"
#include "field/city/speed_checker.h"
#include "field/effects/effect_manager.h"
#include "field/effects/energy_ball_manager.h"
#include "field/effects/popup_label_manager.h"
#include "field/effects/touch_effect.h"
#include "field/entities/character_object_manager.h"
#include "field/entities/city_block_visitor.h"
#include "field/entities/criterion_box_manager.h"
#include "field/entities/things/dynamic_spot_object_manager.h"
#include "field/entities/things/field_things.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/place_object_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_names.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/entities/tile_things.h"
#include "field/entities/works/registries.h"
#include "field/environment/environment.h"
#include "field/environment/sky_dome.h"
#include "field/environment/street_lamps.h"
#include "field/labels/paint_percent_manager.h"
#include "field/labels/poi_manager.h"
#include "field/links/port_link_line_manager.h"
#include "field/links/remote_mode_lattice.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/regions/region_block_manager.h"
#include "field/world/look_points.h"
#include "field/world/map_location_observer.h"
#include "field/world/world_ground.h"
#include "framework/location/gps_manager.h"
#include "save/player_save.h"
#include "ui/logs/ui_initializer.h"

namespace screens {

using namespace engine;
using namespace field;
using framework::GPSManager;

namespace {

// Begins the map where the player is, as soon as that is known, and near the ground.
class MapStart : public Component {
 public:
  void OnStart() override {
    ZoomLevelObserver& zoom = ZoomLevelObserver::instance();
    zoom.enabled = true;
    zoom.SetVisualLevel(ZoomLevelObserver::VisualLevel::BlocksObject3d, true);
    MapManager::instance()->onMapLevelChanged.Add(
        [](float level) { ZoomLevelObserver::instance().OnMapLevelChanged(level); });
    MapLocationObserver::instance()->m_OnInitialized.Add([](MapLocationObserver& observer) {
      MapManager::instance()->OnInitializeMapLocationObserver(observer);
    });
    m_Listener = GPSManager::AddListenerOfInitialized([](GPSManager& gps, bool) {
      const bool hasPlayer = !save::PlayerSave::instance().account.playerId.empty();
      MapLocationObserver::instance()->OnInitializeGPSManager(hasPlayer ? gps.location() : std::nullopt);
    });
  }
  // Tells once in the log, for those who start the game without looking at it.
  void OnUpdate() override {
    if (m_IsDrawn) return;
    CityBlockManager::instance()->ForEachBlock([this](const CityBlock& block) {
      for (const auto& [tile, builder] : block.builderDictionary())
        m_IsDrawn = m_IsDrawn || (builder && builder->isVisible());
    });
    if (m_IsDrawn) spdlog::info("The street is drawn");
  }
  void OnDestroy() override { GPSManager::RemoveListenerOfInitialized(m_Listener); }

 private:
  GPSManager::InitializedEvent::Id m_Listener = 0;
  bool m_IsDrawn = false;
};

void AddEnvironment(Object& scene) {
  Object& sun = Object::Create("Sun", &scene);
  sun.SetLocalRotation(FromEuler({55, 35, 0}));
  sun.Add<field::Environment>();
  Object::Create("Sky", &scene).Add<field::SkyDome>();
  Object::Create("StreetLamps", &scene).Add<field::StreetLamps>();
}

template <class... Managers>
void AddManagers(Object& scene) {
  (Object::Create("Manager", &scene).template Add<Managers>(), ...);
}

void BuildScene(Object& scene) {
  AddManagers<MeshBuilderDirector, AuroraManager, MapLocationObserver, CityBlockManager, MapManager,
              TileBlockManager, WorldGround, LookPointManager, CharacterObjectManager, CityBlockVisitor,
              field::EffectManager, field::EnergyBallManager, field::PopupLabelManager,
              field::PortLinkLineManager, field::TreasureBoxEffectManager, SpeedChecker, BackgroundVisits,
              ui::UIInitializer, MapStart>(scene);
  for (const RegionKind& kind : kRegionKinds) Object::Create(kind.name, &scene).Add<RegionBlockManager>(kind);
  AddManagers<PaintPercentManager, PoiManager>(scene);
  AddManagers<CityBlockSpotManager, CityBlockNoteManager, CityBlockPlaceManager, TileThings, ThingIcons,
              ThingNames, SpotObjectManager, NoteObjectManager, PlaceObjectManager, TreasureBoxObjectManager,
              DynamicSpotObjectManager, MinimumMarkObjectManager, CriterionBoxManager, FieldThings>(scene);
  BuildFieldCamera(Object::Create("FieldCamera", &scene));
  scene.Find("FieldCamera/MainCamera")->Add<field::RemoteModeLattice>();
  field::BuildTouchEffect(Object::Create("TouchEffect", &scene), kTouchLayer);
  AddEnvironment(scene);
}

}  // namespace

void AddMapScene(state::Game&) {
  field::AddActionFiles();
  Catalogue::Current().AddTemplate("Scenes/Map", BuildScene);
  Engine::Current().SetOrder(kHookUpdate, UpdateOrder());
  Engine::Current().SetOrder(kHookLateUpdate, LateUpdateOrder());
}

}  // namespace screens
