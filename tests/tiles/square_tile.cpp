#include "tests/tiles/square_tile.h"

#include <fmt/format.h>

#include <cmath>
#include <set>
#include <string>

#include "tiles/convert.h"

namespace {

using namespace tiles;

constexpr int kCityZoom = 15;

int SquaresAcross(int zoom) { return zoom == kCityZoom ? 8 : 2; }

// Squares are tiles of a higher zoom level, given as x, y and zoom. A block has the coordinates of its first
// square.
glm::ivec3 Move(const glm::ivec3& square, int x, int y) {
  return CalcTile(square.z, square.x + x, square.y + y);
}

glm::ivec3 BlockOf(const glm::ivec3& square) {
  const bool shared = square.z == kCityZoom + 3 && square.x % 8 == 0 && square.y % 8 == 3;
  return shared ? Move(square, -1, 0) : square;
}

std::string Id(const glm::ivec3& block) { return fmt::format("block-{}", CalcTileID(block)); }

void SetCentre(const glm::ivec3& square, mapgeo::Coord* coord) {
  const engine::GeoPoint centre =
      Convert::PixelCoord2Location({(square.x + .5) * 256, (square.y + .5) * 256}, square.z);
  coord->set_lat(centre.latitude);
  coord->set_lng(centre.longitude);
}

std::set<std::string> Neighbours(const glm::ivec3& block) {
  std::set<std::string> ids;
  for (const glm::ivec3& square : {block, Move(block, 1, 0)}) {
    if (BlockOf(square) != block) continue;
    for (const glm::ivec2 step : {glm::ivec2(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
      ids.insert(Id(BlockOf(Move(square, step.x, step.y))));
    }
  }
  ids.erase(Id(block));
  return ids;
}

// Adds the square in column i from the west and row j from the north.
void AddSquare(int zoom, int i, int j, mapgeo::TilePolygon& polygon) {
  const float half = std::ldexp(1.f, kCityZoom - zoom), side = 2 * half / SquaresAcross(zoom);
  const float west = -half + i * side, south = half - (j + 1) * side;
  for (const glm::ivec2 corner : {glm::ivec2(0, 0), {1, 0}, {1, 1}, {0, 1}, {0, 0}}) {
    const float x = west + corner.x * side, y = south + corner.y * side;
    mapgeo::PointAndFlag& vertex = *polygon.add_vertices();
    vertex.set_x(x);
    vertex.set_y(y);
    vertex.set_flag_x(x == -half ? 1 : x == half ? 2 : 0);
    vertex.set_flag_y(y == -half ? 1 : y == half ? 2 : 0);
  }
  polygon.add_segments(5);
  for (int index : {0, 3, 2, 0, 2, 1}) polygon.add_indices(index);
  polygon.mutable_min()->set_x(west);
  polygon.mutable_min()->set_y(south);
  polygon.mutable_max()->set_x(west + side);
  polygon.mutable_max()->set_y(south + side);
}

}  // namespace

mapgeo::TileData SquareTile(int zoom, int x, int y) {
  mapgeo::TileData tile;
  const int across = SquaresAcross(zoom), squareZoom = zoom + (across == 8 ? 3 : 1);
  for (int j = 0; j < across; ++j) {
    for (int i = 0; i < across; ++i) {
      const glm::ivec3 block = BlockOf({x * across + i, y * across + j, squareZoom});
      mapgeo::TileBlock& out = *tile.add_blocks();
      out.set_block_id(Id(block));
      out.set_name(fmt::format("Square|{}", Id(block)));
      SetCentre(block, out.mutable_representative_point());
      AddSquare(zoom, i, j, *out.add_polygons());
      if (zoom != kCityZoom) continue;
      for (const std::string& id : Neighbours(block)) out.add_neighbors(id);
      // The section around it is a square of zoom 14.
      out.set_lv2_parent_block_id(Id({block.x >> 4, block.y >> 4, 14}));
      if (i == 0 && j == 0) {
        const glm::ivec3 far = Move(block, 7, 7);
        out.add_links()->set_block_id(Id(far));
        SetCentre(far, out.mutable_links(0)->mutable_representative_point());
      }
    }
  }
  if (zoom == kCityZoom) {
    mapgeo::Place& place = *tile.add_places();
    place.set_id("place-" + CalcTileID(x, y, zoom));
    place.set_type_id(1);
    place.set_name("Square Park");
    SetCentre({x, y, zoom}, place.mutable_point());
    mapgeo::Spot& spot = *tile.add_spots();
    spot.set_spot_id("spot-" + CalcTileID(x, y, zoom));
    spot.set_fixture_id(1);
    spot.set_display_name("Square Fountain");
    SetCentre({x, y, zoom}, spot.mutable_coord());
  }
  return tile;
}
