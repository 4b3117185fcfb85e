#include "server/town/region.h"
#include "server/town/section.h"

// Finds the borders of quarters on the grid of sections.
namespace town {

namespace {

constexpr int kStep[4][2] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};     // east, north, west, south
constexpr int kAhead[4][2] = {{0, 0}, {-1, 0}, {-1, -1}, {0, -1}};  // offset of the cell ahead on the left

class Grid {
 public:
  Grid(Cell low, Cell high)
      : low_(low),
        wide_(high.column - low.column + 1),
        tall_(high.row - low.row + 1),
        quarters_(size_t(wide_ + 2) * (tall_ + 2)) {
    for (int y = 0; y < tall_; ++y) {
      for (int x = 0; x < wide_; ++x) At(x, y) = QuarterAt(low.column + x, low.row + y);
    }
  }

  std::map<Quarter, Rings> Trace() {
    std::vector<bool> done(size_t(wide_) * tall_);  // whether the southern border of each cell is traced
    std::map<Quarter, Rings> quarters;
    for (int y = 0; y < tall_; ++y) {
      for (int x = 0; x < wide_; ++x) {
        if (!At(x, y) || At(x, y) == At(x, y - 1) || done[y * wide_ + x]) continue;
        quarters[*At(x, y)].push_back(Follow(x, y, done));
      }
    }
    return quarters;
  }

 private:
  std::optional<Quarter>& At(int x, int y) { return quarters_[size_t(y + 1) * (wide_ + 2) + x + 1]; }

  // Follows a border with the quarter on the left. Parts that only touch at a corner stay separate.
  Ring Follow(int x, int y, std::vector<bool>& done) {
    const std::optional<Quarter> quarter = At(x, y);
    Ring ring;
    int cx = x, cy = y, way = 0;
    do {
      AddRoad(low_.column + cx, low_.row + cy, kStep[way][0], kStep[way][1], ring);
      if (way == 0) done[cy * wide_ + cx] = true;
      cx += kStep[way][0];
      cy += kStep[way][1];
      const int right = (way + 3) % 4;
      if (At(cx + kAhead[way][0], cy + kAhead[way][1]) != quarter) {
        way = (way + 1) % 4;
      } else if (At(cx + kAhead[right][0], cy + kAhead[right][1]) == quarter) {
        way = right;
      }
    } while (cx != x || cy != y || way != 0);
    return ring;
  }

  Cell low_;
  int wide_, tall_;
  std::vector<std::optional<Quarter>> quarters_;  // with an empty cell all around
};

}  // namespace

std::map<Quarter, Rings> TraceQuarters(Cell low, Cell high) { return Grid(low, high).Trace(); }

}  // namespace town
