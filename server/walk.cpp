#include "server/walk.h"

#include <algorithm>
#include <cmath>

namespace server {
namespace {

constexpr int kMoment = 300;  // seconds

// How fast somebody may have walked who wasn't seen for so many seconds, in metres a second. After hours, a
// bus or a night train is as slow as walking.
double FastestWalk(const Call& call, double seconds) {
  constexpr int kLongest = 3 * 3600;
  constexpr double kWalk = 2;
  return seconds <= kMoment ? call.tables.Constant("FASTEST_RUN") : seconds <= kLongest ? kWalk : 0;
}

double Metres(const town::Place& from, const town::Place& to) {
  return Length(town::FromPlace(to) - town::FromPlace(from));
}

}  // namespace

Stretch StretchTo(Call& call, const town::Place& place, int64_t time) {
  const Player& player = call.player();
  if (player.lat == 0 || place.lat == 0) return {};  // one of them isn't known
  const double metres = Metres({player.lat, player.lng}, place);
  const auto seconds = double(std::max<int64_t>(1, time - player.seen_at));
  const bool is_walked = metres / seconds <= FastestWalk(call, seconds);
  return {metres / seconds, is_walked, is_walked ? std::llround(metres) : 0};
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

bool IsRide(const Call& call, Pace& pace, const town::Place& place, int64_t time) {
  constexpr int64_t kSpan = 12;   // seconds: in less, a position that trembles looks like a ride
  constexpr int64_t kLeap = 400;  // metres a second: one of the positions was wrong
  const int64_t seconds = time - pace.at;
  const double speed = Metres({pace.lat, pace.lng}, place) / double(std::max(kSpan, seconds));
  const bool is_fast = speed > call.tables.Constant("FASTEST_RUN");
  const bool is_seen = seconds >= 0 && seconds <= kMoment && speed <= kLeap;
  if (!is_seen || is_fast || seconds >= kSpan) pace = {place.lat, place.lng, time, is_seen && is_fast};
  return pace.is_ride;
}

}  // namespace server
