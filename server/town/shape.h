#pragma once

#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <span>
#include <vector>

namespace town {

using Vec = glm::dvec2;

inline double Cross(Vec a, Vec b) { return a.x * b.y - a.y * b.x; }

// A simple polygon, counter-clockwise, without a repeated first point.
using Ring = std::vector<Vec>;
// The outlines of an area. Clockwise rings are holes.
using Rings = std::vector<Ring>;

struct Box {
  Vec low, high;
  bool Meets(const Box& o) const {
    return low.x <= o.high.x && o.low.x <= high.x && low.y <= o.high.y && o.low.y <= high.y;
  }
};

Box BoundsOf(std::span<const Vec> points);
Box BoundsOf(const Rings& rings);  // needs at least one ring
double AreaOf(const Ring& ring);   // negative if the ring is clockwise
bool Contains(const Ring& ring, Vec point);
bool Contains(const Rings& rings, Vec point);

// Returns a point clearly inside the ring, as close to its middle as the shape allows.
Vec PointInside(const Ring& ring);

// Returns the part of an area inside the box. Points on a side have its exact coordinate, and boxes that
// share a side get identical points there.
Rings Clip(const Rings& rings, const Box& box);

// Returns the intersection of two areas. Their outlines may cross, but must not coincide.
Rings Intersect(const Rings& one, const Rings& other);

// Splits an area into connected parts. Each consists of its outline, followed by its holes.
std::vector<Rings> PartsOf(const Rings& rings);

// Returns a single line around a part and all its holes, which it connects by double lines. The numbers are
// those of the points, counted through all rings.
std::vector<int> Join(const Rings& part);

// Returns three indices for each triangle, clockwise. Points are counted through all rings of the part.
std::vector<int> Triangulate(const Rings& part);

// Moves every side (from point i to the next) inwards by its distance, and cuts off sharp corners. Returns
// nothing if the result is too small for a block.
Ring Shrink(const Ring& ring, const std::vector<double>& distances, double corner);

}  // namespace town
