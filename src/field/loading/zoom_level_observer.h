#pragma once

#include "engine/scene/component.h"
#include "engine/scene/event.h"

namespace field {

struct Map;

// Maps the level of zoom to one of six ways to show the map, and switches everything on it to that way: near
// the ground a town in 3D, then flat blocks, then ever larger regions coloured by how much of them is
// painted.
class ZoomLevelObserver : public engine::Component {
 public:
  enum class VisualLevel {
    None,
    BlocksObject3d,
    BlocksObject2d,
    Sections,
    Municipalities,
    Prefectures,
    Countries
  };
  // Flags of the levels that may be shown. If a level may not be shown, the next coarser one takes its place.
  enum VisualFilter {
    BlocksObject3d = 2,
    BlocksObject2d = 4,
    Sections = 8,
    Municipalities = 16,
    Prefectures = 32,
    All = 62
  };

  // Starts disabled, because nothing may switch before the map begins.
  explicit ZoomLevelObserver(const Map& map) : map_(map) { SetEnabled(false); }

  VisualLevel visualLevel() const { return visualLevel_; }
  // Raised when the level changes, for everything that looks different at each level.
  engine::Event<VisualLevel> onVisualLevelChanged;

  void OnMapLevelChanged(float zoomLevel);
  VisualLevel ConvertVisualLevel(float zoomLevel) const;
  void SetVisualLevel(VisualLevel visualLevel, bool force = false);
  void SetVisualFilter(VisualFilter filter, bool on) {
    visualFilter_ = on ? visualFilter_ | filter : visualFilter_ & ~filter;
  }

 private:
  const Map& map_;
  int visualFilter_ = All;
  VisualLevel visualLevel_ = VisualLevel::None;
};

}  // namespace field
