#pragma once

#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <span>
#include <vector>

namespace town {

using Vec = glm::dvec2;

inline double Cross(Vec a, Vec b) { return a.x * b.y - a.y * b.x; }

// A simple polygon, counter-clockwise, its first point not repeated.
using Ring = std::vector<Vec>;
// What bounds an area. Clockwise rings are holes in it.
using Rings = std::vector<Ring>;

struct Box {
  Vec low, high;
  bool Meets(const Box& o) const {
    return low.x <= o.high.x && o.low.x <= high.x && low.y <= o.high.y && o.low.y <= high.y;
  }
};

Box BoundsOf(std::span<const Vec> points);
Box BoundsOf(const Rings& rings);  // of one at least
double AreaOf(const Ring& ring);   // negative when the ring runs clockwise
bool Contains(const Ring& ring, Vec point);
bool Contains(const Rings& rings, Vec point);

// A point well inside the ring, as near to its middle as its form allows.
Vec PointInside(const Ring& ring);

// The area inside the box. Points on a side of the box have its exact coordinate, and two boxes that share a
// side get equal points there.
Rings Clip(const Rings& rings, const Box& box);

// The ground that two areas have in common. Their outlines may cross, but not run along each other.
Rings Intersect(const Rings& one, const Rings& other);

// The connected parts of an area, each with its outline first, then its holes.
std::vector<Rings> PartsOf(const Rings& rings);

// One line around a part and all its holes, which runs twice between them: the numbers of its points, counted
// through all rings.
std::vector<int> Join(const Rings& part);

// Three indices a triangle, each clockwise. Points are counted through all rings of the part.
std::vector<int> Triangulate(const Rings& part);

// Moves every side (from point i to the next) inwards by its own distance and cuts sharp corners off.
// Empty when nothing worth a block is left.
Ring Shrink(const Ring& ring, const std::vector<double>& distances, double corner);

}  // namespace town
