#include <algorithm>
#include <array>
#include <tuple>

#include "server/town/shape.h"

// Computes the intersection of two areas.
namespace town {

namespace {

// A point where the two outlines cross. `on` is its position on each outline: ring, side, and share of the
// side.
struct Crossing {
  Vec at;
  struct {
    size_t ring, side;
    double share;
  } on[2];
  size_t next[2] = {};  // the next crossing on the same ring
  bool enters = false;  // whether the first outline enters the second area here
  bool used = false;
};

std::vector<Crossing> CrossingsOf(const std::array<const Rings*, 2>& areas) {
  std::vector<Crossing> crossings;
  std::vector<size_t> near;  // sides of the first ring that may cross the second
  for (size_t i = 0; i < areas[0]->size(); ++i) {
    const Ring& one = (*areas[0])[i];
    const Box bounds = BoundsOf(one);
    for (size_t j = 0; j < areas[1]->size(); ++j) {
      const Ring& other = (*areas[1])[j];
      const Box around = BoundsOf(other);
      if (!around.Meets(bounds)) continue;
      near.clear();
      for (size_t k = 0; k < one.size(); ++k) {
        if (BoundsOf(std::array{one[k], one[(k + 1) % one.size()]}).Meets(around)) near.push_back(k);
      }
      for (size_t l = 0; l < other.size() && !near.empty(); ++l) {
        const Vec c = other[l], d = other[(l + 1) % other.size()];
        if (!BoundsOf(std::array{c, d}).Meets(bounds)) continue;
        for (const size_t k : near) {
          const Vec a = one[k], b = one[(k + 1) % one.size()];
          const double from = Cross(d - c, a - c), to = Cross(d - c, b - c);
          const double low = Cross(b - a, c - a), high = Cross(b - a, d - a);
          if ((from > 0) == (to > 0) || (low > 0) == (high > 0)) continue;
          const double share = from / (from - to);
          crossings.push_back({a + (b - a) * share, {{i, k, share}, {j, l, low / (low - high)}}});
          crossings.back().enters = to > 0;
        }
      }
    }
  }
  return crossings;
}

void Order(std::vector<Crossing>& crossings, int area) {
  std::vector<size_t> order(crossings.size());
  for (size_t i = 0; i < order.size(); ++i) order[i] = i;
  const auto place = [&](size_t i) {
    const auto& on = crossings[i].on[area];
    return std::tuple(on.ring, on.side, on.share);
  };
  std::ranges::sort(order, {}, place);
  for (size_t i = 0, first = 0; i < order.size(); ++i) {
    const bool isLast =
        i + 1 == order.size() || crossings[order[i + 1]].on[area].ring != crossings[order[i]].on[area].ring;
    crossings[order[i]].next[area] = order[isLast ? first : i + 1];
    if (isLast) first = i + 1;
  }
}

}  // namespace

bool Contains(const Rings& rings, Vec point) {
  return std::ranges::count_if(rings, [&](const Ring& ring) { return Contains(ring, point); }) % 2 == 1;
}

// Follows the first outline while it is inside the second area, then the second outline while it is inside
// the first area, and so on. The intersection is always on the left.
Rings Intersect(const Rings& one, const Rings& other) {
  const std::array<const Rings*, 2> areas{&one, &other};
  std::vector<Crossing> crossings = CrossingsOf(areas);
  Rings common;
  for (const int area : {0, 1}) {
    Order(crossings, area);
    for (size_t i = 0; i < areas[area]->size(); ++i) {
      const auto isOn = [&](const Crossing& crossing) { return crossing.on[area].ring == i; };
      const Ring& ring = (*areas[area])[i];
      if (std::ranges::none_of(crossings, isOn) && Contains(*areas[1 - area], ring[0]))
        common.push_back(ring);
    }
  }
  for (size_t first = 0; first < crossings.size(); ++first) {
    if (!crossings[first].enters || crossings[first].used) continue;
    Ring ring;
    int area = 0;
    for (size_t i = first; !crossings[i].used; area = 1 - area) {
      Crossing& from = crossings[i];
      from.used = true;
      ring.push_back(from.at);
      const Crossing& to = crossings[i = from.next[area]];
      const Ring& outline = (*areas[area])[from.on[area].ring];
      const auto &start = from.on[area], &end = to.on[area];
      const bool goesRound = end.side < start.side || (end.side == start.side && end.share <= start.share);
      const size_t sides = end.side + (goesRound ? outline.size() : 0) - start.side;
      for (size_t k = 1; k <= sides; ++k) ring.push_back(outline[(start.side + k) % outline.size()]);
    }
    if (ring.size() > 2) common.push_back(std::move(ring));
  }
  return common;
}

}  // namespace town
