#include "server/town/coast.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "server/town/chance.h"
#include "server/town/ground.h"

namespace town {

namespace {

// Ridges of the islands, from one place to another, with the distance to the coast in kilometres at each end.
struct Ridge {
  Place from;
  double from_km;
  Place to;
  double to_km;
};
constexpr Ridge kRidges[] = {
    {{43.1, 141.5}, 95, {43.4, 143.4}, 95},  {{43.4, 141.9}, 90, {45.1, 141.9}, 32},
    {{43.3, 143.6}, 85, {43.5, 145.0}, 35},  {{42.7, 140.6}, 45, {41.7, 140.5}, 28},
    {{40.9, 140.8}, 62, {39.5, 140.9}, 88},  {{39.5, 140.9}, 88, {37.9, 140.2}, 88},
    {{37.9, 140.2}, 88, {36.3, 139.2}, 110}, {{36.3, 139.2}, 110, {35.5, 139.6}, 52},
    {{35.7, 140.2}, 48, {35.2, 140.1}, 24},  {{35.3, 138.4}, 70, {35.0, 137.6}, 66},
    {{36.3, 139.0}, 105, {35.9, 137.3}, 98}, {{36.5, 137.0}, 48, {37.3, 137.0}, 18},
    {{35.9, 137.3}, 98, {35.1, 135.9}, 66},  {{35.1, 135.9}, 66, {34.0, 135.8}, 42},
    {{35.1, 135.6}, 62, {34.95, 133.9}, 64}, {{34.9, 133.8}, 58, {34.6, 132.4}, 50},
    {{34.6, 132.4}, 50, {34.2, 131.3}, 36},  {{34.05, 134.2}, 51, {33.6, 133.1}, 44},
    {{33.6, 133.1}, 44, {33.0, 132.8}, 22},  {{33.5, 130.7}, 50, {32.6, 131.1}, 66},
    {{32.6, 131.1}, 66, {31.6, 130.7}, 46},  {{33.2, 130.1}, 26, {32.8, 129.9}, 20},
    {{26.7, 128.1}, 13, {26.2, 127.7}, 17},  {{28.35, 129.5}, 16, {28.2, 129.3}, 14},
    {{24.4, 124.2}, 44, {24.4, 123.8}, 26},  {{38.1, 138.4}, 17, {37.9, 138.3}, 14},
    {{34.5, 129.4}, 11, {34.2, 129.3}, 10},  {{30.4, 130.5}, 14, {30.5, 131.0}, 10},
    {{34.75, 139.4}, 8, {34.7, 139.4}, 8},
};

double Fray(Vec ground) {
  const auto wave = [&](double length, double height, uint64_t salt) {
    return height * Waves(ground.x / length, ground.y / length, salt);
  };
  return wave(83e3, 22e3, 400) + wave(31e3, 22e3, 401) + wave(12e3, 12e3, 402) + wave(4.7e3, 5e3, 403);
}

struct Line {
  Vec from, way;
  double from_width, growth;  // metres on the ground, which maps stretch towards the poles
};

const auto& Lines() {
  static const auto lines = [] {
    std::array<Line, std::size(kRidges)> lines;
    for (size_t i = 0; i < lines.size(); ++i) {
      const Ridge& ridge = kRidges[i];
      const Vec from = FromPlace(ridge.from), to = FromPlace(ridge.to);
      const double stretch = kWorld / 40075e3 / std::cos(ridge.from.lat * 0.017453);
      lines[i] = {from, to - from, ridge.from_km * 1000 * stretch,
                  (ridge.to_km - ridge.from_km) * 1000 * stretch};
    }
    return lines;
  }();
  return lines;
}

}  // namespace

double Inland(Vec ground) {
  constexpr double kMostFray = 61e3;
  double inland = -1e9;
  for (const Line& line : Lines()) {
    const Vec to = ground - line.from;
    const double share = std::clamp(Dot(to, line.way) / Dot(line.way, line.way), 0.0, 1.0);
    inland = std::max(inland, line.from_width + line.growth * share - Length(to - line.way * share));
  }
  return std::abs(inland) > kMostFray ? inland : inland + Fray(ground);
}

bool IsLand(int column, int row) {
  // Every border asks for the sections around it again and again.
  struct Known {
    int column = -1, row = -1;
    bool land = false;
  };
  constexpr unsigned kKnown = 1 << 14;
  thread_local std::array<Known, kKnown> known;
  Known& here = known[(unsigned(column) * 131u + unsigned(row)) % kKnown];
  if (here.column != column || here.row != row)
    here = {column, row, Inland(Vec{column + 0.5, row + 0.5} * kSpacing) > 0};
  return here.land;
}

bool OverJapan(const Box& box) {
  static const Box kJapan{FromPlace({20, 122}), FromPlace({46, 154})};
  return kJapan.Meets(box);
}

}  // namespace town
