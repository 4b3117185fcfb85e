#include "server/town/ground.h"

#include <cmath>
#include <numbers>

#include "server/town/chance.h"
#include "server/town/coast.h"

namespace town {

namespace {

constexpr int kRiverEvery = 15, kRailwayEvery = 13, kAvenueEvery = 3;

// Hills and valleys of the distortion, from whole districts turning to single crossings out of line. The
// slopes stay well below one together, so that the net never folds over itself.
Vec Bend(double u, double v) {
  const auto wave = [&](double length, double height, uint64_t salt) {
    return Vec{Waves(u / length, v / length, salt), Waves(u / length, v / length, salt + 1)} * height;
  };
  Vec bend = (wave(24, 2.4, 10) + wave(7, 0.7, 20) + wave(1, 0.07, 30)) * kSpacing;

  const double river = std::abs(u - std::round(u / kRiverEvery) * kRiverEvery);
  if (river < 4) bend.x += 420 * Waves(std::round(u / kRiverEvery), v / 3.1, 40) * (1 - river / 4);
  return bend;
}

// The coast runs along main roads, which cut the corners there: a crossing moves halfway to the line between
// its neighbours on the coast.
Vec ShoreAtCrossing(int column, int row) {
  const bool east = IsLand(column, row), west = IsLand(column - 1, row);
  const bool south_west = IsLand(column - 1, row - 1), south_east = IsLand(column, row - 1);
  const Vec ways[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
  const bool coast[] = {east != south_east, east != west, west != south_west, south_west != south_east};
  Vec sum;
  int count = 0;
  for (int i = 0; i < 4; ++i) {
    if (!coast[i]) continue;
    sum = sum + ways[i];
    ++count;
  }
  return count == 2 ? sum * 0.25 : Vec{};
}

// In steps of the grid. Roads between two crossings move with both.
Vec Shore(double u, double v) {
  const double left = std::floor(u), bottom = std::floor(v), x = u - left, y = v - bottom;
  const int column = int(left), row = int(bottom);
  const auto between = [&](int up) {
    const Vec from = ShoreAtCrossing(column, row + up);
    return x == 0 ? from : from * (1 - x) + ShoreAtCrossing(column + 1, row + up) * x;
  };
  return y == 0 ? between(0) : between(0) * (1 - y) + between(1) * y;
}

int Remainder(int value, int divisor) { return ((value % divisor) + divisor) % divisor; }

}  // namespace

Vec FromGrid(double u, double v) { return Vec{u, v} * kSpacing + Bend(u, v) + Shore(u, v) * kSpacing; }

Vec ToGrid(Vec ground) {
  Vec grid = ground * (1 / kSpacing);
  for (int i = 0; i < 12; ++i) grid = (ground - Bend(grid.x, grid.y)) * (1 / kSpacing);
  return grid;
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
