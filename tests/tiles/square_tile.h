#pragma once

#include "tiles/schema/map-blocks.pb.h"

// A made-up map of squares, any tile of it. City tiles (zoom 15) hold 8 × 8 blocks of 125 units, the coarser
// layers 2 × 2. In each city tile the westernmost square of the fourth row from the north belongs to the
// block west of it, in the tile next door. Borders are flagged west 1, east 2, south 1, north 2.
mapgeo::TileData SquareTile(int zoom, int x, int y);
