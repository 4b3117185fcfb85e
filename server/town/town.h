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

// The kinds of places on the map, with their numbers in the master data.
enum PlaceType { kPark = 1, kSchool = 2, kShrine = 3, kShops = 4, kStation = 5, kCrossing = 6 };

struct BlockFacts {
  double area = 0;  // square metres
  Use use = Use::Homes;
  Quarter quarter = 0;
  bool isFarOut = false;  // an island that counts for no region
};

// The connections of a block: neighbours with a common border, and ferries over rivers and the sea.
struct Bonds {
  std::vector<BlockKey> neighbors;
  std::vector<std::pair<BlockKey, Place>> links;
};

// The towns of Japan. Their streets depend only on the coordinates, so that each request gets the same
// answer. The last sections are cached. Several threads may use a town at the same time.
class Town {
 public:
  // Returns a tile of one of the map's five layers; nothing for other zoom levels or places outside Japan.
  std::optional<mapgeo::TileData> Tile(int zoom, int x, int y, Language language = &Text::ja);

  // Returns a tile of the drawn map: a PNG of 256 pixels.
  std::string Picture(int zoom, int x, int y);

  std::optional<BlockFacts> FindBlock(const std::string& id);
  // Returns the blocks that have a common border with this one, or a ferry to it.
  std::vector<std::string> BlocksBeside(const std::string& id);
  std::optional<SpotFacts> FindSpot(const std::string& id);
  using WantedSpot = std::function<bool(const SpotFacts&)>;
  // Returns the nearest spots that are wanted, nearest first.
  std::vector<SpotFacts> SpotsNear(
      Place place, size_t count, const WantedSpot& wanted = [](const SpotFacts&) { return true; });
  std::vector<std::string> BlocksTouched(Place place, double radius);
  std::vector<std::string> BlocksAlong(Place from, Place to, double radius);  // within `radius` of the line
  // Returns the points where streets meet or bend, each as often as blocks meet there.
  std::vector<Vec> StreetCorners(const Box& box);

  std::shared_ptr<const Section> SectionAt(int column, int row);
  // Returns the bonds of each block in the section, without the crossings from Totals.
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

// Returns the range of grid cells that may overlap the box: its first and last corner.
std::pair<Cell, Cell> CellsIn(const Box& box);

std::string BlockId(const BlockKey& block);
inline std::string BlockId(const Section& section, int number) {
  return BlockId({section.column, section.row, number});
}

// Returns the icons of places as a PNG of 2 × 2 cells: tree, flag, traffic light, train.
std::string PoiIcons();

}  // namespace town
