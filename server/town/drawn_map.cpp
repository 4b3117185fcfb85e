#include <cmath>

#include "server/town/canvas.h"
#include "server/town/coast.h"
#include "server/town/town.h"

namespace town {

namespace {

constexpr Colour kLand{239, 233, 218}, kStreet{250, 249, 246}, kRails{190, 190, 190};
constexpr Colour kWater{158, 201, 222}, kShallow{174, 212, 229}, kShore{193, 224, 236};
constexpr int kPixels = 256;

Colour ColourOf(Use use) {
  switch (use) {
    case Use::Homes:
      return {232, 229, 219};
    case Use::Shops:
      return {240, 226, 208};
    case Use::School:
      return {229, 223, 234};
    case Use::Park:
      return {198, 220, 180};
    case Use::Shrine:
      return {210, 222, 196};
  }
  return kLand;
}

// A canvas over a piece of the ground.
class Sheet {
 public:
  explicit Sheet(const Box& box) : box_(box), scale_(kPixels / (box.high.x - box.low.x)) {}

  double metresPerPixel() const { return 1 / scale_; }
  void Fill(const Ring& ring, Colour colour) {
    Ring pixels;
    for (Vec p : ring) pixels.push_back({(p.x - box_.low.x) * scale_, (box_.high.y - p.y) * scale_});
    canvas_.Fill(pixels, colour);
  }
  void DrawWay(Vec from, Vec to, double half, Colour colour) {
    const double length = Length(to - from);
    if (length == 0) return;
    const Vec tip = (to - from) * (std::min(half, length) / length),
              side = Vec{-tip.y, tip.x} * (half / Length(tip));
    Fill({from - tip + side, from - tip - side, to + tip - side, to + tip + side}, colour);
  }
  std::string Png() const { return canvas_.Png(); }

 private:
  Box box_;
  double scale_;
  Canvas canvas_{kPixels, kPixels, kWater};
};

// The country from afar: its coast, with shallow water around it.
std::string DrawCoast(const Box& box, int zoom) {
  Sheet sheet(box);
  const auto [low, high] = CellsIn(box);
  const int step = zoom > 9 ? 1 : zoom > 7 ? 2 : zoom > 5 ? 8 : zoom > 3 ? 16 : 64;  // a few pixels
  Rings coast;
  for (Outline& outline : TraceRegions(low, high, step, CountryOnLand))
    coast.push_back(std::move(outline.ring));
  const double pixel = sheet.metresPerPixel();
  for (const auto& [pixels, colour] : {std::pair(7, kShallow), std::pair(3, kShore)}) {
    for (const Ring& ring : coast) {
      for (size_t i = 0; i < ring.size(); ++i)
        sheet.DrawWay(ring[i], ring[(i + 1) % ring.size()], pixels * pixel, colour);
    }
  }
  for (const Rings& part : PartsOf(coast)) {
    Ring points, land;
    for (const Ring& ring : part) points.insert(points.end(), ring.begin(), ring.end());
    for (int point : Join(part)) land.push_back(points[point]);
    sheet.Fill(land, kLand);
  }
  return sheet.Png();
}

}  // namespace

// Land lies on water, so that the river shows where the sections draw back from it; streets are what the
// blocks leave free.
std::string Town::Picture(int zoom, int x, int y) {
  const Box box = TileBox(zoom, x, y);
  if (!OverJapan(box)) return Canvas(kPixels, kPixels, kWater).Png();
  if (zoom < 11) return DrawCoast(box, zoom);
  Sheet picture(box);

  const auto [low, high] = CellsIn(box);
  std::vector<std::pair<int, int>> cells;
  for (int column = low.column; column <= high.column; ++column) {
    for (int row = low.row; row <= high.row; ++row) {
      if (!IsLand(column, row)) continue;
      const Ring outline = SectionOutline(column, row);
      if (!BoundsOf(outline).Meets(box)) continue;
      cells.push_back({column, row});
      const Way ways[] = {WayOfRow(row), WayOfColumn(column + 1), WayOfRow(row + 1), WayOfColumn(column)};
      std::vector<double> shores, streets;
      for (size_t i = 0; i < outline.size(); ++i) {
        const Way way = ways[i * 4 / outline.size()];
        shores.push_back(way == Way::River ? HalfWidth(way) - 3 : 0);
        streets.push_back(way == Way::Avenue ? HalfWidth(way) : shores.back());
      }
      picture.Fill(Shrink(outline, shores, 0), kStreet);
      if (zoom < 14) picture.Fill(Shrink(outline, streets, 0), kLand);
    }
  }
  for (const auto& [column, row] : cells) {
    if (WayOfColumn(column) == Way::River) {  // the main roads cross it
      picture.DrawWay(FromGrid(column - 0.12, row), FromGrid(column + 0.12, row),
                      HalfWidth(WayOfRow(row)) - 2, kStreet);
    }
    if (zoom > 13) {
      const auto section = SectionAt(column, row);  // another thread may drop it from the town
      for (const Block& block : section->blocks) picture.Fill(block.lot, ColourOf(block.use));
    }
    if (WayOfRow(row) == Way::Railway) {
      const Ring outline = SectionOutline(column, row);
      for (size_t i = 0; i < outline.size() / 4; ++i) picture.DrawWay(outline[i], outline[i + 1], 4, kRails);
    }
  }
  return picture.Png();
}

}  // namespace town
