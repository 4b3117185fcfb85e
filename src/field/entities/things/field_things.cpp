#include "field/entities/things/field_things.h"

#include "engine/picking/volume_cast.h"
#include "field/city/city_block_manager.h"
#include "field/entities/things/thing_manager.h"
#include "field/world/map.h"
#include "tiles/convert.h"

namespace field {

glm::vec3 PlaceOf(const Map& map, const engine::GeoPoint& location) {
  return tiles::Convert::CalculateWorldPosition(map.centre->centerLocation(), location);
}

void FieldThings::OnEnable() {
  if (auto* events = engine::EventSystem::Find()) cast_ = engine::AddVolumeCast(*events, ThingView::kReach);
}

void FieldThings::OnStart() {
  for (const auto& root : engine::Engine::Current().roots())
    std::ranges::copy(root->GetAllInChildren<IThingManager>(true), std::back_inserter(managers_));
  for (const auto& things : managers_) things->FollowRegistry();
  if (map_.city) {
    map_.city->onCloseUp.Add(*this, [this](const glm::vec3& place, float radius, const std::string& spared) {
      for (const auto& things : managers_) things->HideAround(place, radius, spared);
    });
  }
  ZoomLevelObserver& zoom = *map_.levels;
  zoom.onVisualLevelChanged.Add(*this, [this](auto visualLevel) { SetVisualLevel(visualLevel); });
  SetVisualLevel(zoom.visualLevel());
}

void FieldThings::SetVisualLevel(ZoomLevelObserver::VisualLevel visualLevel) {
  using VisualLevel = ZoomLevelObserver::VisualLevel;
  if (visualLevel == VisualLevel::None) return;  // no level: things keep their display mode
  const DisplayMode mode = visualLevel == VisualLevel::BlocksObject3d   ? DisplayMode::Display3D
                           : visualLevel == VisualLevel::BlocksObject2d ? DisplayMode::Display2D
                                                                        : DisplayMode::Off;
  for (const auto& things : managers_) things->SetDisplayMode(mode);
}

}  // namespace field
