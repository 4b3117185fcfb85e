#include <cmath>
#include <numbers>

#include "server/town/canvas.h"
#include "server/town/town.h"

namespace town {

namespace {

constexpr int kCell = 128;
constexpr Colour kNothing{255, 255, 255, 0}, kWhite{255, 253, 248};

// Draws in a cell, in shares of its side from the upper left corner.
class Cell {
 public:
  Cell(Canvas& canvas, int number, Colour colour)
      : canvas_(canvas), corner_{double(number % 2), double(number / 2)} {
    Disc({0.5, 0.5}, 0.47, kWhite);
    Disc({0.5, 0.5}, 0.41, colour);
  }
  void Disc(Vec centre, double radius, Colour colour) {
    constexpr int kCorners = 48;
    Ring ring;
    for (int i = 0; i < kCorners; ++i) {
      const double turn = i * 2 * std::numbers::pi / kCorners;
      ring.push_back(centre + Vec{std::cos(turn), std::sin(turn)} * radius);
    }
    Fill(ring, colour);
  }
  void Bar(double left, double top, double right, double bottom, Colour colour = kWhite) {
    Fill({{left, top}, {right, top}, {right, bottom}, {left, bottom}}, colour);
  }
  void Fill(const Ring& ring, Colour colour = kWhite) {
    Ring pixels;
    for (Vec p : ring) pixels.push_back((corner_ + p) * kCell);
    canvas_.Fill(pixels, colour);
  }

 private:
  Canvas& canvas_;
  Vec corner_;
};

}  // namespace

std::string PoiIcons() {
  constexpr Colour kGreen{86, 148, 84}, kBrown{150, 118, 88}, kRed{196, 88, 66}, kBlue{74, 122, 166};
  Canvas canvas(2 * kCell, 2 * kCell, kNothing);

  Cell tree(canvas, 0, kGreen);
  tree.Disc({0.5, 0.40}, 0.17, kWhite);
  tree.Disc({0.39, 0.49}, 0.12, kWhite);
  tree.Disc({0.61, 0.49}, 0.12, kWhite);
  tree.Bar(0.465, 0.5, 0.535, 0.74);

  Cell flag(canvas, 1, kBrown);
  flag.Bar(0.34, 0.25, 0.39, 0.75);
  flag.Fill({{0.39, 0.27}, {0.70, 0.38}, {0.39, 0.50}});

  Cell gate(canvas, 2, kRed);
  gate.Fill({{0.22, 0.29}, {0.5, 0.33}, {0.78, 0.29}, {0.76, 0.38}, {0.5, 0.41}, {0.24, 0.38}});
  gate.Bar(0.28, 0.47, 0.72, 0.53);
  gate.Bar(0.34, 0.38, 0.41, 0.74);
  gate.Bar(0.59, 0.38, 0.66, 0.74);

  Cell train(canvas, 3, kBlue);
  train.Fill({{0.36, 0.26},
              {0.64, 0.26},
              {0.69, 0.32},
              {0.69, 0.62},
              {0.64, 0.67},
              {0.36, 0.67},
              {0.31, 0.62},
              {0.31, 0.32}});
  train.Bar(0.37, 0.34, 0.63, 0.48, kBlue);
  train.Disc({0.40, 0.57}, 0.035, kBlue);
  train.Disc({0.60, 0.57}, 0.035, kBlue);
  train.Fill({{0.36, 0.67}, {0.42, 0.67}, {0.37, 0.76}, {0.31, 0.76}});
  train.Fill({{0.58, 0.67}, {0.64, 0.67}, {0.69, 0.76}, {0.63, 0.76}});
  return canvas.Png();
}

}  // namespace town
