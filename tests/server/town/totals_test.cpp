#include "server/town/totals.h"

#include <gmock/gmock.h>

#include <cmath>
#include <map>

#include "server/town/town.h"

namespace town {
namespace {

// Tells how to update the totals. With outdated ones, areas would be complete too early, or never.
constexpr char kCure[] = "blocks, quarters or ferries have changed: run build/dev/server/town/count-blocks";

TEST(Totals, AreThoseOfTheBlocksInTheStreets) {
  const auto outlines = Japan().Outlines(Country::Municipalities, Japan().bounds(), 0);
  Town town;
  // Some municipalities are special: Toshima has no quarters, Tonaki has several islands, and a part of
  // Aogashima is too far from the coast to count.
  for (const int code : {13362, 47356, 13402, 47348, 29362, 21421}) {
    const int municipality = Japan().FindCode(Country::Municipalities, code).value();
    SCOPED_TRACE(Japan().Find(municipality).name.en);
    Ring outline;
    for (const Ring& ring : outlines.at(municipality))
      outline.insert(outline.end(), ring.begin(), ring.end());
    const auto [low, high] = CellsIn(BoundsOf(outline));
    std::map<Quarter, int64_t> quarters;
    int64_t all = 0;
    for (int column = low.column; column <= high.column; ++column) {
      for (int row = low.row; row <= high.row; ++row) {
        const auto quarter = QuarterAt(column, row);
        if (!quarter || MunicipalityOf(*quarter) != municipality || IsFarOut(column, row)) continue;
        const auto blocks = int64_t(town.SectionAt(column, row)->blocks.size());
        quarters[*quarter] += blocks;
        all += blocks;
      }
    }
    EXPECT_GT(all, 300);
    EXPECT_EQ(TotalsOfJapan().BlocksIn(RegionsFrom(municipality)[0]), all) << kCure;
    for (const auto& [quarter, blocks] : quarters)
      EXPECT_EQ(TotalsOfJapan().BlocksIn(RegionsAround(quarter)[0]), blocks) << kCure;
  }
}

TEST(Totals, CrossingsLeadFromBlockToBlock) {
  Town town;
  EXPECT_GT(TotalsOfJapan().crossings().size(), 100);
  for (const Totals::Crossing& crossing : TotalsOfJapan().crossings()) {
    for (const BlockKey& end : {crossing.here, crossing.there})
      EXPECT_TRUE(town.FindBlock(BlockId(end))) << BlockId(end) << ": " << kCure;
  }
}

// Neighbours are connected by streets, or by links across the water.
TEST(Totals, AllThatCountsCanBeReached) {
  Town town;
  const Box islands{FromPlace({26.3, 127.05}), FromPlace({26.42, 127.25})};  // the islands of Tonaki
  const double side = std::ldexp(kWorld, -15);
  std::map<std::string, std::vector<std::string>> ways;
  for (double x = islands.low.x; x < islands.high.x; x += side) {
    for (double y = islands.low.y; y < islands.high.y; y += side) {
      const auto tile = town.Tile(15, int(x / side), int((kWorld - y) / side));
      for (const auto& block : tile->blocks()) {
        std::vector<std::string>& others = ways[block.block_id()];
        others.assign(block.neighbors().begin(), block.neighbors().end());
        for (const auto& link : block.links()) others.push_back(link.block_id());
      }
    }
  }
  ASSERT_EQ(ways.size(), 458);
  std::vector<std::string> reached{ways.begin()->first};
  for (size_t i = 0; i < reached.size(); ++i) {
    const auto from = ways.extract(reached[i]);
    if (from) reached.insert(reached.end(), from.mapped().begin(), from.mapped().end());
  }
  EXPECT_TRUE(ways.empty()) << ways.size() << " blocks such as " << ways.begin()->first;
}

}  // namespace
}  // namespace town
