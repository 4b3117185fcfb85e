#include <algorithm>
#include <cmath>
#include <numeric>

#include "server/town/shape.h"

// Cuts areas with holes into triangles.
namespace town {

namespace {

bool InTriangle(Vec p, Vec a, Vec b, Vec c) {
  return Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0 && Cross(a - c, p - c) >= 0;
}

Ring AllPoints(const Rings& rings) {
  Ring points;
  for (const Ring& ring : rings) points.insert(points.end(), ring.begin(), ring.end());
  return points;
}

}  // namespace

std::vector<Rings> PartsOf(const Rings& rings) {
  std::vector<Rings> parts;
  for (const Ring& ring : rings) {
    if (AreaOf(ring) > 0) parts.push_back({ring});
  }
  for (const Ring& hole : rings) {
    if (AreaOf(hole) >= 0) continue;
    // Finds the smallest outline around the hole, because an island in a lake may have its own lake.
    Rings* around = nullptr;
    for (Rings& part : parts) {
      if (Contains(part[0], hole[0]) && (around == nullptr || AreaOf(part[0]) < AreaOf(around->front())))
        around = &part;
    }
    if (around != nullptr) around->push_back(hole);
  }
  return parts;
}

// Connects the nearest hole first, at its nearest point, so that nothing can lie in between.
std::vector<int> Join(const Rings& part) {
  const Ring points = AllPoints(part);
  std::vector<int> line(part[0].size());
  std::iota(line.begin(), line.end(), 0);
  struct Hole {
    int first, count;
  };
  std::vector<Hole> holes;
  int first = int(line.size());
  for (size_t i = 1; i < part.size(); ++i) {
    holes.push_back({first, int(part[i].size())});
    first += int(part[i].size());
  }
  while (!holes.empty()) {
    double least = 1e300;
    size_t next = 0, from = 0;
    int to = 0;
    for (size_t hole = 0; hole < holes.size(); ++hole) {
      for (int point = 0; point < holes[hole].count; ++point) {
        for (size_t i = 0; i < line.size(); ++i) {
          const Vec way = points[holes[hole].first + point] - points[line[i]];
          if (const double distance = glm::dot(way, way); distance < least) {
            least = distance;
            next = hole;
            from = i;
            to = point;
          }
        }
      }
    }
    std::vector<int> detour;
    for (int i = 0; i <= holes[next].count; ++i)
      detour.push_back(holes[next].first + (to + i) % holes[next].count);
    detour.push_back(line[from]);
    line.insert(line.begin() + std::ptrdiff_t(from) + 1, detour.begin(), detour.end());
    holes.erase(holes.begin() + std::ptrdiff_t(next));
  }
  return line;
}

// Cuts off one ear after another: a corner whose triangle contains no other point of the outline.
std::vector<int> Triangulate(const Rings& part) {
  const std::vector<int> line = Join(part);
  const Ring points = AllPoints(part);
  Ring ring;
  for (int point : line) ring.push_back(points[point]);
  std::vector<int> result, left(ring.size());
  std::iota(left.begin(), left.end(), 0);
  result.reserve(ring.size() * 3);
  size_t i = 0, tried = 0;
  while (left.size() > 3) {
    const size_t count = left.size();
    const size_t before = (i + count - 1) % count, after = (i + 1) % count;
    const Vec a = ring[left[before]], b = ring[left[i]], c = ring[left[after]];
    const double turn = Cross(b - a, c - b);
    bool ear = turn > 0;
    if (ear) {
      for (int other : left) {
        const Vec p = ring[other];
        if (p != a && p != b && p != c && InTriangle(p, a, b, c)) {
          ear = false;
          break;
        }
      }
    }
    // Corners without an area can always be cut off. If a full round finds no ear, the outline touches
    // itself, and any corner will do.
    if (ear || turn == 0 || tried > count) {
      if (turn > 0) result.insert(result.end(), {left[before], left[after], left[i]});
      left.erase(left.begin() + i);
      if (i >= left.size()) i = 0;
      tried = 0;
    } else {
      i = after;
      ++tried;
    }
  }
  if (Cross(ring[left[1]] - ring[left[0]], ring[left[2]] - ring[left[0]]) > 0) {
    result.insert(result.end(), {left[0], left[2], left[1]});
  }
  for (int& index : result) index = line[index];
  return result;
}

}  // namespace town
