#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <span>
#include <string_view>

#include "server/town/ground.h"
#include "server/town/text.h"

namespace town {

// Japan as it is: coasts, municipalities, prefectures, and the names of all quarters. The facts stay in their
// file, as assets/japan/pack.py has laid it out, and are read where they are asked for: it opens at once, and
// several threads may ask.
class Country {
 public:
  // Regions of all layers are counted through: municipalities and the wards of large cities, prefectures, and
  // the country itself.
  enum Layer { Municipalities, Prefectures, Whole };
  struct Region {
    int code;  // official: of five digits for a municipality, two for a prefecture
    int parent;
    Text name;
    double area;
    Vec middle;  // of its largest part
  };
  struct Quarter {
    Text name;
    Text plain_name;  // without the number that parts it from others of the name
    Vec middle;
  };

  // Throws std::runtime_error when the file isn't there or isn't one of these.
  explicit Country(const std::filesystem::path& file);
  ~Country();
  Country(const Country&) = delete;
  Country& operator=(const Country&) = delete;

  Box bounds() const;
  int edition() const;  // another number for other facts
  Region Find(int region) const;
  std::optional<int> FindCode(Layer layer, int code) const;

  // None at sea.
  std::optional<int> MunicipalityAt(Vec ground) const;
  bool IsLand(Vec ground) const { return MunicipalityAt(ground).has_value(); }
  // False where a coast may run through the box.
  bool IsWithoutCoast(const Box& box) const;

  // The regions of a layer in the box, by number; beyond the box their lines run anywhere. They leave out
  // what is smaller than the detail; neighbours share them, so that there is no gap.
  std::map<int, Rings> Outlines(Layer layer, const Box& box, double detail) const;

  // All land in the box, as exactly as it is known; beyond the box its lines run anywhere.
  Rings LandIn(const Box& box) const;
  // What of an area isn't sea.
  Rings WithoutSea(const Rings& area) const;

  // The nearest of the municipality. None where nobody has named any.
  std::optional<int> QuarterAt(int municipality, Vec ground) const;
  Quarter FindQuarter(int quarter) const;
  int MunicipalityOf(int quarter) const;
  int quarters() const { return int(quarters_.size()); }
  int municipalities() const { return int(regions_.front().parent); }  // before the first prefecture

  // Ferries join the islands on which people live: the ports in the box, and where each ship goes.
  struct Port {
    Vec here, there;
  };
  std::vector<Port> PortsIn(const Box& box) const;

 private:
  // The tables of the file, in its order. Places count sixteenths.
  struct Point {
    int32_t x, y;
  };
  struct Bounds {
    Point low, high;
  };
  struct Line {
    uint32_t first, count;
    int32_t left, right;  // municipalities; -1 is the sea
    Bounds bounds;
  };
  struct RingRow {
    int32_t region;
    uint32_t first, count;  // of its lines
    Bounds bounds;
    float area;
  };
  struct Grid {
    int32_t column, row, wide, tall;
  };
  struct Cell {
    uint32_t first;  // of the pieces of lines in it
    int32_t middle;  // the municipality there
  };
  struct RegionRow {
    uint32_t code, parent, name, first_quarter, quarters;
    float area;
    Point middle;
  };
  struct QuarterRow {
    Point middle;
    uint32_t name;  // and the number that follows it, in the upper byte
  };

  struct FerryRow {
    Point from, to;
  };

  static Vec ToGround(Point point);
  static Box ToGround(const Bounds& bounds);
  static Layer LayerOf(const RegionRow& row);
  template <class Row>
  void Read(std::span<const Row>& table);
  Text NameAt(uint32_t at) const;
  const Line& LineOf(uint32_t point) const;
  std::span<const uint32_t> PiecesIn(size_t cell) const;

  std::string_view file_;
  size_t read_ = 0;  // tables
  std::span<const Point> points_;
  std::span<const uint8_t> sizes_;  // of what each point adds to its line
  std::span<const Line> lines_;
  std::span<const RingRow> rings_;
  std::span<const int32_t> lines_of_rings_;  // ~line where it runs backwards
  std::span<const Grid> grid_;
  std::span<const Cell> cells_;
  std::span<const uint32_t> pieces_;  // the points where they begin; the upper bit marks the coast
  std::span<const RegionRow> regions_;
  std::span<const QuarterRow> quarters_;
  std::span<const FerryRow> ferries_;
  std::span<const char> names_;
};

// The one that the game is played in, from the project's assets.
const Country& Japan();

}  // namespace town
