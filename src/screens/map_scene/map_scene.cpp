#include "screens/map_scene/map_scene.h"

#include <spdlog/spdlog.h>

#include <algorithm>

#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "field/actions/action_content.h"
#include "field/blocks/aurora_manager.h"
#include "field/blocks/city_block.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/boxes/treasure_box_effect_manager.h"
#include "field/camera/field_camera.h"
#include "field/camera/main_camera.h"
#include "field/city/city_block_manager.h"
#include "field/effects/effect_manager.h"
#include "field/effects/energy_ball_manager.h"
#include "field/effects/popup_label_manager.h"
#include "field/effects/touch_effect.h"
#include "field/entities/things/criterion_box_manager.h"
#include "field/entities/things/dynamic_spot_object_manager.h"
#include "field/entities/things/field_things.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/place_object_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_names.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/entities/works/city_block_note_manager.h"
#include "field/entities/works/city_block_place_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/entities/works/tile_things.h"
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
#include "field/player/character_object_manager.h"
#include "field/player/city_block_visitor.h"
#include "field/regions/place_names.h"
#include "field/regions/region_block_manager.h"
#include "field/regions/region_sparks.h"
#include "field/regions/walk_picture.h"
#include "field/walk/kept_walk.h"
#include "field/walk/speed_checker.h"
#include "field/walk/walk_files.h"
#include "field/world/look_points.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "field/world/world_ground.h"
#include "framework/location/gps_manager.h"
#include "network/request/outbox.h"
#include "save/account.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "screens/notes/note_changes.h"
#include "state/game/game.h"
#include "ui/logs/ui_initializer.h"

namespace screens {

using namespace engine;
using namespace field;
using framework::GPSManager;

namespace {

// Opens the map close to the ground, at the player's position, as soon as this is known.
class MapStart : public Component {
 public:
  MapStart(const field::Map& map, const save::Account& account) : map_(map), account_(account) {}

  void OnStart() override {
    map_.levels->SetEnabled(true);
    map_.levels->SetVisualLevel(ZoomLevelObserver::VisualLevel::BlocksObject3d, true);
    listener_ = GPSManager::AddListenerOfInitialized([this](GPSManager& gps, bool) {
      const bool hasPlayer = !account_.playerId.empty();
      if (hasPlayer && !gps.location()) return;  // the position isn't known yet
      map_.centre->OnInitializeGPSManager(hasPlayer ? gps.location() : std::nullopt);
    });
    network::Outbox::instance()->Resume();  // not earlier, because the log for the results must exist
    FindLostWords();
  }
  // Writes to the log file once the street is drawn, for scripts that start the game.
  void OnUpdate() override {
    if (isDrawn_) return;
    map_.city->ForEachBlock([this](const CityBlock& block) {
      for (const auto& [tile, builder] : block.builders())
        isDrawn_ = isDrawn_ || (builder && builder->isVisible());
    });
    if (isDrawn_) spdlog::info("The street is drawn");
  }
  void OnDestroy() override { GPSManager::RemoveListenerOfInitialized(listener_); }

 private:
  const field::Map& map_;
  const save::Account& account_;
  GPSManager::InitializedEvent::Id listener_ = 0;
  bool isDrawn_ = false;
};

template <class Manager, class... Parts>
Manager& Add(Object& scene, Parts&&... parts) {
  return Object::Create("Manager", &scene).Add<Manager>(std::forward<Parts>(parts)...);
}

void AddEnvironment(Object& scene, field::Map& map, const save::Settings& settings) {
  Object& sun = Object::Create("Sun", &scene);
  sun.SetLocalRotation(FromEuler({55, 35, 0}));
  map.environment = sun.Add<field::Environment>(map, settings);
  Object::Create("Sky", &scene).Add<field::SkyDome>(map);
  Object::Create("StreetLamps", &scene).Add<field::StreetLamps>(map);
}

// Adds the managers in the order in which they start, update and end.
void BuildScene(Object& scene, field::Map& map, state::Game& game) {
  map.levels = Add<ZoomLevelObserver>(scene, map);
  map.builders = Add<MeshBuilderDirector>(scene);
  map.auroras = Add<AuroraManager>(scene, map);
  map.centre = Add<MapLocationObserver>(scene);
  map.city = Add<CityBlockManager>(scene, map, game);
  map.tiles = Add<MapManager>(scene, map, game.tables);
  map.drawnMap = Add<TileBlockManager>(scene, map);
  map.ground = Add<WorldGround>(scene);
  map.lookPoints = Add<LookPointManager>(scene);
  map.characters = Add<CharacterObjectManager>(scene, map, game.work);
  map.visitor = Add<CityBlockVisitor>(scene, map, game.work);
  map.effects = Add<field::EffectManager>(scene, map);
  map.energyBalls = Add<EnergyBallManager>(scene, map);
  map.numbers = Add<PopupLabelManager>(scene, map);
  Add<PortLinkLineManager>(scene, map);
  map.boxEffects = Add<TreasureBoxEffectManager>(scene, map);
  map.keptWalk = Add<KeptWalk>(scene, map, game.work);
  map.speed = Add<SpeedChecker>(scene, map, game.work);
  Add<WalkFiles>(scene, map, game);
  Add<ui::UIInitializer>(scene, game.work);
  Add<MapStart>(scene, map, game.save.account);
  std::ranges::transform(kRegionKinds, map.regions.begin(), [&](const RegionKind& kind) {
    return &Object::Create(kind.name, &scene).Add<RegionBlockManager>(map, kind, game);
  });
  map.walkPicture = Add<WalkPicture>(scene, map);
  map.takenPlaces = Add<TakenPlaces>(scene);
  map.regionNames = Add<PaintPercentManager>(scene, map);
  Add<PlaceNames>(scene, map, game);
  Add<RegionSparks>(scene, map, game);
  map.placeNames = Add<PoiManager>(scene, map, game.tables);
  map.spots = Add<CityBlockSpotManager>(scene, map, game);
  map.notes = Add<CityBlockNoteManager>(scene);
  map.places = Add<CityBlockPlaceManager>(scene, game.tables);
  Add<TileThings>(scene, map, game);
  map.icons = Add<ThingIcons>(scene, map);
  map.thingNames = Add<ThingNames>(scene, map);
  map.spotObjects = Add<SpotObjectManager>(scene, map);
  map.noteObjects = Add<NoteObjectManager>(scene, map);
  map.placeObjects = Add<PlaceObjectManager>(scene, map);
  map.boxObjects = Add<TreasureBoxObjectManager>(scene, map);
  Add<DynamicSpotObjectManager>(scene, map, game.tables);
  map.marks = Add<MinimumMarkObjectManager>(scene, map);
  map.hiddenBoxes = Add<CriterionBoxManager>(scene, map, game);
  Add<FieldThings>(scene, map);
  BuildFieldCamera(Object::Create("FieldCamera", &scene), map, game.save.settings);
  map.mainCamera->object().Add<field::RemoteModeLattice>(map);
  field::BuildTouchEffect(Object::Create("TouchEffect", &scene), map, kTouchLayer);
  AddEnvironment(scene, map, game.save.settings);
}

}  // namespace

void AddMapScene(state::Game& game, field::Map& map) {
  field::AddActionFiles();
  Catalogue::Current().AddTemplate("Scenes/Map",
                                   [&game, &map](Object& scene) { BuildScene(scene, map, game); });
  // Within a frame, first the character moves with the keys, then the view follows.
  std::vector<std::type_index> order{typeid(framework::GPSManager), typeid(CityBlockVisitor)};
  for (const std::type_index& type : UpdateOrder()) order.push_back(type);
  Engine::Current().SetOrder(kHookUpdate, order);
  Engine::Current().SetOrder(kHookLateUpdate, LateUpdateOrder());
}

}  // namespace screens
