#include <algorithm>
#include <cmath>
#include <numbers>

#include "server/town/canvas.h"
#include "server/town/chance.h"
#include "server/town/town.h"
#include "tiles/open_water.h"

namespace town {

namespace {

constexpr Colour kLand{239, 233, 218}, kStreet{250, 249, 246}, kPavement{242, 240, 235},
    kRails{190, 190, 190};
constexpr Colour From(uint32_t rgb) {
  return {uint8_t(rgb >> 16), uint8_t(rgb >> 8 & 255), uint8_t(rgb & 255)};
}
constexpr Colour kWater = From(tiles::kOpenWater), kShore = From(tiles::kShore);
constexpr int kPixels = 256;
constexpr double kPavementWidth = 1.6;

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

// A canvas that is drawn in ground coordinates.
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
    const double length = glm::length(to - from);
    if (length == 0) return;
    const Vec tip = (to - from) * (std::min(half, length) / length),
              side = Vec{-tip.y, tip.x} * (half / glm::length(tip));
    Fill({from - tip + side, from - tip - side, to + tip - side, to + tip + side}, colour);
  }
  std::string Png() const { return canvas_.Png(); }

 private:
  Box box_;
  double scale_;
  Canvas canvas_{kPixels, kPixels, kWater};
};

Ring Circle(Vec middle, double radius) {
  constexpr int kCorners = 12;
  Ring circle;
  for (int corner = 0; corner < kCorners; ++corner) {
    const double turn = corner * 2 * std::numbers::pi / kCorners;
    circle.push_back(middle + Vec{std::cos(turn), std::sin(turn)} * radius);
  }
  return circle;
}

// Draws shallow water along all coasts, in rings outside the land. The client chooses how many of them are
// visible, so that they fade evenly.
void DrawShallows(const Rings& land, Sheet& sheet) {
  constexpr int kSteps = 5;
  for (int step = 1; step <= kSteps; ++step) {
    const double shallow = double(step) / kSteps,
                 wide = (1 - shallow + 1. / kSteps) * kPixels * tiles::kShallows * sheet.metresPerPixel();
    const auto mix = [=](uint8_t deep, uint8_t shore) { return uint8_t(deep + (shore - deep) * shallow); };
    const Colour colour{mix(kWater.red, kShore.red), mix(kWater.green, kShore.green),
                        mix(kWater.blue, kShore.blue)};
    for (const Ring& ring : land) {
      for (size_t i = 0; i < ring.size(); ++i) {
        const Vec here = ring[i], next = ring[(i + 1) % ring.size()], way = next - here;
        const Vec out = Vec{way.y, -way.x} * (wide / glm::length(way));
        sheet.Fill({here, here + out, next + out, next}, colour);
        if (Cross(here - ring[(i + ring.size() - 1) % ring.size()], way) <= 0) continue;
        sheet.Fill(Circle(here, wide), colour);
      }
    }
  }
}

// Draws unpainted ground: colourless flower beds along the longest side.
void DrawBeds(const Block& block, Sheet& sheet) {
  constexpr double kRim = 5, kStep = 14, kFlower = 5;
  constexpr int kLighter = 10;
  const Ring lot = Shrink(block.lot, std::vector(block.lot.size(), kRim), kRim);
  if (lot.empty()) return;
  Colour colour = ColourOf(block.use);
  for (uint8_t* part : {&colour.red, &colour.green, &colour.blue}) *part += kLighter;
  Vec along{};
  for (size_t i = 0; i < lot.size(); ++i) {
    const Vec side = lot[(i + 1) % lot.size()] - lot[i];
    if (glm::length(side) > glm::length(along)) along = side;
  }
  along = glm::normalize(along);
  const Vec across{-along.y, along.x};
  const Box bounds = BoundsOf(lot);
  const Vec middle = (bounds.low + bounds.high) * .5;
  const int count = int(glm::length(bounds.high - middle) / kStep) + 1;
  const auto at = [&](double column, double row) {
    return middle + along * (column * kStep) + across * (row * kStep);
  };
  if (Mix(int64_t(block.anchor.x), int64_t(block.anchor.y), 0) % 2 == 0) {
    Rings beds;
    for (int row = -count; row < count; ++row)
      beds.push_back({at(-count, row), at(count, row), at(count, row + .5), at(-count, row + .5)});
    for (const Ring& bed : Intersect({lot}, beds)) sheet.Fill(bed, colour);
    return;
  }
  for (int row = -count; row <= count; ++row) {
    for (int column = -count; column <= count; ++column) {
      const Vec flower = at(column + row % 2 * .5, row);
      const Ring petals = Circle(flower, kFlower);
      if (!std::ranges::all_of(petals, [&](Vec petal) { return Contains(lot, petal); })) continue;
      for (int petal = 0; petal < 5; ++petal) {
        const double turn = petal * 2 * std::numbers::pi / 5;
        sheet.Fill(Circle(flower + Vec{std::cos(turn), std::sin(turn)} * (.6 * kFlower), .4 * kFlower),
                   colour);
      }
    }
  }
}

}  // namespace

// Draws the land section by section over a background of water. Rivers are gaps between the sections, and
// streets are gaps between the blocks.
std::string Town::Picture(int zoom, int x, int y) {
  const Box box = TileBox(zoom, x, y);
  Sheet picture(box);
  const double pixel = picture.metresPerPixel();
  const double rim =
      (kPixels * tiles::kShallows + 1) * pixel + 2 * kSpacing;  // for shallows, and for sections at the edge
  const auto whole = Japan().Outlines(Country::Whole, {box.low - rim, box.high + rim}, zoom < 15 ? pixel : 0);
  if (whole.empty()) return picture.Png();
  const Rings& land = whole.begin()->second;
  DrawShallows(land, picture);
  if (zoom < 11) {
    for (const Ring& ring : land) picture.Fill(ring, AreaOf(ring) > 0 ? kLand : kWater);
    return picture.Png();
  }

  const auto [low, high] = CellsIn(box);
  const double toBank = HalfWidth(Way::River) - 3;  // from the middle of a river
  // Rivers flow through the shallows, so that no shore crosses their mouths.
  for (int column = low.column; column <= high.column + 1; ++column) {
    if (WayOfColumn(column) != Way::River) continue;
    Ring river;
    for (int row = low.row; row <= high.row + 1; ++row) AddRoad(column, row, 0, 1, river);
    for (size_t i = 0; i + 1 < river.size(); ++i) picture.DrawWay(river[i], river[i + 1], toBank, kWater);
  }
  std::vector<Cell> cells;
  for (int column = low.column; column <= high.column; ++column) {
    for (int row = low.row; row <= high.row; ++row) {
      if (!IsLand(column, row)) continue;
      const Ring outline = SectionOutline(column, row);
      const Box bounds = BoundsOf(outline);
      if (!bounds.Meets(box)) continue;
      cells.push_back({column, row});
      const Way ways[] = {WayOfRow(row), WayOfColumn(column + 1), WayOfRow(row + 1), WayOfColumn(column)};
      std::vector<double> shores, streets;
      for (size_t i = 0; i < outline.size(); ++i) {
        const Way way = ways[i * 4 / outline.size()];
        shores.push_back(way == Way::River ? toBank : 0);
        streets.push_back(way == Way::Avenue ? HalfWidth(way) : shores.back());
      }
      const auto fill = [&, atSea = !Japan().IsWithoutCoast(bounds)](const Ring& ring, Colour colour) {
        if (!atSea) return picture.Fill(ring, colour);
        for (const Ring& part : Intersect({ring}, land)) picture.Fill(part, colour);
      };
      fill(Shrink(outline, shores, 0), kStreet);
      if (zoom < 14) fill(Shrink(outline, streets, 0), kLand);
    }
  }
  const auto drawWay = [&](Vec from, Vec to, double half, Colour colour) {
    if (Japan().IsLand(from) && Japan().IsLand(to)) picture.DrawWay(from, to, half, colour);
  };
  // Bridges for the main roads. Each lies at the corner of four sections, some of which may be beyond the
  // tile.
  for (int column = low.column; zoom > 13 && column <= high.column + 1; ++column) {
    if (WayOfColumn(column) != Way::River) continue;
    for (int row = low.row; row <= high.row + 1; ++row)
      drawWay(FromGrid(column - 0.12, row), FromGrid(column + 0.12, row), HalfWidth(WayOfRow(row)) - 2,
              kStreet);
  }
  for (const auto& [column, row] : cells) {
    if (zoom > 13) {
      const auto section = SectionAt(column, row);  // shared, because the cache may drop it
      for (const Block& block : section->blocks) {
        if (!BoundsOf(block.cell).Meets(box)) continue;
        picture.Fill(Shrink(block.lot, std::vector(block.lot.size(), -kPavementWidth), 0), kPavement);
        picture.Fill(block.lot, ColourOf(block.use));
        if (zoom > 16) DrawBeds(block, picture);
      }
    }
    if (WayOfRow(row) == Way::Railway) {
      Ring rails;
      AddRoad(column, row, 1, 0, rails);
      rails.push_back(FromGrid(column + 1, row));
      for (size_t i = 0; i + 1 < rails.size(); ++i) drawWay(rails[i], rails[i + 1], 4, kRails);
    }
  }
  return picture.Png();
}

}  // namespace town
