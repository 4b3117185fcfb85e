#include "tiles/decode_tile.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/wire_format_lite.h>
#include <spdlog/spdlog.h>

#include <cmath>
#include <limits>
#include <string>

#include "tiles/convert.h"
#include "tiles/schema/map-blocks.pb.h"

namespace tiles {
namespace {

using google::protobuf::internal::WireFormatLite;
using google::protobuf::io::CodedInputStream;

constexpr std::size_t kMaxTileBytes = 16 << 20;  // far more than a dense city tile, which has 300 KB

// The Plain functions convert wire messages to plain data. A missing point becomes NaN, which fails every
// check.

engine::GeoPoint Plain(bool present, const mapgeo::Coord& coord) {
  constexpr double missing = std::numeric_limits<double>::quiet_NaN();
  return present ? engine::GeoPoint{coord.lat(), coord.lng()} : engine::GeoPoint{missing, missing};
}

Point Plain(bool present, const mapgeo::Point& point) {
  constexpr float missing = std::numeric_limits<float>::quiet_NaN();
  return present ? Point{point.x(), point.y()} : Point{missing, missing};
}

TilePolygon Plain(const mapgeo::TilePolygon& wire) {
  TilePolygon polygon{{},
                      {wire.segments().begin(), wire.segments().end()},
                      {wire.indices().begin(), wire.indices().end()},
                      Plain(wire.has_min(), wire.min()),
                      Plain(wire.has_max(), wire.max())};
  polygon.vertices.reserve(wire.vertices_size());
  for (const mapgeo::PointAndFlag& v : wire.vertices()) {
    polygon.vertices.push_back({v.x(), v.y(), v.flag_x(), v.flag_y()});
  }
  return polygon;
}

TileBlock Plain(const mapgeo::TileBlock& wire) {
  TileBlock block{wire.block_id(),
                  {},
                  Plain(wire.has_representative_point(), wire.representative_point()),
                  {wire.neighbors().begin(), wire.neighbors().end()},
                  {},
                  wire.name(),
                  {wire.attributes().begin(), wire.attributes().end()},
                  wire.lv2_parent_block_id()};
  block.polygons.reserve(wire.polygons_size());
  for (const mapgeo::TilePolygon& polygon : wire.polygons()) block.polygons.push_back(Plain(polygon));
  block.links.reserve(wire.links_size());
  for (const mapgeo::BlockLink& link : wire.links()) {
    block.links.push_back(
        {link.block_id(), Plain(link.has_representative_point(), link.representative_point())});
  }
  return block;
}

Place Plain(const mapgeo::Place& wire) {
  return {wire.id(), wire.type_id(), wire.name(), Plain(wire.has_point(), wire.point()), wire.room()};
}

Spot Plain(const mapgeo::Spot& wire) {
  return {wire.spot_id(), wire.fixture_id(), Plain(wire.has_coord(), wire.coord()), wire.display_name()};
}

// The Fault functions return which rule of the format is broken, or null. `reach` is the greatest distance of
// a vertex from the tile's centre.

bool OnMap(const engine::GeoPoint& coord) {
  return std::abs(coord.latitude) <= Convert::kdLatitudeLimit && std::abs(coord.longitude) <= 180;
}

template <class P>
bool Within(const P& point, float reach) {
  return std::abs(point.x) <= reach && std::abs(point.y) <= reach;
}

const char* Fault(const TilePolygon& polygon, float reach) {
  for (const PointAndFlag& vertex : polygon.vertices) {
    if (!Within(vertex, reach)) return "vertex outside the tile";
  }
  if (!Within(polygon.min, reach) || !Within(polygon.max, reach)) return "no bounds";

  const std::size_t count = polygon.vertices.size();
  std::size_t start = 0;
  for (std::int32_t length : polygon.segments) {
    if (length <= 0 || length > static_cast<std::int64_t>(count - start)) return "wrong ring length";
    const PointAndFlag &first = polygon.vertices[start], &last = polygon.vertices[start + length - 1];
    if (first.x != last.x || first.y != last.y) return "open ring";
    start += length;
  }
  if (start != count) return "vertices without a ring";

  if (polygon.indices.size() % 3 != 0) return "unfinished triangle";
  for (std::int32_t index : polygon.indices) {
    if (index < 0 || static_cast<std::size_t>(index) >= count) return "wrong index";
  }
  return nullptr;
}

const char* Fault(const TileBlock& block, float reach) {
  if (block.block_id.empty()) return "no id";
  if (!OnMap(block.representative_point)) return "no representative point";
  for (const BlockLink& link : block.links) {
    if (!OnMap(link.representative_point)) return "link without a point";
  }
  for (const TilePolygon& polygon : block.polygons) {
    if (const char* fault = Fault(polygon, reach)) return fault;
  }
  return nullptr;
}

const char* Fault(const Place& place, float) { return OnMap(place.point) ? nullptr : "no point"; }
const char* Fault(const Spot& spot, float) { return OnMap(spot.coord) ? nullptr : "no point"; }

const std::string& Id(const TileBlock& block) { return block.block_id; }
const std::string& Id(const Place& place) { return place.id; }
const std::string& Id(const Spot& spot) { return spot.spot_id; }

// Reads the messages of a tile one by one, and uses the same objects for all of them. That takes half the
// time and a fraction of the memory of reading the whole tile, and one broken message doesn't spoil the
// others.
class TileReader {
 public:
  explicit TileReader(const glm::ivec3& tileCoord)
      : tileCoord_(tileCoord), reach_(std::ldexp(1.f, 16 - tileCoord.z)) {}  // reach_: one tile width

  std::shared_ptr<const TileData> Read(std::string_view bytes) {
    CodedInputStream in(reinterpret_cast<const std::uint8_t*>(bytes.data()), static_cast<int>(bytes.size()));
    auto tile = std::make_shared<TileData>();
    while (const std::uint32_t tag = in.ReadTag()) {
      const int field = WireFormatLite::GetTagFieldNumber(tag);
      const bool message = WireFormatLite::GetTagWireType(tag) == WireFormatLite::WIRETYPE_LENGTH_DELIMITED;
      bool read;
      if (message && field == mapgeo::TileData::kBlocksFieldNumber) {
        read = Take(in, block_, tile->blocks);
      } else if (message && field == mapgeo::TileData::kPlacesFieldNumber) {
        read = Take(in, place_, tile->places);
      } else if (message && field == mapgeo::TileData::kSpotsFieldNumber) {
        read = Take(in, spot_, tile->spots);
      } else {
        read = WireFormatLite::SkipField(&in, tag);
      }
      if (!read) return nullptr;
    }
    if (!in.ConsumedEntireMessage()) return nullptr;
    if (!dropped_.empty()) spdlog::warn("Tile {}: left out{}", CalcTileID(tileCoord_), dropped_);
    return tile;
  }

 private:
  // Reads one message. Returns false if it extends beyond the end of the tile.
  template <class Wire, class Record>
  bool Take(CodedInputStream& in, Wire& wire, std::vector<Record>& records) {
    std::uint32_t length = 0;
    const void* data = nullptr;
    int left = 0;
    if (!in.ReadVarint32(&length)) return false;
    in.GetDirectBufferPointerInline(&data, &left);
    if (length > static_cast<std::uint32_t>(left)) return false;
    if (wire.ParseFromArray(data, static_cast<int>(length))) {
      records.push_back(Plain(wire));
      if (const char* fault = Fault(records.back(), reach_)) {
        Drop(Id(records.back()), fault);
        records.pop_back();
      }
    } else {
      Drop("", "unreadable");
    }
    return in.Skip(static_cast<int>(length));
  }

  // Adds a record that was left out to the line for the log. The line is limited, as its beginning shows what
  // is wrong.
  void Drop(std::string_view id, const char* fault) {
    if (dropped_.size() < 500) dropped_ += fmt::format(" {:?} ({})", id.substr(0, 64), fault);
  }

  glm::ivec3 tileCoord_;
  float reach_;
  mapgeo::TileBlock block_;
  mapgeo::Place place_;
  mapgeo::Spot spot_;
  std::string dropped_;
};

}  // namespace

std::shared_ptr<const TileData> DecodeTile(std::string_view bytes, const glm::ivec3& tileCoord) {
  if (bytes.size() <= kMaxTileBytes) {
    if (auto tile = TileReader(tileCoord).Read(bytes)) return tile;
  }
  spdlog::warn("Tile {}: {} bytes that are no tile", CalcTileID(tileCoord), bytes.size());
  return nullptr;
}

}  // namespace tiles
