#pragma once

#include <cmath>
#include <string>

#include "server/town/ground.h"
#include "tiles/schema/map-blocks.pb.h"

// Converts areas to the wire format of the map.
namespace town {

inline constexpr double kUnit = 500;  // metres in the map's unit of length: the side of a zoom-16 tile

// Returns the smallest length that is visible on a region tile of this zoom level.
inline double DetailOf(int zoom) { return std::ldexp(kWorld, -zoom) / 600; }

void SetCoord(Place place, mapgeo::Coord& coord);
mapgeo::TileBlock MakeBlock(std::string id, std::string name, Vec anchor);
// Adds the part of an area that lies in the box, relative to its middle.
void AddPolygons(const Rings& rings, const Box& box, mapgeo::TileBlock& block);
// Flags corners that exist only because water was cut from the area. They count as corners on the border of
// the tile, along which no line is drawn. `known`: the outlines before the cut; `centre`: of the tile.
void FlagShores(const Rings& known, Vec centre, mapgeo::TileBlock& block);
// Adds the block to the tile if it isn't empty.
void Keep(mapgeo::TileBlock&& block, mapgeo::TileData& tile);

}  // namespace town
