#include "server/town/shape.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <glm/common.hpp>
#include <numeric>

namespace town {

namespace {

// One side of a box, which cuts off the ground beyond it: points with sign * (coordinate - value) <= 0 are
// kept.
struct Limit {
  double Vec::* axis;
  double Vec::* other;
  double value;
  double sign;

  bool Keeps(Vec p) const { return sign * (p.*axis - value) <= 0; }

  // Returns the point where a line crosses the limit. It is always computed from the same end, so that both
  // neighbours of the limit get identical points.
  Vec Crossing(Vec a, Vec b) const {
    if (a.*axis > b.*axis) std::swap(a, b);
    Vec result{};
    result.*axis = value;
    result.*other = a.*other + (b.*other - a.*other) * ((value - a.*axis) / (b.*axis - a.*axis));
    return result;
  }
};

// Cuts an area at a limit. Each outline is cut into stretches that begin and end on the limit. Parts of the
// limit, followed counter-clockwise, connect them into closed outlines again.
Rings ClipAt(const Rings& rings, const Limit& limit) {
  Rings parts, stretches;
  for (const Ring& ring : rings) {
    const size_t count = ring.size();
    size_t start = 0;
    while (start < count && (limit.Keeps(ring[(start + count - 1) % count]) || !limit.Keeps(ring[start])))
      ++start;
    if (start == count) {
      if (limit.Keeps(ring[0])) parts.push_back(ring);
      continue;
    }
    for (size_t i = 0; i < count; ++i) {
      const Vec before = ring[(start + i + count - 1) % count], here = ring[(start + i) % count];
      const bool was = limit.Keeps(before), is = limit.Keeps(here);
      if (!was && is) stretches.push_back({limit.Crossing(before, here)});
      if (was && !is) stretches.back().push_back(limit.Crossing(before, here));
      if (is) stretches.back().push_back(here);
    }
  }

  // Position along the limit in the direction of the outline: +y on the right side, -x at the top, and so on.
  const bool rising = (limit.axis == &Vec::x) == (limit.sign > 0);
  const auto along = [&](Vec p) { return rising ? p.*limit.other : -(p.*limit.other); };
  std::vector<size_t> entries(stretches.size());
  std::iota(entries.begin(), entries.end(), size_t(0));
  std::sort(entries.begin(), entries.end(),
            [&](size_t a, size_t b) { return along(stretches[a].front()) < along(stretches[b].front()); });
  const auto next = [&](size_t stretch) {
    const double leave = along(stretches[stretch].back());
    for (size_t entry : entries) {
      if (along(stretches[entry].front()) >= leave) return entry;
    }
    return entries.front();
  };
  std::vector<bool> used(stretches.size());
  for (size_t first = 0; first < stretches.size(); ++first) {
    Ring part;
    for (size_t s = first; !used[s]; s = next(s)) {
      used[s] = true;
      part.insert(part.end(), stretches[s].begin(), stretches[s].end());
    }
    if (part.size() > 2) parts.push_back(std::move(part));
  }
  return parts;
}

}  // namespace

Box BoundsOf(std::span<const Vec> points) {
  Box box{points[0], points[0]};
  for (Vec p : points) {
    box.low = glm::min(box.low, p);
    box.high = glm::max(box.high, p);
  }
  return box;
}

Box BoundsOf(const Rings& rings) {
  std::vector<Vec> corners;
  for (const Ring& ring : rings) {
    const Box bounds = BoundsOf(ring);
    corners.insert(corners.end(), {bounds.low, bounds.high});
  }
  return BoundsOf(corners);
}

double AreaOf(const Ring& ring) {
  double twice = 0;
  for (size_t i = 1; i + 1 < ring.size(); ++i) twice += Cross(ring[i] - ring[0], ring[i + 1] - ring[0]);
  return twice / 2;
}

bool Contains(const Ring& ring, Vec point) {
  bool inside = false;
  for (size_t i = 0, j = ring.size() - 1; i < ring.size(); j = i++) {
    const Vec a = ring[i], b = ring[j];
    if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y)) {
      inside = !inside;
    }
  }
  return inside;
}

Vec PointInside(const Ring& ring) {
  Vec sum{};
  double total = 0;
  for (size_t i = 1; i + 1 < ring.size(); ++i) {
    const double area = Cross(ring[i] - ring[0], ring[i + 1] - ring[0]);
    sum = sum + (ring[i] - ring[0] + (ring[i + 1] - ring[0])) * (area / 3);
    total += area;
  }
  const Vec centre = ring[0] + sum * (1 / total);
  if (Contains(ring, centre)) return centre;

  const std::vector<int> indices = Triangulate({ring});
  Vec best = ring[0];
  double most = -1;
  for (size_t i = 0; i < indices.size(); i += 3) {
    const Vec a = ring[indices[i]], b = ring[indices[i + 1]], c = ring[indices[i + 2]];
    if (const double area = std::abs(Cross(b - a, c - a)); area > most) {
      most = area;
      best = (a + b + c) * (1.0 / 3);
    }
  }
  return best;
}

Rings Clip(const Rings& rings, const Box& box) {
  Rings parts = rings;
  for (const Limit& limit : {Limit{&Vec::x, &Vec::y, box.low.x, -1}, Limit{&Vec::x, &Vec::y, box.high.x, 1},
                             Limit{&Vec::y, &Vec::x, box.low.y, -1}, Limit{&Vec::y, &Vec::x, box.high.y, 1}})
    parts = ClipAt(parts, limit);
  return parts;
}

Ring Shrink(const Ring& ring, const std::vector<double>& distances, double corner) {
  struct Side {
    Vec from, along;
  };
  std::vector<Side> sides;
  sides.reserve(ring.size());
  for (size_t i = 0; i < ring.size(); ++i) {
    const Vec way = ring[(i + 1) % ring.size()] - ring[i];
    const double length = glm::length(way);
    if (length < 0.5) continue;
    const Vec along = way * (1 / length);
    sides.push_back({ring[i] + Vec{-along.y, along.x} * distances[i], along});
  }

  // Leaves out the first side that runs backwards because it was too short for the movement, and searches
  // again.
  Ring moved;
  moved.reserve(sides.size());
  while (sides.size() >= 3) {
    const size_t count = sides.size();
    moved.clear();
    for (size_t i = 0; i < count; ++i) {
      const Side &a = sides[(i + count - 1) % count], &b = sides[i];
      const double turn = Cross(a.along, b.along);
      moved.push_back(std::abs(turn) < 0.05 ? b.from
                                            : a.from + a.along * (Cross(b.from - a.from, b.along) / turn));
    }
    size_t worst = count;
    double shortest = 1;
    for (size_t i = 0; i < count; ++i) {
      const double length = glm::dot(moved[(i + 1) % count] - moved[i], sides[i].along);
      if (length < shortest) {
        shortest = length;
        worst = i;
      }
    }
    if (worst == count) break;
    sides.erase(sides.begin() + worst);
  }
  if (sides.size() < 3 || AreaOf(moved) < 200) return {};

  Ring result;
  result.reserve(moved.size() * 2);
  for (size_t i = 0; i < moved.size(); ++i) {
    const Vec here = moved[i], back = moved[(i + moved.size() - 1) % moved.size()] - here,
              ahead = moved[(i + 1) % moved.size()] - here;
    const double room = std::min(glm::length(back), glm::length(ahead));
    const bool sharp =
        glm::dot(back, ahead) > -0.8 * glm::length(back) * glm::length(ahead) && Cross(ahead, back) > 0;
    if (!sharp || room < 4 * corner) {
      result.push_back(here);
    } else {
      result.push_back(here + back * (corner / glm::length(back)));
      result.push_back(here + ahead * (corner / glm::length(ahead)));
    }
  }
  return result;
}

}  // namespace town
