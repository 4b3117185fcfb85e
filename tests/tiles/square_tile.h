#pragma once

#include "tiles/schema/map-blocks.pb.h"

// Returns a tile of an artificial map of squares. City tiles (zoom 15) have 8 × 8 blocks of 125 units,
// coarser layers have 2 × 2. In each city tile, the westernmost square of the fourth row from the north
// belongs to the block west of it, in the next tile. Borders have the flags 1 (west and south) and 2 (east
// and north).
mapgeo::TileData SquareTile(int zoom, int x, int y);
