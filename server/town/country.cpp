#include "server/town/country.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace town {

namespace {

constexpr char kFile[] = "assets/japan/japan.bin", kLakesFile[] = "assets/japan/lakes.bin";
constexpr double kIndexCell = 16384;  // metres; side of a cell
constexpr uint32_t kCoast = 1u << 31;

// Returns where the line from a to b crosses `way`, as a share of its length; 1 if it doesn't.
inline double ShareToCrossing(Vec from, Vec way, Vec a, Vec b) {
  const Vec toA = a - from, toB = b - from;
  if ((Cross(way, toA) > 0) == (Cross(way, toB) > 0)) return 1;
  const double share = Cross(toA, toB - toA) / Cross(way, toB - toA);
  return share < 0 ? 1 : share;
}

}  // namespace

Country::Country(const std::filesystem::path& file, const std::filesystem::path& lakes)
    : file_(file), lakes_(lakes) {
  file_.Read(points_);
  file_.Read(sizes_);
  file_.Read(lines_);
  file_.Read(rings_);
  file_.Read(linesOfRings_);
  file_.Read(grid_);
  file_.Read(cells_);
  file_.Read(pieces_);
  file_.Read(regions_);
  file_.Read(quarters_);
  file_.Read(ferries_);
  file_.Read(names_);
}

Country::Layer Country::LayerOf(const RegionRow& row) {  // municipalities have longer codes than prefectures
  return row.code >= 1000 ? Municipalities : row.code > 0 ? Prefectures : Whole;
}

int Country::edition() const { return file_.sum() ^ lakes_.edition(); }

Box Country::bounds() const {
  const Grid& grid = grid_[0];
  const Vec low{grid.column, grid.row}, size{grid.wide, grid.tall};
  return {low * kIndexCell, (low + size) * kIndexCell};
}

Country::Region Country::Find(int region) const {
  const RegionRow& row = regions_[size_t(region)];
  const auto change = lakes_.ChangeOf(region);
  return {int(row.code), int(row.parent), NameAt(names_, row.name), row.area - (change ? change->water : 0),
          change ? change->middle : row.middle.ground()};
}

std::optional<int> Country::FindCode(Layer layer, int code) const {
  const auto found = std::ranges::find_if(
      regions_, [&](const RegionRow& row) { return int(row.code) == code && LayerOf(row) == layer; });
  return found == regions_.end() ? std::nullopt : std::optional(int(found - regions_.begin()));
}

Box Country::BoxAround(int region) const {
  std::vector<Vec> corners;
  for (const RingRow& ring : rings_) {
    if (ring.region != region) continue;
    const Box bounds = ring.bounds.ground();
    corners.insert(corners.end(), {bounds.low, bounds.high});
  }
  return BoundsOf(corners);
}

const Country::Line& Country::LineOf(uint32_t point) const {
  return *std::prev(std::ranges::upper_bound(lines_, point, {}, &Line::first));
}

std::span<const uint32_t> Country::PiecesIn(size_t cell) const {
  return pieces_.subspan(cells_[cell].first, cells_[cell + 1].first - cells_[cell].first);
}

// Returns the municipality at a point. Looks from the point towards the middle of its index cell, whose
// municipality is known. The first border on this line, if any, tells which municipality is on the point's
// side.
std::optional<int> Country::MunicipalityAt(Vec ground) const {
  const Grid& grid = grid_[0];
  const int column = int(std::floor(ground.x / kIndexCell)) - grid.column,
            row = int(std::floor(ground.y / kIndexCell)) - grid.row;
  if (column < 0 || row < 0 || column >= grid.wide || row >= grid.tall) return std::nullopt;
  if (lakes_.IsWater(ground)) return std::nullopt;
  const size_t cell = size_t(row) * grid.wide + column;
  const Vec way =
      Vec{(column + grid.column + 0.5) * kIndexCell, (row + grid.row + 0.5) * kIndexCell} - ground;
  std::optional<uint32_t> border;
  double nearest = 1;
  for (const uint32_t piece : PiecesIn(cell)) {
    const Point* ends = &points_[piece & ~kCoast];
    const double share = ShareToCrossing(ground, way, ends[0].ground(), ends[1].ground());
    if (share >= nearest) continue;
    nearest = share;
    border = piece & ~kCoast;
  }
  int municipality = cells_[cell].middle;
  if (border) {
    const Vec a = points_[*border].ground() - ground, b = points_[*border + 1].ground() - ground;
    municipality = Cross(a, b) > 0 ? LineOf(*border).left : LineOf(*border).right;
  }
  return municipality < 0 ? std::nullopt : std::optional(municipality);
}

template <class Visit>
bool Country::AnyShore(const Box& box, Visit visit) const {
  const Grid& grid = grid_[0];
  const auto cell = [](double at, int first, int count) {
    return std::clamp(int(std::floor(at / kIndexCell)) - first, 0, count - 1);
  };
  const int left = cell(box.low.x, grid.column, grid.wide), right = cell(box.high.x, grid.column, grid.wide);
  const int bottom = cell(box.low.y, grid.row, grid.tall), top = cell(box.high.y, grid.row, grid.tall);
  for (int row = bottom; row <= top; ++row) {
    for (int column = left; column <= right; ++column) {
      for (const uint32_t piece : PiecesIn(size_t(row) * grid.wide + column)) {
        if (!(piece & kCoast)) break;
        const Point* ends = &points_[piece & ~kCoast];
        if (visit(ends[0].ground(), ends[1].ground())) return true;
      }
    }
  }
  return lakes_.AnyShore(box, visit);
}

bool Country::IsWithoutCoast(const Box& box) const {
  return !AnyShore(box, [&](Vec from, Vec to) { return BoundsOf(std::array{from, to}).Meets(box); });
}

std::map<int, Rings> Country::Outlines(Layer layer, const Box& box, double detail) const {
  const int size = SizeOf(detail);
  const auto beside = [&](Vec a, Vec b, Vec c) {
    return std::max({a.x, b.x, c.x}) < box.low.x || std::min({a.x, b.x, c.x}) > box.high.x ||
           std::max({a.y, b.y, c.y}) < box.low.y || std::min({a.y, b.y, c.y}) > box.high.y;
  };
  std::map<int, Rings> regions;
  for (const RingRow& row : rings_) {
    if (std::abs(row.area) < detail * detail || !row.bounds.ground().Meets(box)) continue;
    if (LayerOf(regions_[size_t(row.region)]) != layer) continue;
    Ring ring;
    for (const int32_t number : linesOfRings_.subspan(row.first, row.count)) {
      const Line& line = lines_[size_t(number < 0 ? ~number : number)];
      const bool isFar = !line.bounds.ground().Meets(box);  // only the ends of a distant line are used
      const uint32_t last = line.count - 1;  // the last point is the first one of the next line
      for (uint32_t i = 0; i < last; ++i) {
        const uint32_t point = line.first + (number < 0 ? last - i : i);
        if (sizes_[point] < (isFar ? kEndOfLine : size)) continue;
        const Vec at = points_[point].ground();
        // Leaves out points in the middle of a straight line along a side of the box.
        if (const size_t n = ring.size(); n > 1 && beside(ring[n - 2], ring[n - 1], at)) ring.pop_back();
        ring.push_back(at);
        if (isFar) break;
      }
    }
    if (ring.size() > 2) regions[row.region].push_back(std::move(ring));
  }
  if (const Rings land = lakes_.LandAround(box, detail); !land.empty()) {
    for (auto& [region, rings] : regions) rings = Intersect(Clip(rings, box), land);
    std::erase_if(regions, [](const auto& region) { return region.second.empty(); });
  }
  return regions;
}

Rings Country::LandIn(const Box& box) const {
  constexpr double kRim = 1;  // margin in metres, because outlines may not coincide with the box
  auto whole = Outlines(Whole, {box.low - kRim, box.high + kRim}, 0);
  return whole.empty() ? Rings() : std::move(whole.begin()->second);
}

Rings Country::WithoutWater(const Rings& area) const {
  if (area.empty()) return {};
  const Box box = BoundsOf(area);
  if (IsWithoutCoast(box)) return IsLand(area[0][0]) ? area : Rings();
  return Intersect(area, LandIn(box));
}

double Country::WaterBetween(Vec land, Vec other) const {
  const Vec way = other - land;
  std::vector<double> shores;
  AnyShore(BoundsOf(std::array{land, other}), [&](Vec from, Vec to) {
    if (const double share = ShareToCrossing(land, way, from, to); share < 1) shores.push_back(share);
    return false;
  });
  if (shores.empty()) return 0;
  std::ranges::sort(shores);
  shores.erase(std::unique(shores.begin(), shores.end()), shores.end());
  if (shores.size() % 2 == 1) shores.push_back(1);
  double water = 0;
  for (size_t i = 0; i < shores.size(); i += 2) water += shores[i + 1] - shores[i];
  return water * glm::length(way);
}

std::optional<int> Country::QuarterAt(int municipality, Vec ground) const {
  constexpr double kDetour = 10;  // a metre over water counts like ten over land
  const RegionRow& row = regions_[size_t(municipality)];
  const auto quarters = quarters_.subspan(row.firstQuarter, row.quarters);
  const auto distance = [&](const QuarterRow& quarter) {
    const Vec way = quarter.middle.ground() - ground;
    return glm::dot(way, way);
  };
  const QuarterRow* nearest = nullptr;
  double least = 1e300;
  for (const QuarterRow& quarter : quarters) {
    if (const double own = distance(quarter); own < least) {
      least = own;
      nearest = &quarter;
    }
  }
  if (nearest == nullptr) return std::nullopt;
  const auto water = [&](const QuarterRow& quarter) { return WaterBetween(ground, quarter.middle.ground()); };
  if (const double first = water(*nearest); first > 0) {
    least = std::sqrt(least) + kDetour * first;
    std::vector<std::pair<double, const QuarterRow*>> others;
    for (const QuarterRow& quarter : quarters) others.push_back({std::sqrt(distance(quarter)), &quarter});
    std::ranges::sort(others);
    for (const auto& [far, quarter] : others) {
      if (far >= least) break;
      if (const double own = far + kDetour * water(*quarter); own < least) {
        least = own;
        nearest = quarter;
      }
    }
  }
  return int(nearest - quarters_.data());
}

Vec Country::CentreOf(int municipality) const {
  const RegionRow& row = regions_[size_t(municipality)];
  if (row.quarters == 0) return Find(municipality).middle;
  Vec centre;
  for (const int axis : {0, 1}) {
    std::vector<double> places;
    for (const QuarterRow& quarter : quarters_.subspan(row.firstQuarter, row.quarters))
      places.push_back(quarter.middle.ground()[axis]);
    const auto middle = places.begin() + ptrdiff_t(places.size() / 2);
    std::ranges::nth_element(places, middle);
    centre[axis] = *middle;
  }
  return quarters_[size_t(*QuarterAt(municipality, centre))].middle.ground();
}

Country::Quarter Country::FindQuarter(int quarter) const {
  const QuarterRow& row = quarters_[size_t(quarter)];
  const Text plain = NameAt(names_, row.name & 0xffffff);
  Text name = plain;
  if (const uint32_t number = row.name >> 24; number > 0) {
    name.ja += std::to_string(number) + "丁目";
    name.en += "\u00a0" + std::to_string(number);
  }
  return {std::move(name), plain, row.middle.ground()};
}

int Country::MunicipalityOf(int quarter) const {
  const auto after = std::ranges::partition_point(regions_, [&](const RegionRow& row) {
    return row.code >= 1000 && int(row.firstQuarter + row.quarters) <= quarter;
  });
  return int(after - regions_.begin());
}

std::vector<Country::Port> Country::PortsIn(const Box& box) const {
  std::vector<Port> ports;
  const auto add = [&](Vec here, Vec there) {
    if (Box{here, here}.Meets(box)) ports.push_back({here, there});
  };
  for (const auto& ferries : {ferries_, lakes_.ferries()}) {
    for (const PackedFile::Ferry& ferry : ferries) {
      add(ferry.from.ground(), ferry.to.ground());
      add(ferry.to.ground(), ferry.from.ground());
    }
  }
  return ports;
}

const Country& Japan() {
  static const Country japan(kFile, kLakesFile);
  return japan;
}

}  // namespace town
