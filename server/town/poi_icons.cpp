#include "server/town/canvas.h"
#include "server/town/town.h"

namespace town {

namespace {

constexpr int kCell = 128;
constexpr Colour kNothing{255, 255, 255, 0}, kIvory{255, 253, 248};

// Lengths are shares of the cell's side.
Brush AddCell(Canvas& canvas, int number, Colour colour) {
  Brush cell(canvas, Vec{double(number % 2), double(number / 2)} * kCell, kCell);
  cell.Disc({0.5, 0.5}, 0.47, kIvory);
  cell.Disc({0.5, 0.5}, 0.41, colour);
  return cell;
}

}  // namespace

std::string PoiIcons() {
  constexpr Colour kGreen{86, 148, 84}, kBrown{150, 118, 88}, kRed{196, 88, 66}, kBlue{74, 122, 166},
      kGrey{108, 116, 124}, kYellow{226, 176, 64};
  Canvas canvas(2 * kCell, 2 * kCell, kNothing);

  Brush flag = AddCell(canvas, 1, kBrown);
  flag.Bar(0.34, 0.25, 0.39, 0.75, kIvory);
  flag.Fill({{0.39, 0.27}, {0.70, 0.38}, {0.39, 0.50}}, kIvory);

  Brush light = AddCell(canvas, 2, kGrey);
  light.Fill({{0.17, 0.38}, {0.83, 0.38}, {0.83, 0.62}, {0.17, 0.62}}, kIvory);
  light.Disc({0.29, 0.5}, 0.08, kGreen);
  light.Disc({0.5, 0.5}, 0.08, kYellow);
  light.Disc({0.71, 0.5}, 0.08, kRed);

  Brush train = AddCell(canvas, 3, kBlue);
  train.Fill({{0.36, 0.26},
              {0.64, 0.26},
              {0.69, 0.32},
              {0.69, 0.62},
              {0.64, 0.67},
              {0.36, 0.67},
              {0.31, 0.62},
              {0.31, 0.32}},
             kIvory);
  train.Bar(0.37, 0.34, 0.63, 0.48, kBlue);
  train.Disc({0.40, 0.57}, 0.035, kBlue);
  train.Disc({0.60, 0.57}, 0.035, kBlue);
  train.Fill({{0.36, 0.67}, {0.42, 0.67}, {0.37, 0.76}, {0.31, 0.76}}, kIvory);
  train.Fill({{0.58, 0.67}, {0.64, 0.67}, {0.69, 0.76}, {0.63, 0.76}}, kIvory);
  return canvas.Png();
}

}  // namespace town
