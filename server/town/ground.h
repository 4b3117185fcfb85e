#pragma once

#include "server/town/shape.h"

namespace town {

// The grid of main roads, on which everything else is based: squares that are bent and stretched by smooth
// noise. Grid coordinates (u, v) have a crossing at each pair of whole numbers; a section is the ground
// between four crossings. Ground coordinates are metres (500 for a zoom-16 tile) east and north of the world
// map's south-west corner.

inline constexpr double kWorld = 500.0 * 65536;
inline constexpr double kSpacing = 450;  // average distance between main roads in metres

Vec FromGrid(double u, double v);
Vec ToGrid(Vec ground);

// A cell of the grid, identified by the crossing at its south-west corner.
struct Cell {
  int column = 0, row = 0;
  bool operator==(const Cell&) const = default;
};
Cell CellAt(Vec ground);

// The kind of way that runs along a line of the grid.
enum class Way { Road, Avenue, Railway, River };
Way WayOfColumn(int column);
Way WayOfRow(int row);
double HalfWidth(Way way);
// Whether there is a station at the crossing: that is where an avenue meets the railway.
inline bool HasStation(int column, int row) {
  return WayOfRow(row) == Way::Railway && WayOfColumn(column) == Way::Avenue;
}

struct Place {
  double lat = 0, lng = 0;
};
Place ToPlace(Vec ground);
Vec FromPlace(Place place);

// Returns the area that a map tile covers.
Box TileBox(int zoom, int x, int y);

}  // namespace town
