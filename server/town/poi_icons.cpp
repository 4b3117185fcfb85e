#include "server/town/canvas.h"
#include "server/town/town.h"

namespace town {

namespace {

constexpr int kCell = 128;
constexpr Colour kNothing{255, 255, 255, 0}, kIvory{255, 253, 248};

// Adds the background of an icon. The units of the brush are the sides of its cell.
Brush AddCell(Canvas& canvas, int number, Colour colour) {
  Brush cell(canvas, Vec{number % 2 * kCell, number / 2 * kCell}, kCell);
  cell.Disc({0.5, 0.5}, 0.47, kIvory);
  cell.Disc({0.5, 0.5}, 0.41, colour);
  return cell;
}

}  // namespace

std::string PoiIcons() {
  constexpr Colour kGreen{86, 148, 84}, kBrown{150, 118, 88}, kRed{196, 88, 66}, kGrey{108, 116, 124},
      kYellow{226, 176, 64};
  Canvas canvas(2 * kCell, 2 * kCell, kNothing);

  Brush flag = AddCell(canvas, 0, kBrown);
  flag.Bar(0.34, 0.25, 0.39, 0.75, kIvory);
  flag.Fill({{0.39, 0.27}, {0.70, 0.38}, {0.39, 0.50}}, kIvory);

  Brush light = AddCell(canvas, 1, kGrey);
  light.Fill({{0.17, 0.38}, {0.83, 0.38}, {0.83, 0.62}, {0.17, 0.62}}, kIvory);
  light.Disc({0.29, 0.5}, 0.08, kGreen);
  light.Disc({0.5, 0.5}, 0.08, kYellow);
  light.Disc({0.71, 0.5}, 0.08, kRed);
  return canvas.Png();
}

}  // namespace town
