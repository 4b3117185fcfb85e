#include "screens/home/map_mode.h"

#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/things/thing_names.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/labels/paint_percent_manager.h"
#include "field/labels/poi_manager.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "save/settings.h"

namespace screens {

using namespace field;

namespace {

SpotObjectManager::Mode SpotMode(FieldMode mode, const save::Settings& settings) {
  using Mode = SpotObjectManager::Mode;
  if (mode == FieldMode::Remote) return Mode::Remote;
  if (mode == FieldMode::StampRally) return Mode::StampRallyMap;
  const bool isMenuClosed =
      mode == FieldMode::Normal && !settings.isRootMenuOpened && settings.homeUISpotMode;
  return isMenuClosed ? Mode::MenuClose : Mode::Normal;
}

ViewLockMode ViewLock(FieldMode mode) {
  if (mode == FieldMode::Normal) return ViewLockMode::Normal;
  return mode == FieldMode::Note ? ViewLockMode::NoteViewLock : ViewLockMode::NearViewLock;
}

}  // namespace

void SetMapMode(const Map& map, FieldMode mode, const save::Settings& settings) {
  const bool isNormal = mode == FieldMode::Normal, isRemote = mode == FieldMode::Remote,
             isRally = mode == FieldMode::StampRally;
  map.placeNames->SetNamesVisible(settings.visibleMapText);
  map.thingNames->SetVisible(settings.visibleMapText ? ThingNames::Which::All
                                                     : ThingNames::Which::NotOptional);
  map.regionNames->SetNameOnly(isRally);
  using SpotManagerMode = CityBlockSpotManager::SpotManagerMode;
  map.spots->SetMode(isRally ? SpotManagerMode::StampRallyMap : SpotManagerMode::Normal);
  ShowSpots(map, mode, settings);
  map.spotObjects->SetAllEnabledOfCollider(isNormal);
  map.noteObjects->SetMode(isRemote ? NoteObjectManager::Mode::Remote : NoteObjectManager::Mode::Normal);
  map.rig->zoom().SetNearViewLock(ViewLock(mode), false);
  map.city->selection().SetRemoteMode(isRemote);
  map.levels->SetVisualFilter(ZoomLevelObserver::BlocksObject3d, isNormal);
  map.levels->OnMapLevelChanged(map.tiles->displayMapLevel());
}

void ShowSpots(const Map& map, FieldMode mode, const save::Settings& settings) {
  map.spotObjects->SetMode(SpotMode(mode, settings));
}

}  // namespace screens
