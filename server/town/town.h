#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "server/town/region.h"
#include "server/town/spots.h"
#include "server/town/totals.h"
#include "tiles/schema/map-blocks.pb.h"

namespace town {

// The kinds of places on the map, by the numbers that the master data knows them by.
enum PlaceType { kPark = 1, kSchool = 2, kShrine = 3, kShops = 4, kStation = 5, kCrossing = 6 };

struct BlockFacts {
  double area = 0;  // square metres
  Use use = Use::Homes;
  Quarter quarter = 0;
  bool isFarOut = false;  // at sea: counts for no region
};

// What ties one block to others: borders, and ferries over rivers and the sea.
struct Bonds {
  std::vector<BlockKey> neighbors;
  std::vector<std::pair<BlockKey, Place>> links;
};

// The towns of Japan: their streets are made up from the coordinates alone, so that a question always gets
// the same answer. Keeps the sections it made last. Several threads may use it at once.
class Town {
 public:
  // A tile of one of the map's five layers; nothing for other zooms and beyond Japan.
  std::optional<mapgeo::TileData> Tile(int zoom, int x, int y, Language language = &Text::ja);

  // The drawn map: a PNG of 256 pixels.
  std::string Picture(int zoom, int x, int y);

  std::optional<BlockFacts> FindBlock(const std::string& id);
  // The blocks that share a border with this one, and those that a ferry leads to.
  std::vector<std::string> BlocksBeside(const std::string& id);
  std::optional<SpotFacts> FindSpot(const std::string& id);
  // Spots, the nearest first.
  using WantedSpot = std::function<bool(const SpotFacts&)>;
  std::vector<SpotFacts> SpotsNear(
      Place place, size_t count, const WantedSpot& wanted = [](const SpotFacts&) { return true; });
  std::vector<std::string> BlocksTouched(Place place, double radius);
  std::vector<std::string> BlocksAlong(Place from, Place to, double radius);  // a straight way

  std::shared_ptr<const Section> SectionAt(int column, int row);
  // Those of each block of the section; without the crossings that only a look at the whole country finds.
  std::shared_ptr<const std::vector<Bonds>> BondsOf(int column, int row);

 private:
  using Key = std::pair<int, int>;

  std::vector<std::shared_ptr<const Section>> SectionsIn(const Box& box);
  std::pair<std::shared_ptr<const Section>, std::optional<size_t>> LandingAt(Vec port);
  std::vector<std::pair<BlockKey, Place>> CrossingsFrom(const BlockKey& block);

  std::mutex mutex_;
  std::map<Key, std::shared_ptr<const Section>> sections_;
  std::map<Key, std::shared_ptr<const std::vector<Bonds>>> bonds_;
};

// The section grid's cells that the box may meet, from the first to the last corner.
std::pair<Cell, Cell> CellsIn(const Box& box);

std::string BlockId(const BlockKey& block);
inline std::string BlockId(const Section& section, int number) {
  return BlockId({section.column, section.row, number});
}

// The pictures of points of interest, as a PNG of 2 × 2 cells: tree, flag, traffic light, train.
std::string PoiIcons();

}  // namespace town
