#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "devtools/painted_town/painted_town.h"
#include "field/blocks/city_block_renderers.h"
#include "field/look/ground_atlas.h"
#include "tiles/convert.h"

namespace devtools {

using namespace field;
using nlohmann::json;

namespace {

constexpr int kUnitZoom = 16;  // the unit of the shapes is a tile's width at this zoom
constexpr int kUnitPixels = 256;

std::string Html(const glm::vec3& colour) {
  const glm::ivec3 c(colour * 255.f + .5f);
  return fmt::format("#{:02x}{:02x}{:02x}", c.r, c.g, c.b);
}

// Converts vertices to a ring of [longitude, latitude].
json Ring(std::span<const tiles::PointAndFlag> vertices, const glm::ivec3& tile) {
  const double tiles = std::ldexp(1, kUnitZoom - tile.z);
  json ring = json::array();
  for (const auto& v : vertices) {
    const framework::Vector2d pixel{((tile.x + .5) * tiles + v.x) * kUnitPixels,
                                    ((tile.y + .5) * tiles - v.y) * kUnitPixels};
    const auto location = tiles::Convert::PixelCoord2Location(pixel, kUnitZoom);
    ring.push_back({location.longitude, location.latitude});
  }
  return ring;
}

}  // namespace

std::string ToGeoJson(const std::vector<PaintedTown::Piece>& pieces) {
  const auto fills = field::MeanColours(*field::DrawGroundAtlas(false));
  json features = json::array();
  for (const PaintedTown::Piece& piece : pieces) {
    const json look = {{"block", piece.shape->block_id},
                       {"fill", Html(fills.at(piece.pattern - 1))},
                       {"stroke", Html(CityBlockOutlineRenderer::GetOutlineColor(piece.pattern))}};
    for (const tiles::TilePolygon& polygon : piece.shape->polygons) {
      json rings = json::array();
      const std::span vertices(polygon.vertices);
      std::size_t from = 0;
      for (const int length : polygon.segments) {
        rings.push_back(Ring(vertices.subspan(from, length), piece.tile));
        from += length;
      }
      features.push_back({{"type", "Feature"},
                          {"properties", look},
                          {"geometry", {{"type", "Polygon"}, {"coordinates", std::move(rings)}}}});
    }
  }
  return json{{"type", "FeatureCollection"}, {"features", std::move(features)}}.dump();
}

}  // namespace devtools
