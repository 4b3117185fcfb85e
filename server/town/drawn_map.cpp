#include <cmath>

#include "server/town/canvas.h"
#include "server/town/town.h"

namespace town {

namespace {

constexpr Colour kLand{238, 236, 228}, kStreet{250, 249, 246}, kWater{168, 205, 226}, kRails{190, 190, 190};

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

}  // namespace

// Land lies on water, so that the river shows where the sections draw back from it; streets are what the
// blocks leave free.
std::string Town::Picture(int zoom, int x, int y) {
  constexpr int kPixels = 256;
  if (zoom < 11) return Canvas(kPixels, kPixels, kLand).Png();

  Canvas picture(kPixels, kPixels, kWater);
  const Box box = TileBox(zoom, x, y);
  const double scale = kPixels / (box.high.x - box.low.x);
  const auto to_pixels = [&](const Ring& ring) {
    Ring pixels;
    for (Vec p : ring) pixels.push_back({(p.x - box.low.x) * scale, (box.high.y - p.y) * scale});
    return pixels;
  };
  const auto draw_way = [&](Vec from, Vec to, double half, Colour colour) {
    const Vec way = to - from, side = Vec{-way.y, way.x} * (half / Length(way)),
              tip = way * (1 / Length(way));
    picture.Fill(to_pixels({from - tip + side, from - tip - side, to + tip - side, to + tip + side}), colour);
  };

  const auto [low, high] = CellsIn(box);
  std::vector<std::pair<int, int>> cells;
  for (int column = low.column; column <= high.column; ++column) {
    for (int row = low.row; row <= high.row; ++row) {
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
      picture.Fill(to_pixels(Shrink(outline, shores, 0)), kStreet);
      if (zoom < 14) picture.Fill(to_pixels(Shrink(outline, streets, 0)), kLand);
    }
  }
  for (const auto& [column, row] : cells) {
    if (WayOfColumn(column) == Way::River) {  // the main roads cross it
      draw_way(FromGrid(column - 0.12, row), FromGrid(column + 0.12, row), HalfWidth(WayOfRow(row)) - 2,
               kStreet);
    }
    if (zoom > 13) {
      const auto section = SectionAt(column, row);  // another thread may drop it from the town
      for (const Block& block : section->blocks) picture.Fill(to_pixels(block.lot), ColourOf(block.use));
    }
    if (WayOfRow(row) == Way::Railway) {
      const Ring outline = SectionOutline(column, row);
      for (size_t i = 0; i < outline.size() / 4; ++i) draw_way(outline[i], outline[i + 1], 4, kRails);
    }
  }
  return picture.Png();
}

}  // namespace town
