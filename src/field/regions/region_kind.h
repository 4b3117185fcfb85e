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
  const MapColours& colours;
  float lineWidth;       // of the strips that its borders are drawn on, in units of the world
  float borderWidth;     // as they are seen, in pixels
  float relief;          // how strongly mountains are shaded; 0: not at all
  int idsInOneRequest;   // for percentages
  int tileShareOfLimit;  // an id travels with at most the number of its tile's blocks divided by this; 0: any
  bool drawsEdgesEarlier;  // over the flat city blocks
  bool hasPlaces;          // shows where in it something is painted
  bool opensOnVisit;       // its label tells the percentage once the player has been there or has tapped it
};

// From the finest to the coarsest.
extern const std::array<RegionKind, 4> kRegionKinds;

}  // namespace field
