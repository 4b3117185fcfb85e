#include "server/town/polygons.h"

#include <algorithm>
#include <set>
#include <utility>

namespace town {

namespace {

// Converts the ring to the tile's coordinates, and merges points that are equal after rounding.
Ring ToUnits(const Ring& ring, Vec centre) {
  Ring result;
  for (Vec p : ring) {
    // Points on a side of the tile are exact, because both terms of the difference are multiples of half a
    // side.
    const Vec point = glm::vec2((p - centre) / kUnit);
    if (result.empty() || point != result.back()) result.push_back(point);
  }
  if (result.size() > 1 && result.back() == result.front()) result.pop_back();
  return result;
}

}  // namespace

void SetCoord(Place place, mapgeo::Coord& coord) {
  coord.set_lng(place.lng);
  coord.set_lat(place.lat);
}

void AddPolygons(const Rings& rings, const Box& box, mapgeo::TileBlock& block) {
  const Vec centre = (box.low + box.high) * 0.5;
  const double half = (box.high.x - box.low.x) / 2 / kUnit;
  Rings local;
  for (const Ring& ring : Clip(rings, box)) {
    local.push_back(ToUnits(ring, centre));
    if (local.back().size() < 3) local.pop_back();
  }
  for (const Rings& part : PartsOf(local)) {
    const std::vector<int> indices = Triangulate(part);
    if (indices.empty()) continue;
    mapgeo::TilePolygon& polygon = *block.add_polygons();
    int end = 0;  // vertices without the closing points of rings
    std::vector<int> closed;
    for (const Ring& ring : part) {
      for (size_t i = 0; i <= ring.size(); ++i) {
        const Vec point = ring[i % ring.size()];
        mapgeo::PointAndFlag& vertex = *polygon.add_vertices();
        vertex.set_x(float(point.x));
        vertex.set_y(float(point.y));
        vertex.set_flag_x(point.x == -half ? 1 : point.x == half ? 2 : 0);
        vertex.set_flag_y(point.y == -half ? 1 : point.y == half ? 2 : 0);
      }
      polygon.add_segments(int(ring.size()) + 1);
      closed.push_back(end += int(ring.size()));
    }
    for (int index : indices)
      polygon.add_indices(index + int(std::ranges::upper_bound(closed, index) - closed.begin()));
    const Box bounds = BoundsOf(part[0]);
    polygon.mutable_min()->set_x(float(bounds.low.x));
    polygon.mutable_min()->set_y(float(bounds.low.y));
    polygon.mutable_max()->set_x(float(bounds.high.x));
    polygon.mutable_max()->set_y(float(bounds.high.y));
  }
}

mapgeo::TileBlock MakeBlock(std::string id, std::string name, Vec anchor) {
  mapgeo::TileBlock block;
  block.set_block_id(std::move(id));
  block.set_name(std::move(name));
  SetCoord(ToPlace(anchor), *block.mutable_representative_point());
  return block;
}

void FlagShores(const Rings& known, Vec centre, mapgeo::TileBlock& block) {
  constexpr int kShore = 4;  // flag for a shore; lower bits mark the sides of the tile
  std::set<std::pair<float, float>> corners;
  for (const Ring& ring : known) {
    for (const Vec& p : ring)
      corners.emplace(float((p.x - centre.x) / kUnit), float((p.y - centre.y) / kUnit));
  }
  for (auto& polygon : *block.mutable_polygons()) {
    for (auto& vertex : *polygon.mutable_vertices()) {
      if (corners.contains({vertex.x(), vertex.y()})) continue;
      vertex.set_flag_x(vertex.flag_x() | kShore);
      vertex.set_flag_y(vertex.flag_y() | kShore);  // both axes, for shores that meet a side of the tile
    }
  }
}

void Keep(mapgeo::TileBlock&& block, mapgeo::TileData& tile) {
  if (block.polygons_size() > 0) *tile.add_blocks() = std::move(block);
}

}  // namespace town
