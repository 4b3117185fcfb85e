#pragma once

#include <map>
#include <optional>
#include <vector>

#include "server/town/ground.h"
#include "server/town/lakes.h"

namespace town {

// The real Japan: coasts, lakes, municipalities, prefectures, and the names of all quarters.
class Country {
 public:
  // The layers of regions. Regions are numbered across all layers: municipalities with the wards of large
  // cities, prefectures, and the country.
  enum Layer { Municipalities, Prefectures, Whole };
  struct Region {
    int code;  // official code, with five digits for a municipality and two for a prefecture
    int parent;
    Text name;
    double area;
    Vec middle;  // middle of the region's largest part
  };
  struct Quarter {
    Text name;
    Text plainName;  // without the number that distinguishes quarters with the same name
    Vec middle;
  };

  // Reads the country from its two files.
  Country(const std::filesystem::path& file, const std::filesystem::path& lakes);

  Box bounds() const;
  int edition() const;  // changes with the data
  Region Find(int region) const;
  std::optional<int> FindCode(Layer layer, int code) const;
  Box BoxAround(int region) const;
  Vec CentreOf(int municipality) const;  // middle of its most central quarter

  // Returns nothing for the sea and lakes.
  std::optional<int> MunicipalityAt(Vec ground) const;
  bool IsLand(Vec ground) const { return MunicipalityAt(ground).has_value(); }
  const Lakes& lakes() const { return lakes_; }
  // False if a shore may run through the box.
  bool IsWithoutCoast(const Box& box) const;

  // Returns the outlines of a layer's regions in the box, by region. They are exact only inside the box, and
  // omit details smaller than `detail`. Neighbours share their lines, so there are no gaps.
  std::map<int, Rings> Outlines(Layer layer, const Box& box, double detail) const;

  // Returns all land in the box with full detail. The outlines are exact only inside the box.
  Rings LandIn(const Box& box) const;
  // Returns the part of an area that isn't water.
  Rings WithoutWater(const Rings& area) const;

  // Returns the nearest quarter of the municipality, preferably one that can be reached without crossing
  // water. None if the municipality has no quarters.
  std::optional<int> QuarterAt(int municipality, Vec ground) const;
  Quarter FindQuarter(int quarter) const;
  int MunicipalityOf(int quarter) const;
  int quarters() const { return int(quarters_.size()); }
  int municipalities() const { return int(regions_.front().parent); }  // number of the first prefecture

  // The ports in the box, with the destination of each ferry. Ferries connect the inhabited islands.
  struct Port {
    Vec here, there;
  };
  std::vector<Port> PortsIn(const Box& box) const;

 private:
  using Point = PackedFile::Point;
  using Bounds = PackedFile::Bounds;
  // Rows of the file's tables, in the order of the file.
  struct Line {
    uint32_t first, count;
    int32_t left, right;  // municipalities on either side; -1 is the sea
    Bounds bounds;
  };
  struct RingRow {
    int32_t region;
    uint32_t first, count;  // the ring's range in linesOfRings_
    Bounds bounds;
    float area;
  };
  struct Grid {
    int32_t column, row, wide, tall;
  };
  struct Cell {
    uint32_t first;  // index in pieces_ of the cell's first piece
    int32_t middle;  // the municipality at the middle of the cell
  };
  struct RegionRow {
    uint32_t code, parent, name, firstQuarter, quarters;
    float area;
    Point middle;
  };
  struct QuarterRow {
    Point middle;
    uint32_t name;  // lower bytes: index of the name; upper byte: number that follows it
  };

  static Layer LayerOf(const RegionRow& row);
  const Line& LineOf(uint32_t point) const;
  std::span<const uint32_t> PiecesIn(size_t cell) const;
  // Calls visit(from, to) for the pieces of all sea and lake shores near the box, until it returns true. Some
  // pieces are visited twice.
  template <class Visit>
  bool AnyShore(const Box& box, Visit visit) const;
  double WaterBetween(Vec land, Vec other) const;

  PackedFile file_;
  Lakes lakes_;
  std::span<const Point> points_;
  std::span<const uint8_t> sizes_;  // how much each point adds to the shape of its line
  std::span<const Line> lines_;
  std::span<const RingRow> rings_;
  std::span<const int32_t> linesOfRings_;  // numbers of lines; ~number if the line runs backwards
  std::span<const Grid> grid_;
  std::span<const Cell> cells_;
  // The first point of each piece of a border. The upper bit marks the coast, which comes first.
  std::span<const uint32_t> pieces_;
  std::span<const RegionRow> regions_;
  std::span<const QuarterRow> quarters_;
  std::span<const PackedFile::Ferry> ferries_;
  std::span<const char> names_;
};

// Returns the country in which the game is played, loaded from the assets.
const Country& Japan();

}  // namespace town
