#include "tiles/decode_tile.h"

#include <gmock/gmock.h>
#include <spdlog/sinks/ringbuffer_sink.h>
#include <spdlog/spdlog.h>

#include <functional>
#include <limits>

#include "tests/tiles/square_tile.h"

namespace {

using namespace tiles;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr glm::ivec3 kTile{28884, 12603, 15};

struct DecodeTileTest : testing::Test {
  DecodeTileTest() { spdlog::default_logger()->sinks().push_back(log); }
  ~DecodeTileTest() { spdlog::default_logger()->sinks().pop_back(); }

  std::shared_ptr<spdlog::sinks::ringbuffer_sink_mt> log =
      std::make_shared<spdlog::sinks::ringbuffer_sink_mt>(64);
  mapgeo::TileData wire = SquareTile(kTile.z, kTile.x, kTile.y);
};

TEST_F(DecodeTileTest, KeepsWhatTheMapReads) {
  const auto tile = DecodeTile(wire.SerializeAsString(), kTile);
  ASSERT_TRUE(tile);
  ASSERT_EQ(tile->blocks.size(), 64u);
  const TileBlock& block = tile->blocks[0];
  const mapgeo::TileBlock& sent = wire.blocks(0);
  EXPECT_EQ(block.block_id, sent.block_id());
  EXPECT_EQ(block.name, sent.name());
  EXPECT_EQ(block.lv2_parent_block_id, sent.lv2_parent_block_id());
  EXPECT_EQ(block.representative_point.latitude, sent.representative_point().lat());
  EXPECT_THAT(block.neighbors, testing::ElementsAreArray(sent.neighbors()));
  ASSERT_EQ(block.links.size(), 1u);
  EXPECT_EQ(block.links[0].representative_point.longitude, sent.links(0).representative_point().lng());
  const TilePolygon& polygon = block.polygons.at(0);
  EXPECT_THAT(polygon.segments, ElementsAre(5));
  EXPECT_THAT(polygon.indices, ElementsAre(0, 3, 2, 0, 2, 1));
  EXPECT_EQ(polygon.vertices.at(3).y, 1);
  EXPECT_EQ(polygon.vertices.at(3).flag_y, 2);
  EXPECT_EQ(polygon.min.x, -1);
  EXPECT_EQ(polygon.max.y, 1);
  EXPECT_EQ(tile->places.at(0).name, "Square Park");
  EXPECT_EQ(tile->spots.at(0).display_name, "Square Fountain");
  EXPECT_THAT(log->last_formatted(), testing::IsEmpty());
}

TEST_F(DecodeTileTest, ABlockAcrossTilesDiffersInItsPolygonsOnly) {
  const glm::ivec3 east = kTile + glm::ivec3(1, 0, 0);
  const auto here = DecodeTile(wire.SerializeAsString(), kTile);
  const auto there = DecodeTile(SquareTile(east.z, east.x, east.y).SerializeAsString(), east);
  int shared = 0;
  for (const TileBlock& a : here->blocks) {
    for (const TileBlock& b : there->blocks) {
      if (a.block_id != b.block_id) continue;
      ++shared;
      EXPECT_EQ(a.representative_point, b.representative_point);
      EXPECT_EQ(a.neighbors, b.neighbors);
      EXPECT_EQ(a.lv2_parent_block_id, b.lv2_parent_block_id);
      EXPECT_EQ(a.polygons.at(0).max.x, -b.polygons.at(0).min.x);
    }
  }
  EXPECT_EQ(shared, 1);
}

TEST_F(DecodeTileTest, LeavesOutABrokenBlockAndLogsItOnce) {
  constexpr float nan = std::numeric_limits<float>::quiet_NaN(),
                  infinity = std::numeric_limits<float>::infinity();
  const struct {
    const char* what;
    std::function<void(mapgeo::TileBlock&, mapgeo::TilePolygon&)> damage;
  } cases[] = {
      {"index beyond the vertices", [](auto&, auto& p) { p.set_indices(4, 5); }},
      {"negative index", [](auto&, auto& p) { p.set_indices(0, -1); }},
      {"unfinished triangle", [](auto&, auto& p) { p.add_indices(0); }},
      {"ring longer than the vertices", [](auto&, auto& p) { p.set_segments(0, 6); }},
      {"ring of endless length", [](auto&, auto& p) { p.add_segments(std::numeric_limits<int>::max()); }},
      {"ring of negative length", [](auto&, auto& p) { p.set_segments(0, 10), p.add_segments(-5); }},
      {"vertices without a ring", [](auto&, auto& p) { p.clear_segments(); }},
      {"open ring", [](auto&, auto& p) { p.mutable_vertices(4)->set_x(.1f); }},
      {"vertex that is no number", [=](auto&, auto& p) { p.mutable_vertices(1)->set_y(nan); }},
      {"endless vertex", [=](auto&, auto& p) { p.mutable_vertices(1)->set_x(infinity); }},
      {"vertex far outside the tile", [](auto&, auto& p) { p.mutable_vertices(1)->set_x(40); }},
      {"no smallest point", [](auto&, auto& p) { p.clear_min(); }},
      {"endless largest point", [=](auto&, auto& p) { p.mutable_max()->set_y(infinity); }},
      {"no representative point", [](auto& b, auto&) { b.clear_representative_point(); }},
      {"place off the map", [](auto& b, auto&) { b.mutable_representative_point()->set_lat(90); }},
      {"place that is no number", [=](auto& b, auto&) { b.mutable_representative_point()->set_lng(nan); }},
      {"link without a point", [](auto& b, auto&) { b.add_links()->set_block_id("x"); }},
      {"no id", [](auto& b, auto&) { b.clear_block_id(); }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    mapgeo::TileData damaged = wire;
    mapgeo::TileBlock& block = *damaged.mutable_blocks(7);
    c.damage(block, *block.mutable_polygons(0));
    const std::size_t lines = log->last_formatted().size();
    const auto tile = DecodeTile(damaged.SerializeAsString(), kTile);
    ASSERT_TRUE(tile);
    EXPECT_EQ(tile->blocks.size(), 63u);
    EXPECT_EQ(tile->blocks.at(7).block_id, wire.blocks(8).block_id());
    ASSERT_EQ(log->last_formatted().size(), lines + 1);
    EXPECT_THAT(log->last_formatted().back(),
                AllOf(HasSubstr("15-28884-12603"), HasSubstr(block.block_id())));
  }
}

TEST_F(DecodeTileTest, LeavesOutPlacesAndSpotsWithoutAPoint) {
  wire.add_places()->set_id("nowhere");
  wire.add_spots()->set_spot_id("nowhere");
  const auto tile = DecodeTile(wire.SerializeAsString(), kTile);
  EXPECT_EQ(tile->places.size(), 1u);
  EXPECT_EQ(tile->spots.size(), 1u);
}

TEST_F(DecodeTileTest, OneUnreadableBlockDoesNotSpoilTheTile) {
  std::string bytes = wire.SerializeAsString();
  const std::size_t id = bytes.find(wire.blocks(3).block_id(), bytes.find(wire.blocks(2).name()));
  bytes[id] = '\xff';  // not valid text
  EXPECT_EQ(DecodeTile(bytes, kTile)->blocks.size(), 63u);
}

TEST_F(DecodeTileTest, RefusesWhatIsNoTile) {
  const std::string bytes = wire.SerializeAsString();
  EXPECT_FALSE(DecodeTile(std::string_view(bytes).substr(0, bytes.size() - 1), kTile));
  EXPECT_FALSE(DecodeTile("<html>not found</html>", kTile));
  EXPECT_FALSE(DecodeTile(std::string(17 << 20, '\0'), kTile));
  EXPECT_TRUE(DecodeTile("", kTile));  // an empty tile is valid
}

}  // namespace
