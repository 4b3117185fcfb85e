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
#include "field/city/kept_walk.h"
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
#include "field/entities/works/city_block_note_manager.h"
#include "field/entities/works/city_block_place_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/environment/environment.h"
#include "field/environment/sky_dome.h"
#include "field/environment/street_lamps.h"
#include "field/labels/paint_percent_manager.h"
#include "field/labels/poi_manager.h"
#include "field/labels/taken_places.h"
#include "field/links/port_link_line_manager.h"
#include "field/links/remote_mode_lattice.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/regions/lake_names.h"
#include "field/regions/region_block_manager.h"
#include "field/world/look_points.h"
#include "field/world/map_location_observer.h"
#include "field/world/world_ground.h"
#include "framework/location/gps_manager.h"
#include "network/request/base_request.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "ui/logs/ui_initializer.h"

namespace screens {

using namespace engine;
using namespace field;
using framework::GPSManager;

namespace {

// Begins the map where the player is, as soon as that is known, and near the ground.
class MapStart : public Component {
 public:
  explicit MapStart(const save::Account& account) : m_Account(account) {}

  void OnStart() override {
    ZoomLevelObserver& zoom = ZoomLevelObserver::instance();
    zoom.enabled = true;
    zoom.SetVisualLevel(ZoomLevelObserver::VisualLevel::BlocksObject3d, true);
    m_Listener = GPSManager::AddListenerOfInitialized([this](GPSManager& gps, bool) {
      const bool hasPlayer = !m_Account.playerId.empty();
      MapLocationObserver::instance()->OnInitializeGPSManager(hasPlayer ? gps.location() : std::nullopt);
    });
    network::ResumeChanges();  // from here on there is a log that tells of them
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
  const save::Account& m_Account;
  GPSManager::InitializedEvent::Id m_Listener = 0;
  bool m_IsDrawn = false;
};

void AddEnvironment(Object& scene, const save::Settings& settings) {
  Object& sun = Object::Create("Sun", &scene);
  sun.SetLocalRotation(FromEuler({55, 35, 0}));
  sun.Add<field::Environment>(settings);
  Object::Create("Sky", &scene).Add<field::SkyDome>();
  Object::Create("StreetLamps", &scene).Add<field::StreetLamps>();
}

template <class... Managers>
void AddManagers(Object& scene) {
  (Object::Create("Manager", &scene).template Add<Managers>(), ...);
}
// With what they need of the game.
template <class... Managers, class Part>
void AddManagersOf(Part& part, Object& scene) {
  (Object::Create("Manager", &scene).template Add<Managers>(part), ...);
}

void BuildScene(Object& scene, state::Game& game) {
  AddManagers<MeshBuilderDirector, AuroraManager, MapLocationObserver>(scene);
  AddManagersOf<CityBlockManager>(game, scene);
  AddManagersOf<MapManager>(game.tables, scene);
  AddManagers<TileBlockManager, WorldGround, LookPointManager>(scene);
  AddManagersOf<CharacterObjectManager, CityBlockVisitor>(game.work, scene);
  AddManagers<field::EffectManager, field::EnergyBallManager, field::PopupLabelManager,
              field::PortLinkLineManager, field::TreasureBoxEffectManager>(scene);
  AddManagersOf<SpeedChecker, KeptWalk, BackgroundVisits, ui::UIInitializer>(game.work, scene);
  AddManagersOf<MapStart>(game.save.account, scene);
  for (const RegionKind& kind : kRegionKinds)
    Object::Create(kind.name, &scene).Add<RegionBlockManager>(kind, game);
  AddManagers<TakenPlaces, PaintPercentManager>(scene);
  AddManagersOf<LakeNames>(game.save.account, scene);
  AddManagersOf<PoiManager>(game.tables, scene);
  AddManagersOf<CityBlockSpotManager>(game, scene);
  AddManagers<CityBlockNoteManager>(scene);
  AddManagersOf<CityBlockPlaceManager>(game.tables, scene);
  AddManagersOf<TileThings>(game, scene);
  AddManagers<ThingIcons, ThingNames, SpotObjectManager, NoteObjectManager, PlaceObjectManager,
              TreasureBoxObjectManager>(scene);
  AddManagersOf<DynamicSpotObjectManager>(game.tables, scene);
  AddManagers<MinimumMarkObjectManager>(scene);
  AddManagersOf<CriterionBoxManager>(game, scene);
  AddManagers<FieldThings>(scene);
  BuildFieldCamera(Object::Create("FieldCamera", &scene), game.save.settings);
  scene.Find("FieldCamera/MainCamera")->Add<field::RemoteModeLattice>();
  field::BuildTouchEffect(Object::Create("TouchEffect", &scene), kTouchLayer);
  AddEnvironment(scene, game.save.settings);
}

}  // namespace

void AddMapScene(state::Game& game) {
  field::AddActionFiles();
  Catalogue::Current().AddTemplate("Scenes/Map", [&game](Object& scene) { BuildScene(scene, game); });
  Engine::Current().SetOrder(kHookUpdate, UpdateOrder());
  Engine::Current().SetOrder(kHookLateUpdate, LateUpdateOrder());
}

}  // namespace screens
