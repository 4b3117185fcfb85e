#pragma once

#include <array>

#include "field/loading/zoom_level_observer.h"
#include "field/meshes/map_colours.h"
#include "tiles/tile_assignment.h"

namespace field {

// The properties in which the four layers of regions differ.
struct RegionKind {
  const char* name;
  int level;               // level of the regions, for the server and the game's state
  tiles::TileLayer tiles;  // the tiles that contain the regions
  ZoomLevelObserver::VisualLevel shownAt;
  float showsFrom;                          // map level at which the layer covers everything, after a fade
  float fadeLevels = .2f;                   // zoom levels over which it fades in
  const MapColours &colours, &partColours;  // colours of the regions, and of smaller regions in them
  float lineWidth;                          // width of the strips for the borders, in units of the world
  float borderWidth = 0;                    // visible width of the borders, in pixels
  float relief = 0;                         // how strongly mountains are shaded; 0: not at all
  bool hasLights = false;                   // whether towns have lights by night
  int idsInOneRequest;                      // most ids in a request for percentages
  int tileShareOfLimit = 0;        // a request has at most (blocks in the tile / this) ids; 0: no limit
  bool drawsEdgesEarlier = false;  // whether borders already show over the flat city blocks
  bool hasParts = false;           // whether painted smaller regions show inside each region
  bool hasStreets = false;         // the parts are quarters: all are visible, with the streets between them,
                                   // and the painted ones show on all coarser layers
  float linesUntil = 0;            // lowest map level with lines between parts; below it, lines are too dense
  bool opensOnVisit = false;       // whether the label shows the percentage after a visit or a tap
};

// All kinds, from the finest to the coarsest.
extern const std::array<RegionKind, 4> kRegionKinds;

}  // namespace field
