#pragma once

#include "engine/scene/event.h"
#include "framework/objects/singleton.h"

namespace field {

// Maps the level of zoom to one of six ways to show the map, and switches everything on it to that way: near
// the ground a town in 3D, then flat blocks, then ever larger regions coloured by how much of them is
// painted.
class ZoomLevelObserver : public framework::Singleton<ZoomLevelObserver> {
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
  // The levels that may be shown; without one, the map goes on to the next coarser one.
  enum VisualFilter {
    BlocksObject3d = 2,
    BlocksObject2d = 4,
    Sections = 8,
    Municipalities = 16,
    Prefectures = 32,
    All = 62
  };

  bool enabled = false;
  VisualLevel visualLevel() const { return m_VisualLevel; }
  // Everything that has a look of its own for each level listens here.
  engine::Event<VisualLevel> onVisualLevelChanged;

  void OnMapLevelChanged(float zoomLevel) { SetVisualLevel(ConvertVisualLevel(zoomLevel)); }
  VisualLevel ConvertVisualLevel(float zoomLevel) const;
  void SetVisualLevel(VisualLevel visualLevel, bool force = false);
  void SetVisualFilter(VisualFilter filter, bool on) {
    m_VisualFilter = on ? m_VisualFilter | filter : m_VisualFilter & ~filter;
  }

 private:
  int m_VisualFilter = All;
  VisualLevel m_VisualLevel = VisualLevel::None;
};

}  // namespace field
