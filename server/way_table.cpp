#include "server/way_table.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>
#include <string>

namespace server {

namespace {

// Seconds in a row of the table. With an hour in each row, a day is read quickly. Positions are stored in
// their memory layout.
constexpr int64_t kRow = 3600;

struct PackedPoint {
  int16_t second = 0;  // seconds since the start of the hour
  int16_t radius = 0;  // decimetres
  int32_t lat = 0, lng = 0;
  auto operator<=>(const PackedPoint&) const = default;
};
constexpr double kParts = 1e7, kDecimetres = 10;  // units in a degree, and in a metre

PackedPoint Pack(const WayPoint& point) {
  return {int16_t(point.time % kRow), int16_t(std::lround(point.radius * kDecimetres)),
          int32_t(std::lround(point.place.lat * kParts)), int32_t(std::lround(point.place.lng * kParts))};
}

town::Place PlaceOf(const PackedPoint& point) { return {point.lat / kParts, point.lng / kParts}; }

std::vector<PackedPoint> ReadPoints(const std::string& row) {
  std::vector<PackedPoint> points(row.size() / sizeof(PackedPoint));
  std::memcpy(points.data(), row.data(), points.size() * sizeof(PackedPoint));
  return points;
}

// Stores positions of an hour, and returns the times of new ones. Of two close positions in the same second,
// it keeps the same one in whichever order they arrive. If they are far apart, it keeps both.
std::vector<int64_t> KeepHour(Call& call, bool isOpen, int64_t hour, std::span<const WayPoint> told) {
  std::vector<PackedPoint> points;
  if (auto row = call.store.Query("SELECT points FROM ways WHERE player = ? AND is_open = ? AND hour = ?",
                                  call.playerId, isOpen, hour);
      row.Next())
    points = ReadPoints(row.Text(0));
  std::vector<int64_t> fresh;
  for (const WayPoint& each : told) {
    const PackedPoint point = Pack(each);
    const auto first = std::ranges::lower_bound(points, point.second, {}, &PackedPoint::second),
               end = std::ranges::upper_bound(points, point.second, {}, &PackedPoint::second);
    const auto same = std::find_if(first, end, [&](const PackedPoint& other) {
      return glm::length(town::FromPlace(PlaceOf(other)) - town::FromPlace(each.place)) <= kApart;
    });
    if (same != end) {
      *same = std::max(*same, point);
    } else {
      points.insert(end, point);
      fresh.push_back(each.time);
    }
  }
  std::ranges::sort(points);
  const std::string_view packed(reinterpret_cast<const char*>(points.data()),
                                points.size() * sizeof(PackedPoint));
  call.store.Run("INSERT OR REPLACE INTO ways VALUES(?, ?, ?, ?)", call.playerId, isOpen, hour, packed);
  return fresh;
}

}  // namespace

std::vector<WayPoint> ReadWay(Call& call, bool isOpen, int64_t begin, int64_t end) {
  std::vector<WayPoint> way;
  auto row = call.store.Query(
      "SELECT hour, points FROM ways WHERE player = ? AND is_open = ? AND hour >= ? AND hour <= ? ORDER BY "
      "hour",
      call.playerId, isOpen, begin / kRow, end / kRow);
  while (row.Next()) {
    for (const PackedPoint& point : ReadPoints(row.Text(1))) {
      const int64_t time = row.Number(0) * kRow + point.second;
      if (time >= begin && time < end) way.push_back({time, PlaceOf(point), point.radius / kDecimetres});
    }
  }
  return way;
}

std::vector<int64_t> KeepWay(Call& call, bool isOpen, std::vector<WayPoint> points) {
  std::ranges::stable_sort(points, {}, &WayPoint::time);
  std::vector<int64_t> fresh;
  for (auto first = points.begin(), end = first; first != points.end(); first = end) {
    const int64_t hour = first->time / kRow;
    end = std::find_if(first, points.end(), [&](const WayPoint& point) { return point.time / kRow != hour; });
    for (const int64_t time : KeepHour(call, isOpen, hour, {first, end})) fresh.push_back(time);
  }
  return fresh;
}

}  // namespace server
