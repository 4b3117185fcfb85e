#include "server/town/town.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <future>
#include <map>
#include <set>

#include "engine/render/picture.h"
#include "server/town/region.h"
#include "server/town/seas.h"
#include "server/town/towns.h"
#include "tiles/open_water.h"

using town::Ring;
using town::Town;
using town::Vec;

namespace {

struct TileAt {
  int zoom, x, y;
};

// A tile in Tokyo, and one around it on each coarser layer.
constexpr TileAt kLayers[] = {
    {15, 29102, 12903}, {13, 7275, 3225}, {10, 909, 403}, {8, 227, 100}, {6, 56, 25}};
constexpr TileAt kTownInATown{10, 905, 404}, kLakeShore{10, 898, 404};

double ShareOfLand(const TileAt& at) {
  const town::Box box = town::TileBox(at.zoom, at.x, at.y);
  town::Rings land =
      town::Japan().WithoutWater({{box.low, {box.high.x, box.low.y}, box.high, {box.low.x, box.high.y}}});
  if (at.zoom >= 10) land = town::WithoutRivers(land, box);
  double area = 0;
  for (const Ring& ring : land) area += town::AreaOf(ring);
  return area / std::pow(box.high.x - box.low.x, 2);
}

double HalfWidth(int zoom) { return std::ldexp(1.0, 15 - zoom); }

Ring PointsOf(const mapgeo::TilePolygon& polygon) {
  Ring points;
  for (const auto& v : polygon.vertices()) points.push_back({v.x(), v.y()});
  return points;
}

// Returns the points at which each block touches a border of the tile, as positions along this border.
std::map<std::string, std::multiset<float>> Border(const mapgeo::TileData& tile, bool vertical, int flag) {
  std::map<std::string, std::multiset<float>> border;
  for (const auto& block : tile.blocks()) {
    for (const auto& polygon : block.polygons()) {
      int end = 0;  // index after the current ring, whose last point equals its first
      for (int i = 0, ring = -1; i < polygon.vertices_size(); ++i) {
        if (i == end) end += polygon.segments(++ring);
        if (i + 1 == end) continue;
        const auto& v = polygon.vertices(i);
        if ((vertical ? v.flag_x() : v.flag_y()) & flag)
          border[block.block_id()].insert(vertical ? v.y() : v.x());
      }
    }
  }
  return border;
}

std::string Unclipped(mapgeo::TileBlock block) {
  block.clear_polygons();
  return block.SerializeAsString();
}

// Returns a picture of the nearest layer.
auto Draw(int x, int y) {
  const std::string png = Town().Picture(17, x, y);
  return engine::DecodePicture({reinterpret_cast<const std::uint8_t*>(png.data()), png.size()}, "map");
}

}  // namespace

TEST(Town, PolygonsAreWellFormedOnEveryLayer) {
  Town town;
  int holes = 0;
  std::vector<TileAt> tiles(std::begin(kLayers), std::end(kLayers));
  tiles.insert(tiles.end(), {kTownInATown, kLakeShore});
  for (const TileAt& at : tiles) {
    for (int dx = 0; dx < (at.zoom > 10 ? 3 : 1); ++dx) {  // the neighbours include tiles by the sea
      const auto tile = town.Tile(at.zoom, at.x + dx, at.y + dx);
      ASSERT_TRUE(tile);
      ASSERT_GT(tile->blocks_size(), 0);
      const double half = HalfWidth(at.zoom);
      double covered = 0;
      for (const auto& block : tile->blocks()) {
        SCOPED_TRACE(block.block_id() + " in a tile of zoom " + std::to_string(at.zoom));
        for (const auto& polygon : block.polygons()) {
          const Ring points = PointsOf(polygon);
          double area = 0;
          auto from = points.begin();
          for (const int length : polygon.segments()) {
            ASSERT_LE(length, points.end() - from);
            const Ring ring(from, from + length);
            EXPECT_EQ(ring.front(), ring.back());
            EXPECT_EQ(town::AreaOf(ring) > 0, from == points.begin())
                << "the outline, then holes the other way round";
            area += town::AreaOf(ring);
            from += length;
          }
          EXPECT_EQ(from, points.end());
          holes += polygon.segments_size() - 1;

          double triangles = 0;
          for (int i = 0; i < polygon.indices_size(); i += 3) {
            const double area =
                town::AreaOf({points.at(polygon.indices(i)), points.at(polygon.indices(i + 1)),
                              points.at(polygon.indices(i + 2))});
            ASSERT_LT(area, 0) << "clockwise";
            triangles -= area;
          }
          EXPECT_NEAR(triangles, area, 1e-9 + area * 1e-6) << "the triangles fill it once";
          covered += area;

          for (const auto& v : polygon.vertices()) {
            ASSERT_LE(std::max(std::abs(v.x()), std::abs(v.y())), half);
            ASSERT_EQ(v.flag_x() & 3, v.x() == -half ? 1 : v.x() == half ? 2 : 0);
            ASSERT_EQ(v.flag_y() & 3, v.y() == -half ? 1 : v.y() == half ? 2 : 0);
            ASSERT_EQ(v.flag_x() & 4, v.flag_y() & 4) << "a shore, also where it leaves the tile";
            ASSERT_TRUE(v.x() >= polygon.min().x() && v.x() <= polygon.max().x());
            ASSERT_TRUE(v.y() >= polygon.min().y() && v.y() <= polygon.max().y());
          }
        }
      }
      const double share = covered / (4 * half * half);
      if (at.zoom == 15) {
        EXPECT_GT(share, 0.6) << "blocks";
        EXPECT_LT(share, 0.95) << "and streets";
      } else {
        const double land = ShareOfLand({at.zoom, at.x + dx, at.y + dx});
        EXPECT_NEAR(share, land, at.zoom > 10 ? 1e-4 : 5e-3) << "regions cover the land once";
      }
    }
  }
  EXPECT_GT(holes, 0);
}

TEST(Town, BlocksJoinExactlyAcrossTileBorders) {
  Town town;
  for (const TileAt& at : kLayers) {
    SCOPED_TRACE(at.zoom);
    const auto here = town.Tile(at.zoom, at.x, at.y), east = town.Tile(at.zoom, at.x + 1, at.y),
               south = town.Tile(at.zoom, at.x, at.y + 1);
    const auto shared = Border(*here, true, 2);
    EXPECT_FALSE(shared.empty());
    EXPECT_EQ(shared, Border(*east, true, 1));
    EXPECT_EQ(Border(*here, false, 1), Border(*south, false, 2));

    std::map<std::string, std::string> seen;
    for (const auto& block : here->blocks()) seen[block.block_id()] = Unclipped(block);
    int both = 0;
    for (const auto& block : east->blocks()) {
      if (const auto found = seen.find(block.block_id()); found != seen.end()) {
        ++both;
        EXPECT_EQ(found->second, Unclipped(block)) << "the same in both tiles but for the polygons";
      }
    }
    EXPECT_GT(both, 0);
  }
}

TEST(Town, ParentsAndNeighboursHoldTogether) {
  Town town;
  const auto city = town.Tile(15, 29102, 12903);
  std::map<std::string, const mapgeo::TileBlock*> blocks;
  for (const auto& block : city->blocks()) blocks[block.block_id()] = &block;
  std::map<std::string, const mapgeo::TileBlock*> sections;
  const auto sectionTile = town.Tile(13, 29102 >> 2, 12903 >> 2);
  for (const auto& section : sectionTile->blocks()) sections[section.block_id()] = &section;

  size_t neighbors = 0;
  for (const auto& [id, block] : blocks) {
    SCOPED_TRACE(id);
    EXPECT_EQ(id.find_first_not_of("0123456789-"), std::string::npos) << "ids travel in queries as they are";
    const auto section = sections.find(block->lv2_parent_block_id());
    ASSERT_NE(section, sections.end());
    EXPECT_EQ(section->second->lv3_parent_block_id(), block->lv3_parent_block_id());
    EXPECT_THAT(block->name(), testing::StartsWith(section->second->name() + "|"));
    for (const std::string& other : block->neighbors()) {
      EXPECT_NE(other, id);
      if (const auto found = blocks.find(other); found != blocks.end()) {
        EXPECT_THAT(found->second->neighbors(), testing::Contains(id));
      }
    }
    neighbors += block->neighbors_size();

    const auto facts = town.FindBlock(id);
    ASSERT_TRUE(facts);
    const auto regions = town::RegionsAround(facts->quarter);
    EXPECT_EQ(regions[0].id, block->lv2_parent_block_id());
    EXPECT_EQ(regions[3].id, block->lv5_parent_block_id());
  }
  EXPECT_GT(neighbors, 3 * blocks.size());
  EXPECT_LT(neighbors, 10 * blocks.size());
  for (const char* bad :
       {"", "-", "1-2", "a-b-c", "65000-44000-9999", "065000-44000-0", "1-2--3", "99999999999-1-1"}) {
    EXPECT_FALSE(town.FindBlock(bad)) << bad;
  }
}

TEST(Town, AnchorsLieInTheirBlocks) {
  Town town;
  for (const TileAt& at : kLayers) {
    const town::Box box = town::TileBox(at.zoom, at.x, at.y);
    const Vec centre = (box.low + box.high) * 0.5;
    int tested = 0;
    const auto tile = town.Tile(at.zoom, at.x, at.y);
    for (const auto& block : tile->blocks()) {
      const auto& coord = block.representative_point();
      const Vec anchor = (town::FromPlace({coord.lat(), coord.lng()}) - centre) * (1 / 500.0);
      if (std::max(std::abs(anchor.x), std::abs(anchor.y)) >= HalfWidth(at.zoom))
        continue;  // skips blocks whose anchor lies in another tile
      ++tested;
      bool inside = false;
      for (const auto& polygon : block.polygons()) inside |= town::Contains(PointsOf(polygon), anchor);
      EXPECT_TRUE(inside) << block.block_id();
    }
    EXPECT_GT(tested + (at.zoom == 6), 0);
  }
}

TEST(Town, IsTheSameEveryTimeAndEndsBeyondJapan) {
  Town one, other;
  other.Tile(15, 29000, 12900);  // an earlier request must not change later tiles
  for (const TileAt& at : kLayers) {
    EXPECT_EQ(one.Tile(at.zoom, at.x, at.y)->SerializeAsString(),
              other.Tile(at.zoom, at.x, at.y)->SerializeAsString());
  }
  EXPECT_FALSE(one.Tile(15, 16000, 10000));
  EXPECT_FALSE(one.Tile(15, -1, 12903));
  EXPECT_FALSE(one.Tile(14, 14551, 6451)) << "no layer has this zoom";
}

TEST(Town, HasSomethingToSeeAroundEveryCorner) {
  Town town;
  std::map<std::pair<std::string, int>, std::vector<std::string>> names;  // spot names by section and look
  for (const town::SpotFacts& spot : town.SpotsNear({35.68, 139.76}, 400)) {
    EXPECT_EQ(town.FindSpot(spot.id)->name.en, spot.name.en);
    EXPECT_TRUE(std::ranges::all_of(spot.name.en.substr(0, 1), isalpha)) << spot.name.en;
    names[{spot.id.substr(0, spot.id.rfind('-')), spot.fixture}].push_back(spot.name.ja);
  }
  std::map<int, size_t> most;  // for each look: the most different names in a section
  for (const auto& [place, all] : names)
    most[place.second] = std::max(most[place.second], std::set(all.begin(), all.end()).size());
  for (const auto& [place, all] : names)
    EXPECT_EQ(std::set(all.begin(), all.end()).size(), std::min(all.size(), most[place.second])) << all[0];
  int far = 0;
  for (int i = 0; i < 400; ++i) {
    const town::Place place{35.68 + i % 20 * .001, 139.76 + i / 20 * .001};
    const Vec way = town::FromPlace(town.SpotsNear(place, 1).at(0).point) - town::FromPlace(place);
    far += glm::length(way) > 250;
  }
  EXPECT_LT(far, 20);
}

TEST(Town, SpotsNearbyHaveNamesOfTheirOwn) {
  constexpr double kNear = 1400;  // metres
  Town town;
  for (const town::Place place : {town::Place{35.68, 139.76}, {34.5966, 133.7725}, {36.2, 138}}) {
    std::multimap<std::string, Vec> named;
    for (const town::SpotFacts& spot : town.SpotsNear(place, 400)) {
      const Vec at = town::FromPlace(spot.point);
      for (const std::string& name : {spot.name.ja, spot.name.en}) {
        const auto [first, last] = named.equal_range(name);
        for (auto other = first; other != last; ++other)
          EXPECT_GT(glm::length(other->second - at), kNear) << name;
        named.emplace(name, at);
      }
    }
  }
}

TEST(Town, RegionsHaveTheirRealNamesOnce) {
  Town town;
  const auto names = [&](int zoom, town::Place place, town::Language language) {
    const Vec ground = town::FromPlace(place);
    const double side = std::ldexp(town::kWorld, -zoom);
    const auto tile = town.Tile(zoom, int(ground.x / side), int((town::kWorld - ground.y) / side), language);
    std::multiset<std::string> names;
    for (const auto& block : tile->blocks()) names.insert(block.name());
    return names;
  };
  const town::Place start{34.5966, 133.7725}, bay{35.62, 139.77}, island{24.467, 123.003},
      north{43.06, 141.35}, south{26.21, 127.68};
  const struct {
    int zoom;
    town::Place place;
    const char *ja, *en;
  } cases[] = {
      {13, start, "日本|岡山県|倉敷市|本町", "Japan|Okayama|Kurashiki|Honmachi"},
      {10, start, "日本|岡山県|倉敷市", "Japan|Okayama|Kurashiki"},
      {8, start, "日本|岡山県", "Japan|Okayama"},
      {6, start, "日本", "Japan"},
      {10, bay, "日本|千葉県|浦安市", "Japan|Chiba|Urayasu"},
      {13, island, "日本|沖縄県|与那国町|与那国", "Japan|Okinawa|Yonaguni|Yonaguni"},
      {8, north, "日本|北海道", "Japan|Hokkaido"},
      {10, south, "日本|沖縄県|那覇市", "Japan|Okinawa|Naha"},
  };
  for (const auto& [zoom, place, ja, en] : cases) {
    EXPECT_EQ(names(zoom, place, &town::Text::ja).count(ja), 1) << ja;
    EXPECT_EQ(names(zoom, place, &town::Text::en).count(en), 1) << en;
  }
  for (const std::string& name : names(13, start, &town::Text::ja))
    EXPECT_EQ(names(13, start, &town::Text::ja).count(name), 1) << name;
}

TEST(Town, BlocksEndAtTheShore) {
  Town town;
  int triangles = 0;
  for (const TileAt& at :
       {TileAt{15, 29106, 12907}, TileAt{15, 28463, 13082}}) {  // Tokyo Bay and a small island
    const town::Box box = town::TileBox(at.zoom, at.x, at.y);
    const auto tile = town.Tile(at.zoom, at.x, at.y);
    ASSERT_GT(tile->blocks_size(), 10);
    for (const auto& block : tile->blocks()) {
      for (const auto& polygon : block.polygons()) {
        const Ring points = PointsOf(polygon);
        for (int i = 0; i < polygon.indices_size(); i += 3, ++triangles) {
          const Vec middle =
              points[polygon.indices(i)] + points[polygon.indices(i + 1)] + points[polygon.indices(i + 2)];
          EXPECT_TRUE(town::Japan().IsLand((box.low + box.high) * .5 + middle * (500. / 3)))
              << block.block_id();
        }
      }
    }
  }
  EXPECT_GT(triangles, 200);
}

TEST(Town, BlocksEndAtTheRiver) {
  Town town;
  town::Cell cell = town::CellAt(town::FromPlace({35.6812, 139.7671}));
  while (town::WayOfColumn(cell.column) != town::Way::River) ++cell.column;
  constexpr int kRows = 20;
  Ring river;
  for (int row = -1; row <= kRows; ++row) town::AddRoad(cell.column, cell.row + row, 0, 1, river);
  const auto fromRiver = [&](Vec place) {
    double least = INFINITY;
    for (size_t i = 0; i + 1 < river.size(); ++i) {
      const Vec way = river[i + 1] - river[i];
      const double share = std::clamp(glm::dot(place - river[i], way) / glm::dot(way, way), 0., 1.);
      least = std::min(least, glm::distance(place, river[i] + way * share));
    }
    return least;
  };
  int atTheBank = 0;
  for (int row = 0; row < kRows; ++row) {
    for (const int side : {-1, 0}) {
      for (const town::Block& block : town.SectionAt(cell.column + side, cell.row + row)->blocks) {
        const double nearest = fromRiver(*std::ranges::min_element(block.lot, {}, fromRiver));
        EXPECT_GT(nearest, town::HalfWidth(town::Way::River) - 3)
            << town::BlockId({cell.column + side, cell.row + row, block.number});
        atTheBank += nearest < town::HalfWidth(town::Way::River) + 3;
      }
    }
  }
  EXPECT_GT(atTheBank, 2 * kRows);
}

TEST(Town, NothingStandsInTheWater) {
  Town town;
  int stations = 0, ports = 0;
  for (const auto& port : town::Japan().PortsIn({town::FromPlace({33, 129}), town::FromPlace({34.5, 132})})) {
    const double side = std::ldexp(town::kWorld, -15);
    const auto tile = town.Tile(15, int(port.here.x / side), int((town::kWorld - port.here.y) / side));
    const auto isLand = [](const mapgeo::Coord& at) {
      return town::Japan().IsLand(town::FromPlace({at.lat(), at.lng()}));
    };
    for (const auto& place : tile->places()) {
      EXPECT_EQ(isLand(place.point()), place.type_id() != town::kWaterPlace) << place.id();
      stations += place.type_id() == town::kStation;
    }
    for (const auto& spot : tile->spots()) {
      EXPECT_TRUE(isLand(spot.coord())) << spot.spot_id();
      ports += spot.fixture_id() == town::kPortSpot;
    }
  }
  EXPECT_GT(stations, 0);
  EXPECT_GT(ports, 50);
}

// Rivers are on each layer of regions that is shown with streets.
TEST(Town, RiversRunBetweenTheRegions) {
  const Vec home = town::FromPlace({34.596, 133.7716});
  town::Cell cell = town::CellAt(home);
  while (town::WayOfColumn(cell.column) != town::Way::River) ++cell.column;
  const Vec river = town::FromGrid(cell.column, cell.row + .5);
  for (const int zoom : {10, 13}) {
    const double side = std::ldexp(town::kWorld, -zoom);
    const int x = int(river.x / side), y = int((town::kWorld - river.y) / side);
    const auto tile = Town().Tile(zoom, x, y);
    const town::Box box = town::TileBox(zoom, x, y);
    const auto regionsAt = [&](Vec ground) {
      const Vec at = (ground - (box.low + box.high) * .5) * (1 / 500.);
      int regions = 0;
      for (const auto& block : tile->blocks()) {
        for (const auto& polygon : block.polygons()) {
          const Ring points = PointsOf(polygon);
          for (int i = 0; i < polygon.indices_size(); i += 3)
            regions += town::Contains(Ring{points[polygon.indices(i + 2)], points[polygon.indices(i + 1)],
                                           points[polygon.indices(i)]},
                                      at);
        }
      }
      return regions;
    };
    EXPECT_EQ(regionsAt(river), 0) << zoom;
    for (const double beside : {-60., 60.}) EXPECT_EQ(regionsAt(river + Vec{beside, 0}), 1) << zoom;

    int banks = 0;
    const Vec at = (river - (box.low + box.high) * .5) * (1 / 500.);
    for (const auto& block : tile->blocks()) {
      for (const auto& polygon : block.polygons()) {
        for (int i = 1; i < polygon.vertices_size(); ++i) {
          const auto &from = polygon.vertices(i - 1), &to = polygon.vertices(i);
          if ((from.y() < at.y) == (to.y() < at.y) || std::abs(from.x() + to.x() - 2 * at.x) > .2) continue;
          EXPECT_NE(from.flag_x() & to.flag_x(), 0) << "a shore, where no border is drawn";
          ++banks;
        }
      }
    }
    EXPECT_EQ(banks, 2) << zoom;
  }
}

TEST(Town, LargeTownsAreNamedWhereTheyLie) {
  std::map<std::string, int> told;
  for (const town::LargeTown& large : town::LargeTowns()) {
    const Vec at = town::FromPlace(large.place);
    const auto municipality = town::Japan().MunicipalityAt(at);
    ASSERT_TRUE(municipality) << large.en;
    const std::string name = town::Japan().Find(*municipality).name.ja;
    EXPECT_TRUE(name.starts_with(large.ja) || large.en == std::string("Tokyo"))
        << large.en << " lies in " << name;
    for (const int zoom : {6, 8}) {
      const double side = std::ldexp(town::kWorld, -zoom);
      const auto tile =
          Town().Tile(zoom, int(at.x / side), int((town::kWorld - at.y) / side), &town::Text::en);
      for (const auto& place : tile->places())
        told[place.name()] += place.id() == std::string("town-") + large.en;
    }
  }
  for (const town::LargeTown& large : town::LargeTowns()) EXPECT_EQ(told[large.en], 2) << large.en;
}

TEST(Town, AllOthersAreNamedOnceWhereSomebodyLives) {
  std::map<std::string, int> named;
  for (const town::NamedTown& town : town::NamedTowns()) {
    ++named[town.name.ja + " " + town.name.en];
    EXPECT_TRUE(town::Japan().IsLand(town::FromPlace(town.place))) << town.id;
  }
  for (const char* name :
       {"鎌倉 Kamakura", "四日市 Yokkaichi", "相模原 Sagamihara", "新宿 Shinjuku", "大阪 Osaka"})
    EXPECT_EQ(named[name], 1) << name;
  EXPECT_GT(named.size(), 1600u);
}

TEST(Town, SeasHaveTheirNamesWhereTheseFitOnTheWater) {
  struct Case {
    town::Place place;
    const char* name;
  };
  for (const auto& [place, name] : std::initializer_list<Case>{{{34.5, 135.2}, "Osaka Bay"},
                                                               {{35.5, 139.85}, "Tokyo Bay"},
                                                               {{34.4, 133.7}, "Seto Inland Sea"},
                                                               {{42, 142.5}, "Pacific Ocean"},
                                                               {{43.45, 145.35}, "Nemuro Bay"},
                                                               {{39.8, 139.5}, "Sea of Japan"}}) {
    const Vec at = town::FromPlace(place);
    const double side = std::ldexp(town::kWorld, -8);
    const auto tile = Town().Tile(8, int(at.x / side), int((town::kWorld - at.y) / side), &town::Text::en);
    std::set<std::string> seas;
    for (const auto& sea : tile->places()) {
      if (!sea.id().starts_with("sea")) continue;
      seas.insert(sea.name());
      const Vec middle = town::FromPlace({sea.point().lat(), sea.point().lng()}),
                reach{sea.room(), sea.room() / 4};
      EXPECT_FALSE(town::Japan().IsLand(middle));
      EXPECT_TRUE(town::Japan().IsWithoutCoast({middle - reach, middle + reach})) << sea.name();
    }
    EXPECT_TRUE(seas.contains(name)) << name;
  }
}

// These coasts lie where the circles of several seas overlap.
TEST(Town, CoastsLieOnTheirOwnSea) {
  struct Case {
    const char* coast;
    town::Place place;
    const char* sea;
  };
  for (const auto& [coast, place, sea] :
       std::initializer_list<Case>{{"Hakodate", {41.78, 140.68}, "Tsugaru Strait"},
                                   {"Shikabe", {42.06, 140.85}, "Uchiura Bay"},
                                   {"Esashi", {41.87, 140.08}, "Sea of Japan"},
                                   {"Tomakomai", {42.60, 141.60}, "Pacific Ocean"},
                                   {"Toyohashi", {34.72, 137.28}, "Mikawa Bay"},
                                   {"Wakayama", {34.20, 135.10}, "Kii Channel"},
                                   {"Tottori", {35.56, 134.20}, "Sea of Japan"},
                                   {"Hagi", {34.43, 131.38}, "Sea of Japan"},
                                   {"Uwajima", {33.23, 132.50}, "Bungo Channel"},
                                   {"Kitakyushu", {33.93, 130.75}, "Hibiki-nada"},
                                   {"Karatsu", {33.48, 129.96}, "Genkai-nada"},
                                   {"Makurazaki", {31.25, 130.30}, "East China Sea"}})
    EXPECT_STREQ(town::SeaAt(town::FromPlace(place)).en, sea) << coast;
}

TEST(Town, LakesBearTheirNamesFromTheStreetToTheCountry) {
  Town town;
  const Vec at = town::FromPlace({35.33, 136.15});
  for (const int zoom : {6, 8, 10, 13, 15}) {
    const double side = std::ldexp(town::kWorld, -zoom);
    const int x = int(at.x / side), y = int((town::kWorld - at.y) / side);
    for (const auto& [language, name] :
         {std::pair(&town::Text::ja, "琵琶湖"), std::pair(&town::Text::en, "Lake\u00a0Biwa")}) {
      const auto tile = town.Tile(zoom, x, y, language);
      std::set<std::string> lakes;
      for (const auto& place : tile->places()) {
        if (!place.id().starts_with("lake")) continue;  // skips towns and seas
        EXPECT_EQ(place.type_id(), town::kWaterPlace);
        EXPECT_FALSE(town::Japan().IsLand(town::FromPlace({place.point().lat(), place.point().lng()})));
        lakes.insert(place.name());
      }
      EXPECT_TRUE(lakes.contains(name)) << zoom;
      if (zoom < 8) {
        EXPECT_EQ(lakes.size(), 1) << "the others are dots";
      }
      EXPECT_EQ(tile->blocks().empty(), zoom > 10) << zoom;
    }
  }
}

TEST(Town, FerriesJoinAllIslandsWherePeopleLive) {
  Town town;
  int ports = 0;
  const town::Box inlandSea{town::FromPlace({33.8, 132.5}), town::FromPlace({34.4, 133.2})};
  for (const auto& port : town::Japan().PortsIn(inlandSea)) {
    const town::Place place = town::ToPlace(port.here);
    const std::string where = std::to_string(place.lat) + ", " + std::to_string(place.lng);
    const double side = std::ldexp(town::kWorld, -15);
    int links = 0;
    for (const Vec corner :
         {Vec{-250, -250}, Vec{250, -250}, Vec{-250, 250}, Vec{250, 250}}) {  // may lie on other tiles
      const Vec at = port.here + corner;
      const auto tile = town.Tile(15, int(at.x / side), int((town::kWorld - at.y) / side));
      for (const auto& block : tile->blocks()) {
        for (const auto& link : block.links()) {
          const Vec there =
              town::FromPlace({link.representative_point().lat(), link.representative_point().lng()});
          links += glm::length(there - port.there) < 500 && town.FindBlock(link.block_id());
        }
      }
    }
    EXPECT_GT(links, 0) << where;
    const auto spots = town.SpotsNear(place, 1);
    ASSERT_FALSE(spots.empty()) << where;
    EXPECT_LT(glm::length(town::FromPlace(spots[0].point) - port.here), 500) << where;
    ++ports;
  }
  EXPECT_GT(ports, 30);
}

TEST(Town, ABridgeCrossesTheBorderBetweenPictures) {
  const auto west = Draw(112023, 55641), east = Draw(112024, 55641);  // in Naha
  int onBridge = 0, torn = 0;
  for (int row = 0; row < west->height; ++row) {
    const auto isLand = [&](const engine::Texture& picture, int column) {
      const auto* pixel = &picture.pixels[4 * (std::size_t(row) * picture.width + column)];
      return pixel[2] < pixel[0] + 30;
    };
    const bool isWest = isLand(*west, west->width - 1), isEast = isLand(*east, 0);
    onBridge += isWest && isEast;
    torn += isWest != isEast;
  }
  EXPECT_GT(onBridge, 5);
  EXPECT_LT(onBridge, 50) << "the rest of the border is water";
  EXPECT_LT(torn, 3);
}

TEST(Town, NoShoreCrossesTheMouthOfARiver) {
  const auto picture = Draw(116342, 51780);  // in Kamakura
  // Returns how many pixels of a column are shallow water, south of the last bridge.
  const auto shallow = [&](int column) {
    int count = 0;
    for (int row = 30; row < picture->height; ++row) {
      const auto* pixel = &picture->pixels[4 * (std::size_t(row) * picture->width + column)];
      const bool isWater = pixel[2] >= pixel[0] + 30;
      count += isWater && (pixel[0] << 16 | pixel[1] << 8 | pixel[2]) != tiles::kOpenWater;
    }
    return count;
  };
  EXPECT_GT(shallow(60), 5) << "beside the river";
  EXPECT_EQ(shallow(168), 0) << "in the middle of the river";
}

TEST(Town, SeveralThreadsDrawTheSameMap) {
  Town alone;
  const std::string map = alone.Picture(15, 29102, 12903);
  for (int run = 0; run < 20; ++run) {
    Town shared;
    std::vector<std::future<std::string>> maps;
    for (int i = 0; i < 4; ++i) {
      maps.push_back(std::async(std::launch::async, [&] { return shared.Picture(15, 29102, 12903); }));
    }
    for (auto& drawn : maps) EXPECT_TRUE(drawn.get() == map);
  }
}
