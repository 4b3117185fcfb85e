#include "server/town/lakes.h"

#include <algorithm>
#include <cmath>

#include "server/town/ground.h"

namespace town {

Lakes::Lakes(const std::filesystem::path& file) : file_(file) {
  file_.Read(points_);
  file_.Read(sizes_);
  file_.Read(lakes_);
  file_.Read(rings_);
  file_.Read(changes_);
  file_.Read(ferries_);
  file_.Read(names_);
}

std::vector<Lakes::Lake> Lakes::In(const Box& box) const {
  std::vector<Lake> found;
  for (const LakeRow& lake : lakes_) {
    const Box bounds = lake.bounds.ground();
    if (!bounds.Meets(box)) continue;
    const Vec size = bounds.high - bounds.low;
    found.push_back({int(&lake - lakes_.data()), NameAt(names_, lake.name), lake.middle.ground(),
                     std::max(size.x, size.y)});
  }
  return found;
}

bool Lakes::IsWater(Vec ground) const {
  for (size_t lake = 0; lake < lakes_.size(); ++lake) {
    if (IsWater(int(lake), ground)) return true;
  }
  return false;
}

bool Lakes::IsWater(int lake, Vec ground) const {
  const LakeRow& row = lakes_[size_t(lake)];
  if (!row.bounds.ground().Meets({ground, ground})) return false;
  bool inside = false;
  for (const RingRow& ring : rings_.subspan(row.first, row.rings)) {
    for (uint32_t i = ring.first; i < ring.first + ring.count; ++i) {
      const Vec a = points_[i].ground(), b = points_[i + 1].ground();
      if ((a.y > ground.y) != (b.y > ground.y) &&
          ground.x < a.x + (b.x - a.x) * (ground.y - a.y) / (b.y - a.y)) {
        inside = !inside;
      }
    }
  }
  return inside;
}

Rings Lakes::LandAround(const Box& box, double detail) const {
  const int size = SizeOf(detail);
  Rings land;
  for (const LakeRow& lake : lakes_) {
    if (!lake.bounds.ground().Meets(box)) continue;
    for (const RingRow& row : rings_.subspan(lake.first, lake.rings)) {
      if (std::abs(row.area) < detail * detail) continue;
      Ring ring;
      for (uint32_t i = row.first + row.count; i > row.first; --i) {
        if (sizes_[i] >= size) ring.push_back(points_[i].ground());
      }
      land.push_back(std::move(ring));
    }
  }
  if (!land.empty())
    land.push_back(
        {{-kWorld, -kWorld}, {2 * kWorld, -kWorld}, {2 * kWorld, 2 * kWorld}, {-kWorld, 2 * kWorld}});
  return land;
}

std::optional<Lakes::Change> Lakes::ChangeOf(int region) const {
  const auto change = std::ranges::lower_bound(changes_, uint32_t(region), {}, &ChangeRow::region);
  if (change == changes_.end() || int(change->region) != region) return std::nullopt;
  return Change{change->water, change->middle.ground()};
}

}  // namespace town
