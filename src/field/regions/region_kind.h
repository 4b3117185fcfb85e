#pragma once

#include <array>

#include "field/loading/zoom_level_observer.h"
#include "field/meshes/map_colours.h"
#include "tiles/tile_assignment.h"

namespace field {

// All that the four layers of regions differ in.
struct RegionKind {
  const char* name;
  int level;               // of its blocks, for the server and the state of the game
  tiles::TileLayer tiles;  // where they come from
  ZoomLevelObserver::VisualLevel shownAt;
  float showsFrom;  // the map level from which on it covers everything; it fades in on the way there
  const MapColours &colours, &partColours;  // of its regions, and of the smaller ones in them
  float lineWidth;                 // of the strips that its borders are drawn on, in units of the world
  float borderWidth = 0;           // as they are seen, in pixels
  float relief = 0;                // how strongly mountains are shaded; 0: not at all
  bool hasLights = false;          // of its towns, by night
  int idsInOneRequest;             // for percentages
  int tileShareOfLimit = 0;        // an id travels with at most its tile's blocks / this; 0: any number
  bool drawsEdgesEarlier = false;  // over the flat city blocks
  bool hasParts = false;           // shows what is painted of the smaller regions in it
  bool hasStreets = false;    // these are quarters: all are seen, with the streets between them, and from
                              // any farther layer what is painted
  float linesUntil = 0;       // the map level down to which lines part them; farther, they would fill it
  bool opensOnVisit = false;  // its label tells the percentage after a visit or a tap
};

// All kinds, from the finest to the coarsest.
extern const std::array<RegionKind, 4> kRegionKinds;

}  // namespace field
