#include "field/entities/things/field_things.h"

#include "engine/picking/volume_cast.h"
#include "field/city/city_block_manager.h"
#include "field/entities/things/dynamic_spot_object_manager.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/place_object_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/entities/works/city_block_note_manager.h"
#include "field/entities/works/city_block_place_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "tiles/convert.h"

namespace field {

namespace {

glm::vec3 PlaceOf(const engine::GeoPoint& location) {
  return tiles::Convert::CalculateWorldPosition(MapLocationObserver::instance()->centerLocation(), location);
}

// Scenes without one of the managers don't show its things.
template <class Manager>
void TakeAway(const std::string& uniqId) {
  if (auto* manager = Manager::instance()) manager->Release(uniqId);
}

}  // namespace

void FieldThings::OnEnable() {
  if (auto* events = engine::EventSystem::Find()) m_Cast = engine::AddVolumeCast(*events, ThingView::kReach);
}

void FieldThings::OnStart() {
  if (auto* spots = CityBlockSpotManager::instance()) {
    spots->m_OnActivation.Add(*this, [](SpotWork& work, bool withEffect) {
      if (auto* shown = SpotObjectManager::instance())
        shown->Activate(work, PlaceOf(work.location), withEffect);
    });
    spots->m_OnDeactivation.Add(*this, TakeAway<SpotObjectManager>);
  }
  if (auto* notes = CityBlockNoteManager::instance()) {
    notes->m_OnActivation.Add(*this, [](const CityBlockNoteManager::Activation& note) {
      if (auto* shown = NoteObjectManager::instance())
        shown->Activate(note.uniqId, note.mapDisplayName, PlaceOf(note.location), note.withEffect);
    });
    notes->m_OnDeactivation.Add(*this, TakeAway<NoteObjectManager>);
  }
  if (auto* places = CityBlockPlaceManager::instance()) {
    places->m_OnActivation.Add(*this, [](const std::string&, const PlaceWork& work, bool withEffect) {
      if (auto* shown = PlaceObjectManager::instance())
        shown->Activate(work, false, PlaceOf(work.location), withEffect);
    });
    places->m_OnDeactivation.Add(*this, TakeAway<PlaceObjectManager>);
  }
  if (auto* city = CityBlockManager::instance()) city->onCloseUp.Add(*this, HideAround);
  ZoomLevelObserver& zoom = ZoomLevelObserver::instance();
  zoom.onVisualLevelChanged.Add(*this, SetVisualLevel);
  SetVisualLevel(zoom.visualLevel());
}

void FieldThings::SetVisualLevel(ZoomLevelObserver::VisualLevel visualLevel) {
  using VisualLevel = ZoomLevelObserver::VisualLevel;
  if (visualLevel == VisualLevel::None) return;  // all stays as it looks
  const DisplayMode mode = visualLevel == VisualLevel::BlocksObject3d   ? DisplayMode::Display3D
                           : visualLevel == VisualLevel::BlocksObject2d ? DisplayMode::Display2D
                                                                        : DisplayMode::Off;
  if (auto* spots = SpotObjectManager::instance()) spots->SetDisplayMode(mode);
  if (auto* notes = NoteObjectManager::instance()) notes->SetDisplayMode(mode);
  if (auto* places = PlaceObjectManager::instance()) places->SetDisplayMode(mode);
  if (auto* boxes = TreasureBoxObjectManager::instance()) boxes->SetDisplayMode(mode);
  if (auto* animals = DynamicSpotObjectManager::instance())
    animals->SetDisplayMode(mode == DisplayMode::Display3D ? mode : DisplayMode::Off);
  if (auto* marks = MinimumMarkObjectManager::instance()) marks->SetDisplayMode(mode);
}

void FieldThings::HideAround(const glm::vec3& place, float radius, const std::string& spared) {
  const auto hide = [&](auto* manager) {
    if (manager != nullptr) manager->HideAround(place, radius, spared);
  };
  hide(SpotObjectManager::instance());
  hide(NoteObjectManager::instance());
  hide(PlaceObjectManager::instance());
  hide(TreasureBoxObjectManager::instance());
  hide(DynamicSpotObjectManager::instance());
  hide(MinimumMarkObjectManager::instance());
}

}  // namespace field
