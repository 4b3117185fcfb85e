#pragma once

#include "server/town/shape.h"

namespace town {

// The net of main roads that everything else hangs on: a square grid, bent and stretched by smooth noise.
// Grid coordinates (u, v) have a crossing at every whole pair; a section is the ground between four of them.
// Ground coordinates are metres (500 a zoom-16 tile) east and north of the world map's south-west corner.

inline constexpr double kWorld = 500.0 * 65536;
inline constexpr double kSpacing = 450;  // between two main roads, on average

Vec FromGrid(double u, double v);
Vec ToGrid(Vec ground);

// A cell of the grid, by the crossing at its south-west corner.
struct Cell {
  int column = 0, row = 0;
  bool operator==(const Cell&) const = default;
};
Cell CellAt(Vec ground);

// What runs along the grid line x = column or y = row, and the half of its width.
enum class Way { Road, Avenue, Railway, River };
Way WayOfColumn(int column);
Way WayOfRow(int row);
double HalfWidth(Way way);
// Where an avenue crosses the railway, at the crossing of these lines.
inline bool HasStation(int column, int row) {
  return WayOfRow(row) == Way::Railway && WayOfColumn(column) == Way::Avenue;
}

struct Place {
  double lat = 0, lng = 0;
};
Place ToPlace(Vec ground);
Vec FromPlace(Place place);

// The ground that a map tile covers.
Box TileBox(int zoom, int x, int y);

}  // namespace town
