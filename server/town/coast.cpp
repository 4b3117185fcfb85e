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

// Where people live, though the ridges leave them at sea: small islands, then capes and ports.
struct Home {
  double lat, lng, km;
};
constexpr Home kHomes[] = {
    {24.8, 125.28, 10},  {24.66, 124.7, 4},   {24.46, 123.0, 5},   {24.07, 123.79, 4},  {26.34, 126.79, 6},
    {26.58, 127.23, 4},  {26.95, 127.94, 5},  {26.21, 127.32, 6},  {26.72, 127.79, 4},  {25.85, 131.24, 5},
    {27.04, 128.43, 4},  {27.37, 128.6, 7},   {27.78, 128.95, 10}, {29.84, 129.87, 4},  {31.76, 129.78, 7},
    {32.7, 128.8, 12},   {32.98, 129.08, 9},  {33.32, 129.5, 10},  {33.79, 129.71, 8},  {36.24, 133.28, 10},
    {36.08, 133.03, 7},  {34.37, 134.83, 15}, {34.74, 139.39, 7},  {34.37, 139.26, 4},  {34.21, 139.14, 4},
    {34.08, 139.52, 5},  {33.11, 139.79, 6},  {32.46, 139.77, 4},  {27.08, 142.2, 5},   {26.65, 142.16, 4},
    {42.16, 139.47, 9},  {45.18, 141.24, 9},  {45.35, 141.04, 7},  {39.19, 139.55, 4},  {37.83, 138.27, 10},
    {43.33, 145.5, 18},  {44.05, 145.1, 20},  {44.36, 143.3, 15},  {42.5, 140.0, 18},   {42.95, 140.55, 10},
    {41.5, 140.15, 12},  {42.25, 140.27, 10}, {41.45, 140.95, 14}, {40.65, 140.05, 20}, {39.9, 139.85, 10},
    {40.2, 141.7, 14},   {39.64, 141.9, 10},  {38.9, 141.5, 10},   {37.05, 140.85, 12}, {36.6, 140.6, 8},
    {35.95, 140.6, 12},  {35.75, 140.75, 14}, {34.72, 138.93, 9},  {34.45, 136.75, 24}, {34.72, 136.48, 12},
    {33.72, 135.42, 14}, {33.9, 134.6, 9},    {33.35, 134.1, 14},  {34.28, 133.8, 10},  {33.35, 132.5, 24},
    {32.9, 132.88, 22},  {33.58, 131.65, 20}, {32.95, 131.85, 12}, {31.6, 131.35, 12},  {31.1, 130.7, 9},
    {32.45, 130.15, 18}, {33.18, 129.75, 8},  {33.98, 130.95, 8},  {34.49, 133.36, 8},  {35.65, 135.05, 17},
    {42.55, 143.05, 35}, {42.1, 142.95, 24},  {44.75, 142.45, 30}, {37.38, 136.95, 14}, {37.42, 137.2, 12}};

double Fray(Vec ground) {
  const auto wave = [&](double length, double height, uint64_t salt) {
    return height * Waves(ground.x / length, ground.y / length, salt);
  };
  return wave(83e3, 22e3, 400) + wave(31e3, 22e3, 401) + wave(12e3, 12e3, 402) + wave(4.7e3, 5e3, 403);
}

// Maps stretch towards the poles.
double StretchAt(double lat) { return kWorld / 40075e3 / std::cos(lat * 0.017453); }

struct Line {
  Vec from, way;
  double from_width, growth;
};

const auto& Lines() {
  static const auto lines = [] {
    std::array<Line, std::size(kRidges)> lines;
    for (size_t i = 0; i < lines.size(); ++i) {
      const Ridge& ridge = kRidges[i];
      const Vec from = FromPlace(ridge.from), to = FromPlace(ridge.to);
      const double stretch = StretchAt(ridge.from.lat);
      lines[i] = {from, to - from, ridge.from_km * 1000 * stretch,
                  (ridge.to_km - ridge.from_km) * 1000 * stretch};
    }
    return lines;
  }();
  return lines;
}

struct Disc {
  Vec middle;
  double radius;
};

// How far a point lies within the ground around somebody's home.
double AtHome(Vec ground) {
  constexpr double kFarthest = 70e3, kMostFray = 1.3;
  static const auto discs = [] {
    std::array<Disc, std::size(kHomes)> discs;
    std::ranges::transform(kHomes, discs.begin(), [](const Home& home) {
      return Disc{FromPlace({home.lat, home.lng}), home.km * 1000 * StretchAt(home.lat)};
    });
    std::ranges::sort(discs, {}, [](const Disc& disc) { return disc.middle.y; });
    return discs;
  }();
  // They stand from south to north; at sea, nearly all are far away.
  const auto first = std::ranges::lower_bound(discs, ground.y - kFarthest, {},
                                              [](const Disc& disc) { return disc.middle.y; });
  double inside = -1e9;
  for (auto disc = first; disc != discs.end() && disc->middle.y < ground.y + kFarthest; ++disc) {
    const double distance = Length(ground - disc->middle);
    if (distance > disc->radius * kMostFray) continue;
    const double fray = 1 + .2 * Waves(ground.x / 12e3, ground.y / 12e3, 404) +
                        .1 * Waves(ground.x / 3e3, ground.y / 3e3, 405);
    inside = std::max(inside, disc->radius * fray - distance);
  }
  return inside;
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
  if (std::abs(inland) < kMostFray) inland += Fray(ground);
  return inland > 0 ? inland : std::max(inland, AtHome(ground));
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
