#include "server/town/ground.h"

#include <cmath>
#include <numbers>

#include "server/town/chance.h"

namespace town {

namespace {

constexpr int kRiverEvery = 15, kRailwayEvery = 13, kAvenueEvery = 3;

// Returns how far the grid is displaced at a point. Adds waves of three lengths, from whole districts down to
// single crossings. Their total slope stays below 1; otherwise the grid would fold over itself.
Vec Bend(double u, double v) {
  const auto wave = [&](double length, double height, uint64_t salt) {
    return Vec{Waves(u / length, v / length, salt), Waves(u / length, v / length, salt + 1)} * height;
  };
  Vec bend = (wave(24, 2.4, 10) + wave(7, 0.7, 20) + wave(1, 0.07, 30)) * kSpacing;

  const double river = std::abs(u - std::round(u / kRiverEvery) * kRiverEvery);
  if (river < 4) bend.x += 420 * Waves(std::round(u / kRiverEvery), v / 3.1, 40) * (1 - river / 4);
  return bend;
}

int Remainder(int value, int divisor) { return ((value % divisor) + divisor) % divisor; }

}  // namespace

Vec FromGrid(double u, double v) { return Vec{u, v} * kSpacing + Bend(u, v); }

Vec ToGrid(Vec ground) {
  Vec grid = ground * (1 / kSpacing);
  for (int i = 0; i < 12; ++i) grid = (ground - Bend(grid.x, grid.y)) * (1 / kSpacing);
  return grid;
}

Cell CellAt(Vec ground) {
  const Vec grid = ToGrid(ground);
  return {int(std::floor(grid.x)), int(std::floor(grid.y))};
}

Way WayOfColumn(int column) {
  if (Remainder(column, kRiverEvery) == 0) return Way::River;
  return Remainder(column, kAvenueEvery) == 1 ? Way::Avenue : Way::Road;
}

Way WayOfRow(int row) {
  if (Remainder(row, kRailwayEvery) == 5) return Way::Railway;
  return Remainder(row, kAvenueEvery) == 0 ? Way::Avenue : Way::Road;
}

double HalfWidth(Way way) {
  switch (way) {
    case Way::River:
      return 42;
    case Way::Railway:
      return 10;
    case Way::Avenue:
      return 10;
    case Way::Road:
      return 6;
  }
  return 0;
}

Place ToPlace(Vec ground) {
  const double north = (ground.y / kWorld - 0.5) * 2 * std::numbers::pi;
  return {std::atan(std::sinh(north)) * 180 / std::numbers::pi, (ground.x / kWorld - 0.5) * 360};
}

Vec FromPlace(Place place) {
  const double north = std::asinh(std::tan(place.lat * std::numbers::pi / 180));
  return {(place.lng / 360 + 0.5) * kWorld, (north / (2 * std::numbers::pi) + 0.5) * kWorld};
}

Box TileBox(int zoom, int x, int y) {
  const double side = std::ldexp(kWorld, -zoom);
  return {{x * side, kWorld - (y + 1) * side}, {(x + 1) * side, kWorld - y * side}};
}

}  // namespace town
