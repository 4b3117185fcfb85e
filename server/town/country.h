#pragma once

#include <map>
#include <optional>
#include <vector>

#include "server/town/ground.h"
#include "server/town/lakes.h"

namespace town {

// Japan as it is: coasts, lakes, municipalities, prefectures, and the names of all quarters.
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
    Text plainName;  // without the number that parts it from others of the name
    Vec middle;
  };

  // Reads a country from its two files.
  Country(const std::filesystem::path& file, const std::filesystem::path& lakes);

  Box bounds() const;
  int edition() const;  // another number for other facts
  Region Find(int region) const;
  std::optional<int> FindCode(Layer layer, int code) const;
  Box BoxAround(int region) const;
  Vec CentreOf(int municipality) const;  // the quarter amidst all others

  // None on the water, be it the sea or a lake.
  std::optional<int> MunicipalityAt(Vec ground) const;
  bool IsLand(Vec ground) const { return MunicipalityAt(ground).has_value(); }
  const Lakes& lakes() const { return lakes_; }
  // False where a shore may run through the box.
  bool IsWithoutCoast(const Box& box) const;

  // The regions of a layer in the box, by number; beyond the box their lines run anywhere. They leave out
  // what is smaller than the detail; neighbours share them, so that there is no gap.
  std::map<int, Rings> Outlines(Layer layer, const Box& box, double detail) const;

  // All land in the box, as exactly as it is known; beyond the box its lines run anywhere.
  Rings LandIn(const Box& box) const;
  // What of an area isn't water.
  Rings WithoutWater(const Rings& area) const;

  // The municipality's nearest quarter on this side of the water. None where nobody has named any.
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
  using Point = PackedFile::Point;
  using Bounds = PackedFile::Bounds;
  // The tables of the file, in its order.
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
    uint32_t code, parent, name, firstQuarter, quarters;
    float area;
    Point middle;
  };
  struct QuarterRow {
    Point middle;
    uint32_t name;  // and the number that follows it, in the upper byte
  };

  static Layer LayerOf(const RegionRow& row);
  const Line& LineOf(uint32_t point) const;
  std::span<const uint32_t> PiecesIn(size_t cell) const;
  // Calls visit(from, to) for the pieces of all coasts and lake shores near the box, some of them twice,
  // until it returns true.
  template <class Visit>
  bool AnyShore(const Box& box, Visit visit) const;
  double WaterBetween(Vec land, Vec other) const;

  PackedFile file_;
  Lakes lakes_;
  std::span<const Point> points_;
  std::span<const uint8_t> sizes_;  // of what each point adds to its line
  std::span<const Line> lines_;
  std::span<const RingRow> rings_;
  std::span<const int32_t> linesOfRings_;  // ~line where it runs backwards
  std::span<const Grid> grid_;
  std::span<const Cell> cells_;
  std::span<const uint32_t>
      pieces_;  // the points where they begin; the upper bit marks the coast, which comes first
  std::span<const RegionRow> regions_;
  std::span<const QuarterRow> quarters_;
  std::span<const PackedFile::Ferry> ferries_;
  std::span<const char> names_;
};

// The country that the game is played in, from the project's assets.
const Country& Japan();

}  // namespace town
