#include "server/town/town.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "server/town/coast.h"

namespace town {

namespace {

constexpr size_t kKeptSections = 4096;
constexpr int kBlocksInSection = 27, kSectionsInMunicipality = 324, kMunicipalitiesInPrefecture = 81;

std::string Join(const char* prefix, int a, int b) {
  return prefix + std::to_string(a) + "-" + std::to_string(b);
}

// The numbers of an id such as "12-34-5", if it is written just like that.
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

// How far the first outline runs along the second, which lies in the box.
double Shared(const Ring& a, const Ring& b, const Box& box) {
  double sum = 0;
  for (size_t i = 0; i < a.size(); ++i) {
    const Vec from = a[i], to = a[(i + 1) % a.size()], way = to - from;
    if (!BoundsOf(std::array{from, to}).Meets(box)) continue;
    const double length = Length(way);
    if (length < 0.01) continue;
    const Vec along = way * (1 / length);
    for (size_t j = 0; j < b.size(); ++j) {
      const Vec start = b[(j + 1) % b.size()] - from, end = b[j] - from;  // b runs the other way
      if (std::abs(Cross(along, start)) > 0.01 || std::abs(Cross(along, end)) > 0.01) continue;
      const double low = std::max(0.0, Dot(along, start)), high = std::min(length, Dot(along, end));
      sum += std::max(0.0, high - low);
    }
  }
  return sum;
}

double Distance(const Ring& ring, Vec point) {
  if (Contains(ring, point)) return 0;
  double least = 1e18;
  for (size_t i = 0; i < ring.size(); ++i) {
    const Vec way = ring[(i + 1) % ring.size()] - ring[i], to = point - ring[i];
    const double share = std::clamp(Dot(to, way) / std::max(Dot(way, way), 1e-9), 0.0, 1.0);
    least = std::min(least, Length(to - way * share));
  }
  return least;
}

}  // namespace

std::string BlockId(const Section& section, size_t index) {
  return Join("", section.column, section.row) + "-" + std::to_string(index);
}

RegionFacts CountryFacts() {
  return {"japan",
          5,
          {"日本", "Japan"},
          50 * kMunicipalitiesInPrefecture * kSectionsInMunicipality * kBlocksInSection};
}

RegionFacts PrefectureFacts(Region p) {
  return {Join("p", p.column, p.row), 4, Within(CountryFacts().name, PrefectureName(p)),
          kMunicipalitiesInPrefecture * kSectionsInMunicipality * kBlocksInSection};
}

RegionFacts MunicipalityFacts(Region m) {
  const std::string id = Join("m", m.column, m.row);
  const Text name = Within(PrefectureFacts(PrefectureOf(m)).name, MunicipalityName(m));
  constexpr int kBlocks = kSectionsInMunicipality * kBlocksInSection, kWards = 7;
  if (m.ward == 0) return {id, 3, name, kBlocks};
  return {id + "-" + std::to_string(m.ward), 3, name, kBlocks / kWards};
}

RegionFacts FactsOf(const Section& section) {
  const Region municipality = MunicipalityOf(section.column, section.row);
  return {Join("s", section.column, section.row), 2,
          Within(MunicipalityFacts(municipality).name, SectionName(section.column, section.row)),
          int(section.blocks.size())};
}

std::pair<Region, Region> CellsIn(const Box& box) {
  constexpr double kLarge = 40 * kSpacing;
  if (box.high.x - box.low.x > kLarge) {  // the grid strays by less than five cells from a straight one
    const auto cell = [](double ground, int more) { return int(std::floor(ground / kSpacing)) + more; };
    return {{cell(box.low.x, -6), cell(box.low.y, -6)}, {cell(box.high.x, 6), cell(box.high.y, 6)}};
  }
  // The grid is smooth: between points this close on the sides, it strays by less than a cell, and on the
  // coast by one more.
  const double side = box.high.x - box.low.x, height = box.high.y - box.low.y;
  const int steps = int(std::ceil(std::max(side, height) / kSpacing)) + 1;
  Region low{1 << 30, 1 << 30}, high{-(1 << 30), -(1 << 30)};
  for (int i = 0; i <= steps; ++i) {
    const double x = side * i / steps, y = height * i / steps;
    for (Vec offset : {Vec{x, 0}, Vec{x, height}, Vec{0, y}, Vec{side, y}}) {
      const Vec grid = ToGrid(box.low + offset);
      low = {std::min(low.column, int(std::floor(grid.x))), std::min(low.row, int(std::floor(grid.y)))};
      high = {std::max(high.column, int(std::floor(grid.x))), std::max(high.row, int(std::floor(grid.y)))};
    }
  }
  return {{low.column - 2, low.row - 2}, {high.column + 2, high.row + 2}};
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

std::shared_ptr<const std::vector<Town::Bonds>> Town::BondsOf(int column, int row) {
  const Key key{column, row};
  {
    std::lock_guard lock(mutex_);
    if (const auto found = bonds_.find(key); found != bonds_.end()) return found->second;
  }
  constexpr double kShortest = 6;  // blocks that only meet at a crossing are no neighbours
  const auto section = SectionAt(column, row);
  auto all = std::make_shared<std::vector<Bonds>>(section->blocks.size());
  std::vector<Box> boxes;
  for (const Block& block : section->blocks) boxes.push_back(BoundsOf(block.cell));

  for (int dx = -1; dx <= 1; ++dx) {
    for (int dy = -1; dy <= 1; ++dy) {
      const auto other = SectionAt(column + dx, row + dy);
      const bool river = dx != 0 && WayOfColumn(column + std::max(dx, 0)) == Way::River;
      // One ferry for each section of the river, in the middle of one of its bends.
      const Vec ferry =
          (FromGrid(column + std::max(dx, 0), row + 0.25) + FromGrid(column + std::max(dx, 0), row + 0.5)) *
          0.5;
      for (size_t j = 0; j < other->blocks.size(); ++j) {
        const Block& far = other->blocks[j];
        const Box box = BoundsOf(far.cell);
        for (size_t i = 0; i < boxes.size(); ++i) {
          if (!boxes[i].Meets(box) || &far == &section->blocks[i]) continue;
          if (Shared(section->blocks[i].cell, far.cell, box) < kShortest) continue;
          if (!river) {
            (*all)[i].neighbors.push_back(BlockId(*other, j));
          } else if (Distance(section->blocks[i].cell, ferry) < 0.01 && Distance(far.cell, ferry) < 0.01) {
            (*all)[i].links.push_back({BlockId(*other, j), ToPlace(far.anchor)});
          }
        }
      }
    }
  }
  std::lock_guard lock(mutex_);
  if (bonds_.size() >= kKeptSections) bonds_.clear();
  return bonds_.emplace(key, std::move(all)).first->second;
}

std::optional<BlockFacts> Town::FindBlock(const std::string& id) {
  const auto numbers = ReadNumbers<3>(id);
  if (!numbers) return std::nullopt;
  const auto [column, row, index] = *numbers;
  const auto section = SectionAt(column, row);
  if (size_t(index) >= section->blocks.size()) return std::nullopt;
  const Block& block = section->blocks[index];
  return BlockFacts{AreaOf(block.lot), block.use, {section->column, section->row}};
}

std::vector<RegionFacts> Town::RegionsOf(const BlockFacts& block) {
  const Region municipality = MunicipalityOf(block.section.column, block.section.row);
  return {FactsOf(*SectionAt(block.section.column, block.section.row)), MunicipalityFacts(municipality),
          PrefectureFacts(PrefectureOf(municipality)), CountryFacts()};
}

std::optional<RegionFacts> Town::FindRegion(const std::string& id) {
  if (id == CountryFacts().id) return CountryFacts();
  if (id.empty()) return std::nullopt;
  const std::string_view text = std::string_view(id).substr(1);
  if (const auto ward = ReadNumbers<3>(text); ward && id[0] == 'm') {
    const auto [column, row, number] = *ward;
    return number >= 1 && number <= 7 ? std::optional(MunicipalityFacts({column, row, number}))
                                      : std::nullopt;
  }
  const auto numbers = ReadNumbers<2>(text);
  if (!numbers) return std::nullopt;
  const auto [column, row] = *numbers;
  switch (id[0]) {
    case 's':
      return FactsOf(*SectionAt(column, row));
    case 'm':
      return MunicipalityFacts({column, row});
    case 'p':
      return PrefectureFacts({column, row});
    default:
      return std::nullopt;
  }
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

// Looks at the sections in growing squares around the place, over water if need be.
std::vector<SpotFacts> Town::SpotsNear(Place place, size_t count, const WantedSpot& wanted) {
  constexpr int kFarthest = 150;  // sections
  const Vec point = FromPlace(place), grid = ToGrid(point);
  const int column = int(std::floor(grid.x)), row = int(std::floor(grid.y));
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
    // What lies in a corner of this square may be farther away than what comes next.
    if (spots.size() >= count) last = std::min(last, far * 3 / 2 + 1);
  }
  const auto distance = [&](const SpotFacts& spot) { return Length(FromPlace(spot.point) - point); };
  std::ranges::sort(spots, {}, distance);
  if (spots.size() > count) spots.resize(count);
  return spots;
}

std::vector<std::string> Town::BlocksTouched(Place place, double radius) {
  const Vec point = FromPlace(place);
  std::vector<std::string> ids;
  for (const auto& section : SectionsIn({point - Vec{radius, radius}, point + Vec{radius, radius}})) {
    for (size_t i = 0; i < section->blocks.size(); ++i) {
      if (Distance(section->blocks[i].lot, point) <= radius) ids.push_back(BlockId(*section, i));
    }
  }
  return ids;
}

}  // namespace town
