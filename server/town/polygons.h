#pragma once

#include <cmath>
#include <string>

#include "server/town/ground.h"
#include "tiles/schema/map-blocks.pb.h"

// Areas in the wire form of the map.
namespace town {

inline constexpr double kUnit = 500;  // metres in the map's unit of length, the side of a zoom-16 tile

// The least length that is seen on a tile of regions.
inline double DetailOf(int zoom) { return std::ldexp(kWorld, -zoom) / 600; }

void SetCoord(Place place, mapgeo::Coord& coord);
mapgeo::TileBlock MakeBlock(std::string id, std::string name, Vec anchor);
// Adds the part of an area that lies in the box, from its middle on.
void AddPolygons(const Rings& rings, const Box& box, mapgeo::TileBlock& block);
// Corners that an area only has where water was taken from it count as lying on a border of the tile, along
// which no line is drawn. `known`: its outlines before that; `centre`: of the tile.
void FlagShores(const Rings& known, Vec centre, mapgeo::TileBlock& block);
// Adds the block to the tile, unless nothing of it lies there.
void Keep(mapgeo::TileBlock&& block, mapgeo::TileData& tile);

}  // namespace town
