#include "screens/home/shown_way.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/services/fixes.h"
#include "tiles/convert.h"

namespace screens {

namespace {

using Point = ShownWay::Points::value_type;

engine::GeoPoint PlaceOf(const Point& point) { return {point.lat, point.lng}; }

// Whether nobody goes this way on foot.
bool IsRide(const Point& from, const Point& to) {
  constexpr double kFastest = 400. / 60, kMinute = 60;  // metres per second; seconds
  const double seconds = static_cast<double>(to.timestamp - from.timestamp) / 1000;
  return glm::length(engine::Way(PlaceOf(from), PlaceOf(to))) > kFastest * std::max(kMinute, seconds);
}

}  // namespace

// At rest, the errors of a receiver add up to kilometres, so only places count that are some way apart.
ShownWay::ShownWay(Points points)
    : start_(PlaceOf(points.front())), places_{{glm::vec3(0), points.front().radius, 0}} {
  constexpr float kApart = 50;
  for (const Point& point : points) {
    const glm::vec3 position = tiles::Convert::CalculateWorldPosition(start_, PlaceOf(point));
    const float step = glm::distance(places_.back().position, position);
    if (step <= kApart && &point != &points.back()) continue;
    places_.push_back({position, point.radius, length() + step});
    southWest_ = glm::min(southWest_, position);
    northEast_ = glm::max(northEast_, position);
  }
}

ShownWay ShownWay::Choose(Points walk) {
  constexpr std::uint64_t kMinute = 60'000;  // milliseconds
  constexpr float kAsLong = .9f;
  ShownWay longest(walk.last(1));
  const auto compare = [&](auto begin, auto end) {
    if (begin == end) return;
    ShownWay part({begin, end});
    if (part.length() > kAsLong * longest.length()) longest = std::move(part);
  };
  auto begin = walk.begin();
  for (auto before = begin, point = begin + 1; point < walk.end(); ++point) {
    while (before + 1 < point && before->timestamp + kMinute < point->timestamp) ++before;
    if (!IsRide(*before, *point)) continue;
    compare(begin, std::max(begin, before + 1));
    begin = point;
  }
  compare(begin, walk.end());
  return longest;
}

ShownWay::Place ShownWay::At(float gone) const {
  const auto next = std::ranges::lower_bound(places_, gone, {}, &Place::gone);
  if (next == places_.begin()) return places_.front();
  if (next == places_.end()) return places_.back();
  const Place& last = next[-1];
  const float share = (gone - last.gone) / (next->gone - last.gone);
  return {glm::mix(last.position, next->position, share), next->radius, gone};
}

}  // namespace screens
