#include "server/town/shapes_within.h"

#include <gmock/gmock.h>

#include "server/town/polygons.h"
#include "server/town/region.h"

namespace town {
namespace {

double AreaOf(const mapgeo::TileBlock& block) {  // returns square metres
  double twice = 0;
  for (const auto& polygon : block.polygons()) {
    for (int i = 0; i < polygon.indices_size(); i += 3) {
      const auto corner = [&](int at) {
        const auto& vertex = polygon.vertices(polygon.indices(i + at));
        return Vec{vertex.x(), vertex.y()};
      };
      twice -= Cross(corner(1) - corner(0), corner(2) - corner(0));  // negative: the corners are clockwise
    }
  }
  return twice / 2 * 500 * 500;
}

// Each part lies within its region. Together, the parts cover the region. In a municipality, they consist of
// whole sections, and only cover it approximately.
TEST(ShapesWithin, CoverTheRegionWithItsParts) {
  const struct {
    const char* region;
    int parts;
    double precision;
  } cases[] = {{"japan", 47, .01},
               {"p33", 30, .01},
               {"p25", 19, .02},  // a prefecture around a lake
               {"m33202", 340, .05},
               {"m13362", 1, .05}};  // a municipality without quarters
  for (const auto& [id, parts, precision] : cases) {
    SCOPED_TRACE(id);
    const auto shapes = ShapesWithin(id);
    ASSERT_TRUE(shapes);
    EXPECT_EQ(shapes->blocks_size(), parts);
    double area = 0;
    for (const auto& block : shapes->blocks()) {
      area += AreaOf(block);
      const RegionFacts part = FindRegion(block.block_id()).value();
      EXPECT_EQ((part.level == 2 ? RegionsAround(part.number) : RegionsFrom(part.number))[1].id, id);
    }
    const double whole = Japan().Find(FindRegion(id)->number).area;
    EXPECT_NEAR(area, whole, precision * whole);
  }
  for (const char* id : {"q7", "m1", "", "../japan"}) EXPECT_FALSE(ShapesWithin(id)) << id;
}

// Quarters whose names differ only in a number share one name from a distance.
TEST(ShapesWithin, NameTheQuartersWhereTheyLie) {
  std::map<std::string, int> named;
  const auto shapes = ShapesWithin("m33202", &Text::en);
  for (const auto& block : shapes->blocks()) {
    ++named[block.name()];
    const auto& point = block.representative_point();
    const Cell cell = CellAt(FromPlace({point.lat(), point.lng()}));
    EXPECT_EQ("q" + std::to_string(QuarterAt(cell.column, cell.row).value()), block.block_id());
  }
  EXPECT_EQ(named["Honmachi"], 1);
  EXPECT_GT(named["Yobimatsu"], 1);
}

// Streets are drawn along the borders between quarters, but not along the shore.
TEST(ShapesWithin, TellShoresFromStreets) {
  constexpr double kBeside = 3;  // metres from a border
  const Vec middle = Japan().Find(FindRegion("m33202")->number).middle;
  int streets = 0, shores = 0;
  const auto shapes = ShapesWithin("m33202");
  for (const auto& block : shapes->blocks()) {
    for (const auto& polygon : block.polygons()) {
      for (int i = 1; i < polygon.vertices_size(); ++i) {
        const auto &from = polygon.vertices(i - 1), &to = polygon.vertices(i);
        const Vec a{from.x() * kUnit, from.y() * kUnit}, b{to.x() * kUnit, to.y() * kUnit};
        const Vec aside = Vec{b.y - a.y, a.x - b.x} * (kBeside / std::max(1., glm::length(b - a)));
        const Vec half = middle + (a + b) * .5;
        const double column = ToGrid(half).x;
        const bool isBank =
            WayOfColumn(int(std::round(column))) == Way::River && std::abs(column - std::round(column)) < .15;
        const bool isInland = !isBank && Japan().IsLand(half + aside) && Japan().IsLand(half - aside);
        const bool isStreet = (from.flag_x() & to.flag_x()) == 0;
        (isStreet ? streets : shores) += 1;
        EXPECT_EQ(isStreet, isInland) << half.x << " " << half.y;
      }
    }
  }
  EXPECT_GT(streets, 1000);
  EXPECT_GT(shores, 100);
}

}  // namespace
}  // namespace town
