#include "field/loading/zoom_level_observer.h"

#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/world/map.h"
#include "tiles/tile_assignment.h"

namespace field {

using VisualLevel = ZoomLevelObserver::VisualLevel;

VisualLevel ZoomLevelObserver::ConvertVisualLevel(float zoomLevel) const {
  static constexpr struct {
    float above;
    VisualFilter filter;
    VisualLevel level;
  } kLevels[] = {{18, BlocksObject3d, VisualLevel::BlocksObject3d},
                 {15, BlocksObject2d, VisualLevel::BlocksObject2d},
                 {14, Sections, VisualLevel::Sections},
                 {10, Municipalities, VisualLevel::Municipalities},
                 {8, Prefectures, VisualLevel::Prefectures}};
  for (const auto& l : kLevels) {
    if (zoomLevel > l.above && (visualFilter_ & l.filter) != 0) return l.level;
  }
  return VisualLevel::Countries;
}

void ZoomLevelObserver::OnMapLevelChanged(float zoomLevel) {
  SetVisualLevel(ConvertVisualLevel(zoomLevel));
  if (map_.city == nullptr || visualLevel_ != VisualLevel::Municipalities) return;
  // Municipalities fade in over the blocks, and finally cover them.
  const bool blocks = zoomLevel > tiles::kCityBlocksFrom;
  if (blocks != map_.city->isVisible()) map_.city->SetVisible(blocks, false);
}

void ZoomLevelObserver::SetVisualLevel(VisualLevel visualLevel, bool force) {
  if (!enabled() || (!force && visualLevel == visualLevel_)) return;
  visualLevel_ = visualLevel;
  if (visualLevel == VisualLevel::None) return;  // no level: the map keeps its look
  const bool in3d = visualLevel == VisualLevel::BlocksObject3d;
  const bool blocks = in3d || visualLevel == VisualLevel::BlocksObject2d;
  if (auto* camera = map_.mainCamera.get()) {
    camera->SetMode(MainCamera::Flight, !in3d);
    camera->SetMode(MainCamera::Percent, !blocks);
  }
  if (map_.city) {
    map_.city->SetVisible(blocks || visualLevel == VisualLevel::Sections, in3d);
    map_.city->selection().SetTapsEnabled(blocks);
  }
  if (auto* rig = map_.rig.get()) {
    rig->turning().SetFollowUpMode(in3d);
    rig->gestures().SetTopViewMode(!in3d);
  }
  onVisualLevelChanged.Raise(visualLevel);
}

}  // namespace field
