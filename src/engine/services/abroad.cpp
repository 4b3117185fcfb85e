#include "engine/services/abroad.h"

#include <fmt/format.h>

#include <algorithm>
#include <cinttypes>
#include <cmath>
#include <cstdio>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <sstream>
#include <utility>

#include "engine/files/files.h"

namespace engine {

namespace {

constexpr int kDirections = 24;

GeoPoint Go(const GeoPoint& from, const glm::dvec2& way) {
  const DegreeSize degree = DegreeAt(from.latitude);
  return from + GeoPoint{way.y / degree.north, way.x / degree.east};
}

GeoPoint GoStraight(const GeoPoint& from, int direction, double metres) {
  const double angle = glm::radians(360. * direction / kDirections);
  return Go(from, metres * glm::dvec2(std::sin(angle), std::cos(angle)));
}

bool IsRide(const Fix& before, const Fix& now) {
  constexpr double kFastestRun = 8;  // metres a second
  const double seconds = static_cast<double>(std::max<std::int64_t>(0, now.time - before.time)) / 1000;
  return before.time != 0 && glm::length(Way(before.place, now.place)) > kFastestRun * seconds;
}

constexpr std::int64_t kMostDays = 1'000'000;  // earlier files count days; larger numbers are milliseconds
// Returns the time at which a day of an earlier file began: 4 in the morning, local time.
std::int64_t BeginOfDay(std::int64_t day, double longitude) {
  constexpr std::int64_t kHour = 3'600'000, kDay = 24 * kHour;
  return day * kDay + 4 * kHour - std::llround(longitude / 360 * kDay);
}

}  // namespace

Abroad::Abroad(std::filesystem::path file) : told(kMostDays), file_(std::move(file)) {
  std::istringstream lines(ReadFile(file_).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    Piece piece;
    const int read =
        std::sscanf(line.c_str(), "%" SCNd64 " %lf %lf %lf %lf %lf", &piece.since, &piece.begin.latitude,
                    &piece.begin.longitude, &piece.start.latitude, &piece.start.longitude, &piece.reach);
    const bool isDay = piece.since < kMostDays;
    if (read < (isDay ? 5 : 6)) continue;  // the line was cut short
    if (isDay) piece.since = BeginOfDay(piece.since, piece.begin.longitude);
    pieces_.push_back(piece);
    told = std::max(told, piece.since);
    isWanted = true;
  }
}

GeoPoint Abroad::Piece::Move(const GeoPoint& place) const { return Go(start, Way(begin, place)); }

void Abroad::Lay(Fix& fix, Walk& walk) {
  if (!area) return;
  const Fix seen = fix;
  if (IsOutside(fix.place)) {
    if (walk.start && fix.time > told) Begin(fix, *std::exchange(walk.start, std::nullopt));
    if (isWanted != true) return;
    fix.place = fix.time == walk.seen.time ? walk.place : Find(fix, walk);
    told = std::max(told, fix.time);
  }
  walk.seen = seen;
  walk.place = fix.place;
}

// The pieces with the same `since` belong to one start that the player chose. Returns the first piece of the
// latest start before a time, or of the oldest start if there was none yet.
const Abroad::Piece* Abroad::FirstOf(std::int64_t time) const {
  const auto first = std::ranges::max_element(
      pieces_, {}, [time](const Piece& piece) { return piece.since <= time ? piece.since : -piece.since; });
  return first == pieces_.end() ? nullptr : &*first;
}

// Begins a new set of pieces at a start that the player has chosen, unless it is the same start as before.
void Abroad::Begin(const Fix& fix, const GeoPoint& start) {
  const Piece* first = FirstOf(fix.time);
  const bool isSame = first != nullptr && glm::length(Way(first->start, start)) < 1;
  if (!isSame && !IsOutside(start)) Add(told + 1, fix.place, start);
}

// Returns the place in the area for a fix from abroad. The oldest piece that reaches it counts, so that later
// ones change nothing. During a ride beyond all pieces, the player stands still until the next walk.
GeoPoint Abroad::Find(const Fix& fix, const Walk& walk) {
  constexpr double kNear = 50'000;  // metres
  const Piece* first = FirstOf(fix.time);
  const std::int64_t since = first != nullptr ? first->since : kMostDays;
  const Piece* nearest = nullptr;
  double least = kNear;
  for (const Piece& piece : pieces_) {
    if (piece.since != since) continue;
    const double metres = glm::length(Way(piece.begin, fix.place));
    if (metres < piece.reach) return piece.Move(fix.place);
    if (metres >= least) continue;
    nearest = &piece;
    least = metres;
  }
  if (IsRide(walk.seen, fix)) return walk.place;
  GeoPoint start = nearest != nullptr ? nearest->Move(fix.place) : walk.place;
  // Some devices first report an old position, for which a piece is added. If the player hasn't moved since,
  // that piece's land is still unused, and the new piece can take it.
  const bool isNew = walk.seen.time != 0 && !pieces_.empty() && pieces_.back().start == walk.place;
  if (nearest != nullptr ? RoomAt(start) == 0 : !isNew) start = FindRoom(start);
  Add(since, fix.place, start);
  return start;
}

void Abroad::Add(std::int64_t since, const GeoPoint& begin, const GeoPoint& start) {
  isWanted = true;
  pieces_.push_back({since, begin, start, std::max(RoomAt(start), kLeast)});
  AppendToFile(file_, fmt::format("\n{} {} {} {} {} {}\n", since, begin.latitude, begin.longitude,
                                  start.latitude, start.longitude, pieces_.back().reach));
}

// Returns how many metres of land there are in all directions; 0 at a shore.
double Abroad::RoomAt(const GeoPoint& place) const {
  constexpr double kMost = 16'000;
  double room = 0;
  for (double ring = kLeast; ring <= kMost; ring *= 2) {
    for (int direction = 0; direction < kDirections; ++direction)
      if (!area->isLand(GoStraight(place, direction, ring))) return room;
    room = ring;
  }
  return room;
}

// Returns the nearest place without a piece that has land for a walk in all directions. If there is none
// nearby, as on a small island, less land is enough.
GeoPoint Abroad::FindRoom(GeoPoint near) const {
  constexpr struct {
    double room, farthest;  // metres
  } kWishes[] = {{4000, 25'000}, {1000, 25'000}, {4000, 2'000'000}};
  if (IsOutside(near)) near = area->entrance;
  for (const auto& [room, farthest] : kWishes) {
    const auto fits = [&, room = room](const GeoPoint& place) {
      const auto holds = [&](const Piece& piece) {
        return glm::length(Way(piece.start, place)) < piece.reach + room;
      };
      return area->isLand(place) && std::ranges::none_of(pieces_, holds) && RoomAt(place) >= room;
    };
    for (double metres = 0; metres < farthest; metres = 1.05 * metres + 500) {
      for (int direction = 0; direction < kDirections; ++direction) {
        const GeoPoint place = GoStraight(near, direction, metres);
        if (fits(place)) return place;
      }
    }
  }
  return area->entrance;
}

}  // namespace engine
