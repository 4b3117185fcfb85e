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

}  // namespace

Stretch StretchTo(Call& call, const town::Place& place, int64_t time) {
  const Player& player = call.player();
  const double metres = Length(town::FromPlace(place) - town::FromPlace({player.lat, player.lng})),
               seconds = double(std::max<int64_t>(1, time - player.seen_at));
  const bool known = player.lat != 0 && place.lat != 0;
  Stretch stretch{.speed = known ? metres / seconds : 0};
  stretch.is_walked = stretch.speed <= FastestWalk(seconds);
  if (known && stretch.is_walked) stretch.metres = std::llround(metres);
  return stretch;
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
  player.lat = place.lat;
  player.lng = place.lng;
  player.seen_at = time;
  AddPoints(call, stretch.points);
  return stretch;
}

void BeginWalk(Call& call) {
  Player& player = call.player();
  if (player.lat != 0 || call.place.lat == 0) return;
  player.lat = call.place.lat;
  player.lng = call.place.lng;
  player.seen_at = call.now;
}

bool IsRiding(Call& call) {
  constexpr double kUnsure = 100;  // metres by which a place may be wrong
  const Player& player = call.player();
  if (player.lat == 0 || call.place.lat == 0) return false;
  const double metres = Length(town::FromPlace(call.place) - town::FromPlace({player.lat, player.lng})),
               seconds = double(std::max<int64_t>(1, call.now - player.seen_at));
  return seconds <= kMoment && metres > kUnsure && metres / seconds > FastestWalk(seconds);
}

}  // namespace server
