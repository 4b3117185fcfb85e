#include "server/town/country.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>

namespace town {

namespace {

constexpr char kFile[] = "assets/japan/japan.bin";
constexpr std::string_view kMark = "JPN1";  // a sum of all that follows stands behind it
constexpr double kFine = 16;                // what a place counts
constexpr double kCell = 16384;             // side of the cells of the index
constexpr uint32_t kCoast = 1u << 31;

std::string_view Map(const std::filesystem::path& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  const off_t size = file < 0 ? 0 : lseek(file, 0, SEEK_END);
  void* data = size > 0 ? mmap(nullptr, size_t(size), PROT_READ, MAP_SHARED, file, 0) : MAP_FAILED;
  if (file >= 0) close(file);
  if (data == MAP_FAILED) throw std::runtime_error(path.string() + " can't be read");
  return {static_cast<const char*>(data), size_t(size)};
}

constexpr int kEnd = 255;  // the size of the ends of lines, which always stay

// The size that the points of a line must have to be seen, as the file tells it.
int SizeOf(double detail) { return detail > 1 ? int(4 * std::log2(detail)) : 0; }

}  // namespace

template <class Row>
void Country::Read(std::span<const Row>& table) {
  struct {
    uint32_t start, count;
  } place;
  const size_t entry = kMark.size() + sizeof(int32_t) + sizeof place * read_++;
  if (entry + sizeof place <= file_.size()) {
    std::memcpy(&place, file_.data() + entry, sizeof place);
    if (place.start + uint64_t(place.count) * sizeof(Row) <= file_.size()) {
      table = {reinterpret_cast<const Row*>(file_.data() + place.start), place.count};
      return;
    }
  }
  throw std::runtime_error("the file of the country is cut off");
}

Country::Country(const std::filesystem::path& file) : file_(Map(file)) {
  try {
    if (!file_.starts_with(kMark)) throw std::runtime_error(file.string() + " is of another kind");
    Read(points_);
    Read(sizes_);
    Read(lines_);
    Read(rings_);
    Read(lines_of_rings_);
    Read(grid_);
    Read(cells_);
    Read(pieces_);
    Read(regions_);
    Read(quarters_);
    Read(ferries_);
    Read(names_);
  } catch (...) {
    munmap(const_cast<char*>(file_.data()), file_.size());
    throw;
  }
}

Country::~Country() { munmap(const_cast<char*>(file_.data()), file_.size()); }

Vec Country::ToGround(Point point) { return {point.x / kFine, point.y / kFine}; }

Box Country::ToGround(const Bounds& bounds) { return {ToGround(bounds.low), ToGround(bounds.high)}; }

Country::Layer Country::LayerOf(const RegionRow& row) {  // codes have as many digits as it says
  return row.code >= 1000 ? Municipalities : row.code > 0 ? Prefectures : Whole;
}

Text Country::NameAt(uint32_t at) const {
  const char* japanese = names_.data() + at;
  return {japanese, japanese + std::strlen(japanese) + 1};
}

int Country::edition() const {
  int32_t sum;
  std::memcpy(&sum, file_.data() + kMark.size(), sizeof sum);
  return sum;
}

Box Country::bounds() const {
  const Grid& grid = grid_[0];
  const Vec low{double(grid.column), double(grid.row)}, size{double(grid.wide), double(grid.tall)};
  return {low * kCell, (low + size) * kCell};
}

Country::Region Country::Find(int region) const {
  const RegionRow& row = regions_[size_t(region)];
  return {int(row.code), int(row.parent), NameAt(row.name), row.area, ToGround(row.middle)};
}

std::optional<int> Country::FindCode(Layer layer, int code) const {
  const auto found = std::ranges::find_if(
      regions_, [&](const RegionRow& row) { return int(row.code) == code && LayerOf(row) == layer; });
  return found == regions_.end() ? std::nullopt : std::optional(int(found - regions_.begin()));
}

const Country::Line& Country::LineOf(uint32_t point) const {
  return *std::prev(std::ranges::upper_bound(lines_, point, {}, &Line::first));
}

std::span<const uint32_t> Country::PiecesIn(size_t cell) const {
  return pieces_.subspan(cells_[cell].first, cells_[cell + 1].first - cells_[cell].first);
}

// The municipality in the middle of the cell is known. On the way there from the point, the first border
// tells on which side of it that lies.
std::optional<int> Country::MunicipalityAt(Vec ground) const {
  const Grid& grid = grid_[0];
  const int column = int(std::floor(ground.x / kCell)) - grid.column,
            row = int(std::floor(ground.y / kCell)) - grid.row;
  if (column < 0 || row < 0 || column >= grid.wide || row >= grid.tall) return std::nullopt;
  const size_t cell = size_t(row) * grid.wide + column;
  const Vec way = Vec{(column + grid.column + 0.5) * kCell, (row + grid.row + 0.5) * kCell} - ground;
  int municipality = cells_[cell].middle;
  double nearest = 1;
  for (const uint32_t piece : PiecesIn(cell)) {
    const Point* ends = &points_[piece & ~kCoast];
    const Vec a = ToGround(ends[0]) - ground, b = ToGround(ends[1]) - ground;
    if ((Cross(way, a) > 0) == (Cross(way, b) > 0)) continue;
    const double share = Cross(a, b - a) / Cross(way, b - a);
    if (share < 0 || share >= nearest) continue;
    nearest = share;
    const Line& line = LineOf(piece & ~kCoast);
    municipality = Cross(a, b) > 0 ? line.left : line.right;
  }
  return municipality < 0 ? std::nullopt : std::optional(municipality);
}

bool Country::IsWithoutCoast(const Box& box) const {
  const Grid& grid = grid_[0];
  const auto cell = [](double at, int first, int count) {
    return std::clamp(int(std::floor(at / kCell)) - first, 0, count - 1);
  };
  const int left = cell(box.low.x, grid.column, grid.wide), right = cell(box.high.x, grid.column, grid.wide);
  const int bottom = cell(box.low.y, grid.row, grid.tall), top = cell(box.high.y, grid.row, grid.tall);
  for (int row = bottom; row <= top; ++row) {
    for (int column = left; column <= right; ++column) {
      for (const uint32_t piece : PiecesIn(size_t(row) * grid.wide + column)) {
        if (!(piece & kCoast)) continue;
        const Point* ends = &points_[piece & ~kCoast];
        if (BoundsOf(std::array{ToGround(ends[0]), ToGround(ends[1])}).Meets(box)) return false;
      }
    }
  }
  return true;
}

std::map<int, Rings> Country::Outlines(Layer layer, const Box& box, double detail) const {
  const int size = SizeOf(detail);
  const auto beside = [&](Vec a, Vec b, Vec c) {
    return std::max({a.x, b.x, c.x}) < box.low.x || std::min({a.x, b.x, c.x}) > box.high.x ||
           std::max({a.y, b.y, c.y}) < box.low.y || std::min({a.y, b.y, c.y}) > box.high.y;
  };
  std::map<int, Rings> regions;
  for (const RingRow& row : rings_) {
    if (std::abs(row.area) < detail * detail || !ToGround(row.bounds).Meets(box)) continue;
    if (LayerOf(regions_[size_t(row.region)]) != layer) continue;
    Ring ring;
    for (const int32_t number : lines_of_rings_.subspan(row.first, row.count)) {
      const Line& line = lines_[size_t(number < 0 ? ~number : number)];
      const bool is_far = !ToGround(line.bounds).Meets(box);  // its ends are enough
      const uint32_t last = line.count - 1;                   // is the first of the next line
      for (uint32_t i = 0; i < last; ++i) {
        const uint32_t point = line.first + (number < 0 ? last - i : i);
        if (sizes_[point] < (is_far ? kEnd : size)) continue;
        const Vec at = ToGround(points_[point]);
        // What leads nowhere but along one side of the box is left out.
        if (const size_t n = ring.size(); n > 1 && beside(ring[n - 2], ring[n - 1], at)) ring.pop_back();
        ring.push_back(at);
        if (is_far) break;
      }
    }
    if (ring.size() > 2) regions[row.region].push_back(std::move(ring));
  }
  return regions;
}

Rings Country::LandIn(const Box& box) const {
  auto whole = Outlines(Whole, box, 0);
  return whole.empty() ? Rings() : std::move(whole.begin()->second);
}

Rings Country::WithoutSea(const Rings& area) const {
  if (area.empty()) return {};
  Box box = BoundsOf(area[0]);
  for (const Ring& ring : area) {
    const Box bounds = BoundsOf(ring);
    box = BoundsOf(std::array{box.low, box.high, bounds.low, bounds.high});
  }
  if (IsWithoutCoast(box)) return IsLand(area[0][0]) ? area : Rings();
  return Intersect(area, LandIn(box));
}

std::optional<int> Country::QuarterAt(int municipality, Vec ground) const {
  const RegionRow& row = regions_[size_t(municipality)];
  std::optional<int> nearest;
  double least = 1e300;
  for (uint32_t i = row.first_quarter; i < row.first_quarter + row.quarters; ++i) {
    const Vec way = ToGround(quarters_[i].middle) - ground;
    if (const double distance = Dot(way, way); distance < least) {
      least = distance;
      nearest = int(i);
    }
  }
  return nearest;
}

Country::Quarter Country::FindQuarter(int quarter) const {
  const QuarterRow& row = quarters_[size_t(quarter)];
  const Text plain = NameAt(row.name & 0xffffff);
  Text name = plain;
  if (const uint32_t number = row.name >> 24; number > 0) {
    name.ja += std::to_string(number) + "丁目";
    name.en += "\u00a0" + std::to_string(number);
  }
  return {std::move(name), plain, ToGround(row.middle)};
}

int Country::MunicipalityOf(int quarter) const {
  const auto after = std::ranges::partition_point(regions_, [&](const RegionRow& row) {
    return row.code >= 1000 && int(row.first_quarter + row.quarters) <= quarter;
  });
  return int(after - regions_.begin());
}

std::vector<Country::Port> Country::PortsIn(const Box& box) const {
  std::vector<Port> ports;
  const auto add = [&](Vec here, Vec there) {
    if (Box{here, here}.Meets(box)) ports.push_back({here, there});
  };
  for (const FerryRow& row : ferries_) {
    add(ToGround(row.from), ToGround(row.to));
    add(ToGround(row.to), ToGround(row.from));
  }
  return ports;
}

const Country& Japan() {
  static const Country japan(kFile);
  return japan;
}

}  // namespace town
