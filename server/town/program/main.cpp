// count-blocks: counts the blocks of all quarters of Japan, finds places without a connection by street or
// ferry, where a crossing is needed, and writes both for the server. Run it in the root of the checkout. It
// takes four minutes of processor time.
#include <fmt/format.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <fstream>
#include <functional>
#include <map>
#include <numeric>
#include <set>
#include <thread>

#include "server/town/town.h"

namespace town {
namespace {

// All sections on land, with a range of numbers for the blocks of each section.
class Land {
 public:
  static constexpr int kMostNumbers = 96;

  Land() : low_(CellsIn(Japan().bounds()).first), high_(CellsIn(Japan().bounds()).second) {
    first_.resize(size_t(high_.column - low_.column + 1) * Tall(), -1);
    InPatches([this](Cell cell, Town&) {
      if (IsLand(cell.column, cell.row) && !IsFarOut(cell.column, cell.row)) first_[At(cell)] = 0;
    });
    for (size_t i = 0; i < first_.size(); ++i) {
      if (first_[i] < 0) continue;
      first_[i] = int(cells_.size()) * kMostNumbers;
      cells_.push_back({low_.column + int(i / Tall()), low_.row + int(i % Tall())});
    }
  }

  // Calls visit(cell, town) for every cell of the grid, on all processors.
  void InPatches(const std::function<void(Cell, Town&)>& visit) const {
    constexpr int kSide = 32;  // large enough to reuse the neighbouring sections
    const int rows = int(Tall()) / kSide + 1, columns = (high_.column - low_.column) / kSide + 1;
    std::atomic<int> next = 0;
    std::vector<std::jthread> threads(std::max(1u, std::thread::hardware_concurrency()));
    for (std::jthread& thread : threads) {
      thread = std::jthread([&] {
        Town town;
        for (int patch; (patch = next++) < rows * columns;) {
          const Cell corner{low_.column + patch / rows * kSide, low_.row + patch % rows * kSide};
          for (int i = 0; i < kSide * kSide; ++i) {
            const Cell cell{corner.column + i / kSide, corner.row + i % kSide};
            if (cell.column <= high_.column && cell.row <= high_.row) visit(cell, town);
          }
        }
      });
    }
  }

  // Returns the number of a block; none if it belongs to no region.
  std::optional<int> NumberOf(const BlockKey& block) const {
    const Cell cell{block.column, block.row};
    const bool isIn = cell.column >= low_.column && cell.row >= low_.row && cell.column <= high_.column &&
                      cell.row <= high_.row;
    if (!isIn || first_[At(cell)] < 0) return std::nullopt;
    if (block.number >= kMostNumbers) throw std::logic_error("a section has more blocks than expected");
    return first_[At(cell)] + block.number;
  }
  BlockKey BlockAt(int number) const {
    const Cell cell = cells_[size_t(number / kMostNumbers)];
    return {cell.column, cell.row, number % kMostNumbers};
  }
  int size() const { return int(cells_.size()) * kMostNumbers; }

 private:
  size_t Tall() const { return size_t(high_.row - low_.row + 1); }
  size_t At(Cell cell) const {
    return size_t(cell.column - low_.column) * Tall() + size_t(cell.row - low_.row);
  }

  Cell low_, high_;
  std::vector<int> first_;  // number of the first block in each cell
  std::vector<Cell> cells_;
};

// Groups blocks that can be reached from each other.
class Parts {
 public:
  explicit Parts(int size) : up_(size_t(size), -1) {}
  void Add(int block) {
    if (up_[size_t(block)] < 0) up_[size_t(block)] = block;
  }
  bool Has(int block) const { return up_[size_t(block)] >= 0; }
  int Of(int block) {
    while (up_[size_t(block)] != block) block = up_[size_t(block)] = up_[size_t(up_[size_t(block)])];
    return block;
  }
  void Join(int a, int b) {
    Add(a), Add(b);
    a = Of(a), b = Of(b);
    up_[size_t(std::max(a, b))] = std::min(a, b);
  }

 private:
  std::vector<int> up_;
};

// Finds the nearest block of another group. Searches the sections around this group in growing rings.
Totals::Crossing WayOut(const Land& land, Parts& parts, const std::vector<int>& own, Town& town) {
  const int part = parts.Of(own[0]);
  std::vector<Cell> rim;
  std::set<std::pair<int, int>> seen;
  const auto reach = [&](Cell cell, std::vector<Cell>& next) {
    if (seen.emplace(cell.column, cell.row).second) next.push_back(cell);
  };
  for (const int block : own) reach({land.BlockAt(block).column, land.BlockAt(block).row}, rim);

  const auto anchor = [&](int block) {
    const BlockKey key = land.BlockAt(block);
    const auto section = town.SectionAt(key.column, key.row);
    return std::ranges::find(section->blocks, key.number, &Block::number)->anchor;
  };
  std::vector<int> others;
  while (others.empty()) {
    std::vector<Cell> next;
    for (const Cell& cell : rim) {
      const auto first = land.NumberOf({cell.column, cell.row, 0});
      for (int i = 0; first && i < Land::kMostNumbers; ++i) {
        if (parts.Has(*first + i) && parts.Of(*first + i) != part) others.push_back(*first + i);
      }
      for (int i = 0; i < 9; ++i) reach({cell.column + i / 3 - 1, cell.row + i % 3 - 1}, next);
    }
    rim = std::move(next);
  }
  std::vector<Vec> far;
  for (const int other : others) far.push_back(anchor(other));
  double least = 1e18;
  std::pair<int, int> ends;
  for (const int block : own) {
    const Vec here = anchor(block);
    for (size_t i = 0; i < far.size(); ++i) {
      if (const double way = glm::length(far[i] - here); way < least) {
        least = way;
        ends = {block, others[i]};
      }
    }
  }
  return {land.BlockAt(ends.first), land.BlockAt(ends.second)};
}

// Connects the smallest group with its nearest neighbour until there is only one.
std::vector<Totals::Crossing> FindCrossings(const Land& land, Parts& parts) {
  std::map<int, std::vector<int>> blocks;
  for (int i = 0; i < land.size(); ++i) {
    if (parts.Has(i)) blocks[parts.Of(i)].push_back(i);
  }
  Town town;
  std::vector<Totals::Crossing> crossings;
  while (blocks.size() > 1) {
    const auto part =
        std::ranges::min_element(blocks, {}, [](const auto& part) { return part.second.size(); });
    const std::vector<int> own = std::move(part->second);
    blocks.erase(part);
    const Totals::Crossing way = WayOut(land, parts, own, town);
    const int there = *land.NumberOf(way.there), before = parts.Of(there);
    parts.Join(own[0], there);
    auto joined = std::move(blocks.extract(before).mapped());
    joined.insert(joined.end(), own.begin(), own.end());
    blocks[parts.Of(there)] = std::move(joined);
    crossings.push_back(way);
  }
  return crossings;
}

void Write(const std::vector<int64_t>& counts, const std::vector<Totals::Crossing>& crossings) {
  std::string packed;
  for (int64_t count : counts) {
    for (; count > 127; count >>= 7) packed += char(128 | (count & 127));
    packed += char(count);
  }
  const std::pair<std::string_view, size_t> tables[] = {
      {packed, packed.size()},
      {{reinterpret_cast<const char*>(crossings.data()), crossings.size() * sizeof(Totals::Crossing)},
       crossings.size()}};
  std::string head, body;
  const auto add = [](std::string& to, size_t number) {
    const auto value = uint32_t(number);
    to.append(reinterpret_cast<const char*>(&value), sizeof value);
  };
  for (const auto& [data, count] : tables) {
    add(head, 8 + 8 * std::size(tables) + body.size());
    add(head, count);
    body += data;
    body.resize((body.size() + 7) / 8 * 8);
  }
  std::string file = "JPN1";
  add(file, crc32(0, reinterpret_cast<const Bytef*>(body.data()), uInt(body.size())));
  const std::filesystem::path path = kTotalsFile;
  auto fresh = path;
  fresh += ".new";
  std::ofstream(fresh, std::ios::binary) << file << head << body;
  std::filesystem::rename(fresh, path);  // a running server keeps reading the old file
}

void Count() {
  const Land land;
  std::vector<std::atomic<int64_t>> counts(size_t(Japan().quarters() + Japan().municipalities()));
  Parts parts(land.size());
  std::mutex mutex;
  land.InPatches([&](Cell cell, Town& town) {
    if (!land.NumberOf({cell.column, cell.row, 0})) return;
    const auto section = town.SectionAt(cell.column, cell.row);
    const Quarter quarter = *QuarterAt(cell.column, cell.row);
    counts[size_t(quarter < 0 ? Japan().quarters() + ~quarter : quarter)] += int64_t(section->blocks.size());
    const auto bonds = town.BondsOf(cell.column, cell.row);
    std::lock_guard lock(mutex);
    for (size_t i = 0; i < section->blocks.size(); ++i) {
      const int here = *land.NumberOf({cell.column, cell.row, section->blocks[i].number});
      parts.Add(here);
      const auto join = [&](const BlockKey& other) {
        if (const auto there = land.NumberOf(other); there && *there > here) parts.Join(here, *there);
      };
      for (const BlockKey& other : (*bonds)[i].neighbors) join(other);
      for (const auto& [other, place] : (*bonds)[i].links) join(other);
    }
  });
  const std::vector<int64_t> all(counts.begin(), counts.end());
  const auto crossings = FindCrossings(land, parts);
  Write(all, crossings);
  fmt::print("{} blocks in {} quarters, {} crossings\n", std::accumulate(all.begin(), all.end(), int64_t()),
             std::ranges::count_if(all, [](int64_t count) { return count > 0; }), crossings.size());
}

}  // namespace
}  // namespace town

int main() { town::Count(); }
