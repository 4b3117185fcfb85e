#include "server/town/town.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace town {

namespace {

constexpr size_t kKeptSections = 4096;
constexpr double kAshore = 300;  // metres; largest distance between a port and its quay

// Reads the numbers of an id such as "12-34-5", if it has exactly this form.
template <size_t N>
std::optional<std::array<int, N>> ReadNumbers(std::string_view id) {
  std::array<int, N> numbers;
  const char *at = id.data(), *end = at + id.size();
  for (size_t i = 0; i < N; ++i) {
    if (i > 0 && (at == end || *at++ != '-')) return std::nullopt;
    const auto [next, error] = std::from_chars(at, end, numbers[i]);
    const bool padded = next - at > 1 && (*at == '0' || *at == '-');
    if (error != std::errc() || padded || numbers[i] > 1 << 20) return std::nullopt;
    at = next;
  }
  return at == end ? std::optional(numbers) : std::nullopt;
}

// Returns the length along which the first outline coincides with the second, inside the box.
double Shared(const Ring& a, const Ring& b, const Box& box) {
  double sum = 0;
  for (size_t i = 0; i < a.size(); ++i) {
    const Vec from = a[i], to = a[(i + 1) % a.size()], way = to - from;
    if (!BoundsOf(std::array{from, to}).Meets(box)) continue;
    const double length = glm::length(way);
    if (length < 0.01) continue;
    const Vec along = way * (1 / length);
    for (size_t j = 0; j < b.size(); ++j) {
      const Vec start = b[(j + 1) % b.size()] - from, end = b[j] - from;  // b runs in the opposite direction
      if (std::abs(Cross(along, start)) > 0.01 || std::abs(Cross(along, end)) > 0.01) continue;
      const double low = std::max(0.0, glm::dot(along, start)), high = std::min(length, glm::dot(along, end));
      sum += std::max(0.0, high - low);
    }
  }
  return sum;
}

// Returns the distance between a point and a line.
double Distance(Vec from, Vec to, Vec point) {
  const Vec way = to - from, there = point - from;
  const double share = std::clamp(glm::dot(there, way) / std::max(glm::dot(way, way), 1e-9), 0.0, 1.0);
  return glm::length(there - way * share);
}

double Distance(const Ring& ring, Vec point) {
  if (Contains(ring, point)) return 0;
  double least = 1e18;
  for (size_t i = 0; i < ring.size(); ++i)
    least = std::min(least, Distance(ring[i], ring[(i + 1) % ring.size()], point));
  return least;
}

// Returns the distance between a line and a ring; 0 if they cross.
double Distance(const Ring& ring, Vec from, Vec to) {
  double least = std::min(Distance(ring, from), Distance(ring, to));
  for (size_t i = 0; i < ring.size() && least > 0; ++i) {
    const Vec corner = ring[i], next = ring[(i + 1) % ring.size()];
    const bool isBetween = Cross(to - from, corner - from) * Cross(to - from, next - from) < 0,
               isMet = Cross(next - corner, from - corner) * Cross(next - corner, to - corner) < 0;
    least = isBetween && isMet ? 0 : std::min(least, Distance(from, to, corner));
  }
  return least;
}

std::optional<size_t> IndexIn(const Section& section, int number) {
  const auto block = std::ranges::lower_bound(section.blocks, number, {}, &Block::number);
  if (block == section.blocks.end() || block->number != number) return std::nullopt;
  return size_t(block - section.blocks.begin());
}

}  // namespace

std::string BlockId(const BlockKey& block) {
  return std::to_string(block.column) + "-" + std::to_string(block.row) + "-" + std::to_string(block.number);
}

std::pair<Cell, Cell> CellsIn(const Box& box) {
  constexpr double kLarge = 40 * kSpacing;
  if (box.high.x - box.low.x > kLarge) {  // simple margin: the grid is displaced by less than five cells
    const auto cell = [](double ground, int more) { return int(std::floor(ground / kSpacing)) + more; };
    return {{cell(box.low.x, -6), cell(box.low.y, -6)}, {cell(box.high.x, 6), cell(box.high.y, 6)}};
  }
  // Samples the sides of the box at intervals of about a cell; in between, the grid deviates by less than a
  // cell.
  const double side = box.high.x - box.low.x, height = box.high.y - box.low.y;
  const int steps = int(std::ceil(std::max(side, height) / kSpacing)) + 1;
  Cell low{1 << 30, 1 << 30}, high{-(1 << 30), -(1 << 30)};
  for (int i = 0; i <= steps; ++i) {
    const double x = side * i / steps, y = height * i / steps;
    for (Vec offset : {Vec{x, 0}, Vec{x, height}, Vec{0, y}, Vec{side, y}}) {
      const Cell cell = CellAt(box.low + offset);
      low = {std::min(low.column, cell.column), std::min(low.row, cell.row)};
      high = {std::max(high.column, cell.column), std::max(high.row, cell.row)};
    }
  }
  return {{low.column - 1, low.row - 1}, {high.column + 1, high.row + 1}};
}

std::shared_ptr<const Section> Town::SectionAt(int column, int row) {
  const Key key{column, row};
  {
    std::lock_guard lock(mutex_);
    if (const auto found = sections_.find(key); found != sections_.end()) return found->second;
  }
  auto section = std::make_shared<const Section>(MakeSection(column, row));
  std::lock_guard lock(mutex_);
  if (sections_.size() >= kKeptSections) sections_.clear();
  return sections_.emplace(key, std::move(section)).first->second;
}

std::vector<std::shared_ptr<const Section>> Town::SectionsIn(const Box& box) {
  const auto [low, high] = CellsIn(box);
  std::vector<std::shared_ptr<const Section>> sections;
  for (int column = low.column; column <= high.column; ++column) {
    for (int row = low.row; row <= high.row; ++row) {
      if (IsLand(column, row) && BoundsOf(SectionOutline(column, row)).Meets(box))
        sections.push_back(SectionAt(column, row));
    }
  }
  return sections;
}

std::shared_ptr<const std::vector<Bonds>> Town::BondsOf(int column, int row) {
  const Key key{column, row};
  {
    std::lock_guard lock(mutex_);
    if (const auto found = bonds_.find(key); found != bonds_.end()) return found->second;
  }
  constexpr double kShortest = 6;  // metres; blocks that only meet at a crossing aren't neighbours
  const auto section = SectionAt(column, row);
  auto all = std::make_shared<std::vector<Bonds>>(section->blocks.size());
  std::vector<Box> boxes;
  for (const Block& block : section->blocks) boxes.push_back(BoundsOf(block.cell));

  for (int dx = -1; dx <= 1; ++dx) {
    for (int dy = -1; dy <= 1; ++dy) {
      const auto other = SectionAt(column + dx, row + dy);
      const bool river = dx != 0 && WayOfColumn(column + std::max(dx, 0)) == Way::River;
      // Each section of the river has one ferry, in the middle of one of its bends.
      const Vec ferry =
          (FromGrid(column + std::max(dx, 0), row + 0.25) + FromGrid(column + std::max(dx, 0), row + 0.5)) *
          0.5;
      for (const Block& far : other->blocks) {
        const Box box = BoundsOf(far.cell);
        for (size_t i = 0; i < boxes.size(); ++i) {
          if (!boxes[i].Meets(box) || &far == &section->blocks[i]) continue;
          if (Shared(section->blocks[i].cell, far.cell, box) < kShortest) continue;
          if (!river) {
            (*all)[i].neighbors.push_back({other->column, other->row, far.number});
          } else if (Distance(section->blocks[i].cell, ferry) < 0.01 && Distance(far.cell, ferry) < 0.01) {
            (*all)[i].links.push_back({{other->column, other->row, far.number}, ToPlace(far.anchor)});
          }
        }
      }
    }
  }
  const Box box = BoundsOf(SectionOutline(column, row));
  for (const Country::Port& port : Japan().PortsIn({box.low - kAshore, box.high + kAshore})) {
    const auto [near, here] = LandingAt(port.here);
    const auto [far, there] = LandingAt(port.there);
    if (!here || !there || Key(near->column, near->row) != key) continue;
    const Block& quay = far->blocks[*there];
    (*all)[*here].links.push_back({{far->column, far->row, quay.number}, ToPlace(quay.anchor)});
  }
  std::lock_guard lock(mutex_);
  if (bonds_.size() >= kKeptSections) bonds_.clear();
  return bonds_.emplace(key, std::move(all)).first->second;
}

std::vector<std::pair<BlockKey, Place>> Town::CrossingsFrom(const BlockKey& block) {
  std::vector<std::pair<BlockKey, Place>> crossings;
  const auto add = [&](const BlockKey& there) {
    const auto section = SectionAt(there.column, there.row);
    if (const auto quay = IndexIn(*section, there.number))
      crossings.push_back({there, ToPlace(section->blocks[*quay].anchor)});
  };
  for (const Totals::Crossing& crossing : TotalsOfJapan().crossings()) {
    if (crossing.here == block) add(crossing.there);
    if (crossing.there == block) add(crossing.here);
  }
  return crossings;
}

// Returns the block at the quay of a port.
std::pair<std::shared_ptr<const Section>, std::optional<size_t>> Town::LandingAt(Vec port) {
  std::pair<std::shared_ptr<const Section>, std::optional<size_t>> nearest;
  double least = 1e18;
  for (const auto& section : SectionsIn({port - kAshore, port + kAshore})) {
    for (size_t i = 0; i < section->blocks.size(); ++i) {
      const double distance = Distance(section->blocks[i].lot, port);
      if (distance >= least) continue;
      least = distance;
      nearest = {section, i};
    }
  }
  return nearest;
}

std::optional<BlockFacts> Town::FindBlock(const std::string& id) {
  const auto numbers = ReadNumbers<3>(id);
  if (!numbers) return std::nullopt;
  const auto [column, row, number] = *numbers;
  const auto section = SectionAt(column, row);
  const auto index = IndexIn(*section, number);
  if (!index) return std::nullopt;
  const Block& block = section->blocks[*index];
  return BlockFacts{AreaOf(block.lot), block.use, *QuarterAt(column, row), IsFarOut(column, row)};
}

std::vector<std::string> Town::BlocksBeside(const std::string& id) {
  const auto numbers = ReadNumbers<3>(id);
  if (!numbers) return {};
  const auto [column, row, number] = *numbers;
  const auto index = IndexIn(*SectionAt(column, row), number);
  if (!index) return {};
  const Bonds& bonds = (*BondsOf(column, row))[*index];
  std::vector<std::string> ids;
  for (const BlockKey& other : bonds.neighbors) ids.push_back(BlockId(other));
  for (const auto& [other, place] : bonds.links) ids.push_back(BlockId(other));
  for (const auto& [other, place] : CrossingsFrom({column, row, number})) ids.push_back(BlockId(other));
  return ids;
}

std::optional<SpotFacts> Town::FindSpot(const std::string& id) {
  constexpr std::string_view kPrefix = "spot-";
  if (!id.starts_with(kPrefix)) return std::nullopt;
  const auto numbers = ReadNumbers<3>(std::string_view(id).substr(kPrefix.size()));
  if (!numbers) return std::nullopt;
  for (SpotFacts& spot : SpotsOf(*SectionAt((*numbers)[0], (*numbers)[1]))) {
    if (spot.id == id) return spot;
  }
  return std::nullopt;
}

// Searches the sections in growing squares around the place, also across water.
std::vector<SpotFacts> Town::SpotsNear(Place place, size_t count, const WantedSpot& wanted) {
  constexpr int kFarthest = 150;  // sections in each direction
  const Vec point = FromPlace(place);
  const auto [column, row] = CellAt(point);
  std::vector<SpotFacts> spots;
  int last = kFarthest;
  for (int far = 0; far <= last; ++far) {
    for (int dx = -far; dx <= far; ++dx) {
      for (int dy = -far; dy <= far; dy += std::abs(dx) == far ? 1 : 2 * far) {
        if (!IsLand(column + dx, row + dy)) continue;
        for (SpotFacts& spot : SpotsOf(*SectionAt(column + dx, row + dy))) {
          if (wanted(spot)) spots.push_back(std::move(spot));
        }
      }
    }
    // Spots in a corner of this square may be farther away than those of the next square.
    if (spots.size() >= count) last = std::min(last, far * 3 / 2 + 1);
  }
  const auto distance = [&](const SpotFacts& spot) { return glm::length(FromPlace(spot.point) - point); };
  std::ranges::sort(spots, {}, distance);
  if (spots.size() > count) spots.resize(count);
  return spots;
}

std::vector<std::string> Town::BlocksTouched(Place place, double radius) {
  return BlocksAlong(place, place, radius);
}

std::vector<std::string> Town::BlocksAlong(Place from, Place to, double radius) {
  const Vec begin = FromPlace(from), end = FromPlace(to);
  const Box line = BoundsOf(std::array{begin, end}), box{line.low - radius, line.high + radius};
  std::vector<std::string> ids;
  for (const auto& section : SectionsIn(box)) {
    for (const Block& block : section->blocks) {
      if (BoundsOf(block.lot).Meets(box) && Distance(block.lot, begin, end) <= radius)
        ids.push_back(BlockId(*section, block.number));
    }
  }
  return ids;
}

std::vector<Vec> Town::StreetCorners(const Box& box) {
  std::vector<Vec> corners;
  for (const auto& section : SectionsIn(box)) {
    for (const Block& block : section->blocks) {
      for (const Vec corner : block.cell) {
        if (Box{corner, corner}.Meets(box)) corners.push_back(corner);
      }
    }
  }
  return corners;
}

}  // namespace town
