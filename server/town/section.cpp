#include "server/town/section.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "server/town/chance.h"
#include "server/town/region.h"

namespace town {

namespace {

constexpr int kBends = 4;  // pieces of a main road between two crossings

// A corner of ground that is still to be divided. `street` is half the width of the street that leads from it
// to the next corner.
struct Corner {
  Vec at;
  double street;
};
using Ground = std::vector<Corner>;

Ring RingOf(const Ground& ground) {
  Ring ring;
  ring.reserve(ground.size());
  for (const Corner& c : ground) ring.push_back(c.at);
  return ring;
}

struct Halves {
  Ground left, right;
};

// Divides the ground by a slightly bent street along the line through `point`. Returns nothing if the line
// crosses the outline more than twice.
std::optional<Halves> Cut(const Ground& ground, Vec point, Vec way, double street, double bend) {
  const size_t count = ground.size();
  std::vector<size_t> crossed;
  Vec ends[2];
  for (size_t i = 0; i < count; ++i) {
    const Vec a = ground[i].at, b = ground[(i + 1) % count].at;
    const double sa = Cross(way, a - point), sb = Cross(way, b - point);
    if ((sa > 0) == (sb > 0)) continue;
    if (crossed.size() == 2) return std::nullopt;
    ends[crossed.size()] = a + (b - a) * (sa / (sa - sb));
    crossed.push_back(i);
  }
  if (crossed.size() != 2) return std::nullopt;

  const Vec across = ends[1] - ends[0];
  const Vec middle = ends[0] + across * 0.5 + Vec{-across.y, across.x} * (bend / glm::length(across));
  const auto half = [&](int from, int to) {
    Ground result;
    result.reserve(count + 3);
    result.push_back({ends[from], ground[crossed[from]].street});
    for (size_t i = crossed[from]; i != crossed[to];) {
      i = (i + 1) % count;
      result.push_back(ground[i]);
    }
    result.push_back({ends[to], street});
    result.push_back({middle, street});
    return result;
  };
  return Halves{half(0, 1), half(1, 0)};
}

// Divides the ground by streets until the blocks are small enough. Streets of the same depth are nearly
// parallel in the whole section, so that most of them continue on the other side of older streets, with a
// small offset.
class Builder {
 public:
  Builder(int column, int row, const Ring& outline) : column_(column), row_(row), chance_(column, row, 100) {
    const Vec south = outline[kBends] - outline[0], north = outline[2 * kBends] - outline[3 * kBends];
    const double tilt = std::atan2((south + north).y, (south + north).x) +
                        chance_.Between(-1, 1) * (chance_.Next() < 0.3 ? 0.4 : 0.07);
    east_ = {std::cos(tilt), std::sin(tilt)};
    // Blocks vary in size over a few kilometres, between old, narrow quarters and spacious new ones.
    size_ = 9500 * std::exp2(0.9 * Waves(column / 3.7, row / 3.7, 101));
  }

  void Divide(const Ground& ground, int depth, std::vector<Ground>& blocks) {
    const double area = AreaOf(RingOf(ground));
    const bool large = area < 3 * size_ && chance_.Next() < 0.05;  // such as a school or a park
    if (area < size_ * chance_.Between(1.1, 1.7) || large) {
      blocks.push_back(ground);
      return;
    }
    const Vec north{-east_.y, east_.x};
    double low[2] = {1e18, 1e18}, high[2] = {-1e18, -1e18};
    for (const Corner& c : ground) {
      const double along[2] = {glm::dot(c.at, east_), glm::dot(c.at, north)};
      for (int i = 0; i < 2; ++i) {
        low[i] = std::min(low[i], along[i]);
        high[i] = std::max(high[i], along[i]);
      }
    }
    const int longer = high[0] - low[0] > high[1] - low[1] ? 0 : 1;
    Chance common(column_, row_, 200 + depth * 2 + longer);
    const double share = common.Between(0.4, 0.6) + chance_.Between(-0.025, 0.025);
    const double turn = common.Between(-0.07, 0.07) + chance_.Between(-0.03, 0.03);
    double at[2] = {(low[0] + high[0]) / 2, (low[1] + high[1]) / 2};
    at[longer] = low[longer] + (high[longer] - low[longer]) * share;
    const Vec across = longer == 0 ? north : east_;
    const Vec way = across * std::cos(turn) + Vec{-across.y, across.x} * std::sin(turn);
    const double street = depth < 2 ? 4 : depth < 4 ? 3 : 2.3;
    const auto halves = Cut(ground, east_ * at[0] + north * at[1], way, street, chance_.Between(-4, 4));
    if (!halves) {
      blocks.push_back(ground);
      return;
    }
    Divide(halves->left, depth + 1, blocks);
    Divide(halves->right, depth + 1, blocks);
  }

  Use UseOf(double area) {
    const double draw = chance_.Next();
    if (area > 2 * size_) return draw < 0.5 ? Use::School : Use::Park;
    if (draw < 0.04) return Use::Park;
    if (draw < 0.06) return Use::Shrine;
    return draw < 0.18 ? Use::Shops : Use::Homes;
  }

 private:
  int column_, row_;
  Chance chance_;
  Vec east_;
  double size_;
};

// Removes the sea from a block. Returns whether enough land is left.
bool KeepLand(const Rings& land, Ring& ring) {
  constexpr double kSmallest = 200;
  Rings parts = Intersect({ring}, land);
  const auto largest = std::ranges::max_element(parts, {}, AreaOf);
  if (largest == parts.end() || AreaOf(*largest) < kSmallest) return false;
  ring = std::move(*largest);
  return true;
}

// Removes the river's water from all lots. Shrinking the lots along their own sides isn't enough, because a
// lot may reach the river only with a corner.
void LeaveRiver(const Ground& section, std::vector<Block>& blocks) {
  constexpr double kBeyond = 1;  // a small offset, because outlines must not coincide
  std::vector<double> banks;
  for (const Corner& c : section) banks.push_back(c.street == HalfWidth(Way::River) ? c.street - kBeyond : 0);
  const Ring dry = Shrink(RingOf(section), banks, 0);
  for (Block& block : blocks) {
    if (!std::ranges::all_of(block.lot, [&](Vec corner) { return Contains(dry, corner); }))
      KeepLand({dry}, block.lot);
  }
}

// Returns a bank of the river along a line of the grid, from south to north. It lies slightly in the water,
// so that no gap is visible between the land and the river.
Ring BankOf(int column, bool isEastern, int south, int north) {
  constexpr double kInWater = 12;
  Ring river;
  for (int row = south; row <= north; ++row) AddRoad(column, row, 0, 1, river);
  Ring bank;
  for (size_t i = 1; i + 1 < river.size(); ++i) {
    const Vec way = river[i + 1] - river[i - 1], east{way.y, -way.x};
    const double aside = (HalfWidth(Way::River) - kInWater) / glm::length(way);
    bank.push_back(river[i] + east * (isEastern ? aside : -aside));
  }
  return bank;
}

}  // namespace

void AddRoad(int column, int row, int east, int north, Ring& ring) {
  for (int i = 0; i < kBends; ++i) {
    const double share = double(i) / kBends;
    ring.push_back(FromGrid(column + east * share, row + north * share));
  }
}

Ring SectionOutline(int column, int row) {
  Ring ring;
  AddRoad(column, row, 1, 0, ring);
  AddRoad(column + 1, row, 0, 1, ring);
  AddRoad(column + 1, row + 1, -1, 0, ring);
  AddRoad(column, row + 1, 0, -1, ring);
  return ring;
}

Rings WithoutRivers(const Rings& area, const Box& box) {
  const auto next = [](int column, int step) {
    do column += step;
    while (WayOfColumn(column) != Way::River);
    return column;
  };
  constexpr int kBeyond = 8;  // margin in sections, because the grid is distorted
  const Cell low = CellAt(box.low), high = CellAt(box.high);
  Rings dry;
  for (int west = next(low.column - kBeyond + 1, -1); west < high.column + kBeyond;) {
    const int east = next(west, 1);
    Ring ground = BankOf(east, false, low.row - kBeyond, high.row + kBeyond);
    const Ring bank = BankOf(west, true, low.row - kBeyond, high.row + kBeyond);
    ground.insert(ground.end(), bank.rbegin(), bank.rend());
    std::ranges::move(Intersect(area, {ground}), std::back_inserter(dry));
    west = east;
  }
  return dry;
}

Section MakeSection(int column, int row) {
  Section section{column, row, {}};
  if (!IsLand(column, row)) return section;

  const Ring outline = SectionOutline(column, row);
  const Way ways[4] = {WayOfRow(row), WayOfColumn(column + 1), WayOfRow(row + 1), WayOfColumn(column)};
  Ground ground;
  for (size_t i = 0; i < outline.size(); ++i) ground.push_back({outline[i], HalfWidth(ways[i / kBends])});
  Builder builder(column, row, outline);
  std::vector<Ground> cells;
  builder.Divide(ground, 0, cells);
  int number = 0;
  for (const Ground& cell : cells) {
    Block block;
    std::vector<double> streets;
    for (const Corner& c : cell) streets.push_back(c.street);
    block.cell = RingOf(cell);
    block.lot = Shrink(block.cell, streets, 3);
    if (block.lot.empty()) continue;  // the streets cover the whole block
    block.number = number++;
    block.use = builder.UseOf(AreaOf(block.cell));
    section.blocks.push_back(std::move(block));
  }
  if (const Box bounds = BoundsOf(outline); !Japan().IsWithoutCoast(bounds)) {
    const Rings land = Japan().LandIn(bounds);
    std::erase_if(section.blocks,
                  [&](Block& block) { return !KeepLand(land, block.lot) || !KeepLand(land, block.cell); });
  }
  if (ways[1] == Way::River || ways[3] == Way::River) LeaveRiver(ground, section.blocks);
  for (Block& block : section.blocks) block.anchor = PointInside(block.lot);
  return section;
}

}  // namespace town
