#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"

// The vector tiles of the map as the client keeps them: the records of map-blocks.proto as plain data,
// checked when they are decoded and never changed afterwards.
namespace tiles {

// A point relative to the tile's centre: x to the east, y to the north, in widths of a zoom-16 tile.
struct Point {
  float x, y;
};

struct PointAndFlag {
  float x, y;
  // The border of the tile on which the vertex lies, or 0. Opposite borders share no bit.
  std::int32_t flag_x, flag_y;
};

struct TilePolygon {
  std::vector<PointAndFlag> vertices;  // ring after ring, each closed: its last vertex repeats its first
  std::vector<std::int32_t> segments;  // number of vertices in each ring
  std::vector<std::int32_t> indices;   // triangles, clockwise seen from above
  Point min, max;
};

struct BlockLink {
  std::string block_id;
  engine::GeoPoint representative_point;
};

// A block clipped to its tile. Everything except the polygons is the same in every tile that the block
// touches.
struct TileBlock {
  std::string block_id;
  std::vector<TilePolygon> polygons;
  engine::GeoPoint representative_point;
  std::vector<std::string> neighbors;
  std::vector<BlockLink> links;
  std::string name;
  std::vector<std::int32_t> attributes;
  std::string lv2_parent_block_id;
};

struct Place {
  std::string id;
  std::int32_t type_id;
  std::string name;
  engine::GeoPoint point;
  // For water: how far its name may extend to the left and right, in world units. Up and down, the limit is a
  // quarter of that.
  float room = 0;
};

struct Spot {
  std::string spot_id;
  std::int32_t fixture_id;
  engine::GeoPoint coord;
  std::string display_name;
};

struct TileData {
  std::vector<TileBlock> blocks;
  std::vector<Place> places;
  std::vector<Spot> spots;
};

}  // namespace tiles
