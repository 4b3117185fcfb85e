#include "server/walk.h"

#include <algorithm>
#include <cmath>

namespace server {
namespace {

constexpr int kMoment = 300;  // seconds

// How fast somebody may have walked who wasn't seen for so many seconds, in metres a second. After hours, a
// bus or a night train is as slow as walking.
double FastestWalk(double seconds) {
  constexpr int kLongest = 3 * 3600;
  constexpr double kRun = 8, kWalk = 2;
  return seconds <= kMoment ? kRun : seconds <= kLongest ? kWalk : 0;
}

// Since the player was seen last.
struct Way {
  double metres = 0, seconds = 1;
  double speed() const { return metres / seconds; }
  bool is_walked() const { return speed() <= FastestWalk(seconds); }
};
Way WayTo(Call& call, const town::Place& place, int64_t time) {
  const Player& player = call.player();
  if (player.lat == 0 || place.lat == 0) return {};  // one of them isn't known
  return {Length(town::FromPlace(place) - town::FromPlace({player.lat, player.lng})),
          double(std::max<int64_t>(1, time - player.seen_at))};
}

}  // namespace

Stretch StretchTo(Call& call, const town::Place& place, int64_t time) {
  const Way way = WayTo(call, place, time);
  return {way.speed(), way.is_walked(), way.is_walked() ? std::llround(way.metres) : 0};
}

Stretch WalkTo(Call& call, const town::Place& place, int64_t time) {
  Player& player = call.player();
  Stretch stretch = StretchTo(call, place, time);
  const double rate = call.tables.RankAt(player.experience).moveQmpRate;
  const auto earned = [&] { return int64_t(double(player.distance) * rate); };  // parts of a point add up
  const int64_t before = earned();
  for (const auto& row : call.tables.achievements) {
    for (const int64_t end : {row.start, row.end}) {
      if (end != 0 && time >= end) player.starts.try_emplace(end, player.distance);
    }
  }
  player.distance += stretch.metres;
  stretch.points = earned() - before;
  BeginAt(call, place, time);
  AddPoints(call, stretch.points);
  return stretch;
}

void BeginAt(Call& call, const town::Place& place, int64_t time) {
  Player& player = call.player();
  player.lat = place.lat;
  player.lng = place.lng;
  player.seen_at = time;
}

bool IsRiding(Call& call) {
  constexpr double kUnsure = 100;  // metres by which a place may be wrong
  const Way way = WayTo(call, call.place, call.now);
  return way.seconds <= kMoment && way.metres > kUnsure && !way.is_walked();
}

}  // namespace server
