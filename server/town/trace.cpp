#include <cmath>

#include "server/town/region.h"

// How the borders of regions are found: on a grid of cells, each a section or several.
namespace town {

namespace {

constexpr int kRim = 4;     // cells beyond the ones asked for, so that neighbouring maps agree on their lines
constexpr int kRounds = 3;  // of smoothing; fewer than the rim is wide
constexpr int kStep[4][2] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};     // east, north, west, south
constexpr int kAhead[4][2] = {{0, 0}, {-1, 0}, {-1, -1}, {0, -1}};  // cell ahead on the left

class Grid {
 public:
  Grid(Region low, Region high, int step, const RegionOfSection& region_of)
      : step_(step),
        left_(int(std::floor(double(low.column) / step)) - kRim),
        bottom_(int(std::floor(double(low.row) / step)) - kRim),
        wide_(high.column / step + kRim - left_ + 1),
        tall_(high.row / step + kRim - bottom_ + 1),
        regions_(size_t(wide_ + 2) * (tall_ + 2)),
        corners_(size_t(wide_ + 1) * (tall_ + 1)) {
    for (int y = 0; y < tall_; ++y) {
      for (int x = 0; x < wide_; ++x)
        At(x, y) = region_of((left_ + x) * step + step / 2, (bottom_ + y) * step + step / 2);
    }
    for (int y = 0; y <= tall_; ++y) {
      for (int x = 0; x <= wide_; ++x) Corner(x, y) = {double(left_ + x) * step, double(bottom_ + y) * step};
    }
    for (int round = 0; round < kRounds; ++round) Smooth();
  }

  std::vector<Outline> Trace() {
    std::vector<bool> done(size_t(wide_) * tall_);  // borders that run east, by cell
    std::vector<Outline> outlines;
    for (int y = 0; y < tall_; ++y) {
      for (int x = 0; x < wide_; ++x) {
        if (!At(x, y) || At(x, y) == At(x, y - 1) || done[y * wide_ + x]) continue;
        outlines.push_back({*At(x, y), Follow(x, y, done)});
      }
    }
    return outlines;
  }

 private:
  std::optional<Region>& At(int x, int y) { return regions_[size_t(y + 1) * (wide_ + 2) + x + 1]; }
  Vec& Corner(int x, int y) { return corners_[size_t(y) * (wide_ + 1) + x]; }

  // With the region on the left. Where two parts of a region touch at a corner only, they stay apart.
  Ring Follow(int x, int y, std::vector<bool>& done) {
    const std::optional<Region> region = At(x, y);
    Ring ring;
    int cx = x, cy = y, way = 0;
    do {
      const Vec corner = Corner(cx, cy);
      ring.push_back(FromGrid(corner.x, corner.y));
      if (way == 0) done[cy * wide_ + cx] = true;
      cx += kStep[way][0];
      cy += kStep[way][1];
      const int right = (way + 3) % 4;
      if (At(cx + kAhead[way][0], cy + kAhead[way][1]) != region) {
        way = (way + 1) % 4;
      } else if (At(cx + kAhead[right][0], cy + kAhead[right][1]) == region) {
        way = right;
      }
    } while (cx != x || cy != y || way != 0);
    return ring;
  }

  // Moves each corner of a border towards its neighbours on it. Where three regions meet it stays, and so it
  // does on the coast of single sections, which has its own form.
  void Smooth() {
    const std::vector<Vec> before = corners_;
    const auto old = [&](int x, int y) { return before[size_t(y) * (wide_ + 1) + x]; };
    for (int y = 1; y < tall_; ++y) {
      for (int x = 1; x < wide_; ++x) {
        const std::optional<Region> around[4] = {At(x, y), At(x - 1, y), At(x - 1, y - 1), At(x, y - 1)};
        Vec sum;
        int count = 0;
        bool coast = false;
        for (int way = 0; way < 4; ++way) {
          coast |= !around[way];
          if (around[way] == around[(way + 3) % 4]) continue;
          sum = sum + old(x + kStep[way][0], y + kStep[way][1]);
          ++count;
        }
        if (count == 2 && !(coast && step_ == 1)) Corner(x, y) = old(x, y) * 0.5 + sum * 0.25;
      }
    }
  }

  int step_, left_, bottom_, wide_, tall_;
  std::vector<std::optional<Region>> regions_;  // with an empty rim
  std::vector<Vec> corners_;                    // on the grid of main roads
};

}  // namespace

std::vector<Outline> TraceRegions(Region low, Region high, int step, const RegionOfSection& region_of) {
  return Grid(low, high, step, region_of).Trace();
}

}  // namespace town
