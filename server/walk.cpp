#include "server/walk.h"

#include <algorithm>
#include <cmath>

namespace server {
namespace {

// Seconds.
constexpr int64_t kMoment = 300, kLongestWalk = 3 * 3600;

// How fast somebody may have walked who wasn't seen for so many seconds, in metres a second. After hours, a
// bus or a night train is as slow as walking.
double FastestWalk(const Call& call, double seconds) {
  constexpr int kGap = 120;
  constexpr double kWalk = 2;
  return seconds <= kGap ? call.tables.Constant("FASTEST_RUN") : seconds <= kLongestWalk ? kWalk : 0;
}

double Metres(const town::Place& from, const town::Place& to) {
  return Length(town::FromPlace(to) - town::FromPlace(from));
}

// Goes on with a way. Within a few steps its end stays: on the spot, positions tremble.
Stretch GoTo(const Call& call, WayEnd& end, const town::Place& place, int64_t time) {
  constexpr double kStride = 10;  // metres
  constexpr int64_t kStart = 10;  // seconds that the first of them take after a rest
  const WayEnd from = std::exchange(end, {place.lat, place.lng, time});
  if (from.lat == 0) return {};  // it begins here
  const double metres = Metres({from.lat, from.lng}, place);
  const auto seconds = double(std::max<int64_t>(1, time - from.at));
  Stretch stretch{metres / seconds, metres / seconds <= FastestWalk(call, seconds)};
  if (metres < kStride) {
    end = {from.lat, from.lng, std::max(from.at, time - kStart)};
  } else if (stretch.is_walked) {
    stretch.metres = int64_t(metres);
    const double share = double(stretch.metres) / metres;  // the part of a metre is still ahead
    end.lat = std::lerp(from.lat, place.lat, share);
    end.lng = std::lerp(from.lng, place.lng, share);
  }
  return stretch;
}

WayEnd EndOf(const Player& player) { return {player.lat, player.lng, player.seen_at}; }

// Metres walked up to that time, which brings walking points.
void Count(Call& call, Stretch& stretch, int64_t time) {
  Player& player = call.player();
  const double rate = call.tables.RankAt(player.experience).moveQmpRate;
  const auto earned = [&] { return int64_t(double(player.distance) * rate); };  // parts of a point add up
  const int64_t before = earned();
  for (const auto& row : call.tables.achievements) {
    for (const int64_t end : {row.start, row.end}) {
      if (end != 0 && call.now >= end) player.starts.try_emplace(end, player.distance);
    }
  }
  for (auto& [end, metres] : player.starts) {  // what is told late was walked before it
    if (time < end) metres += stretch.metres;
  }
  player.distance += stretch.metres;
  stretch.points = earned() - before;
  AddPoints(call, stretch.points);
}

// The server hears each minute where the player is, and nothing of the turns in between: what it has counted
// by that counts as a part of the stretch.
int64_t WithoutReports(Call& call, int64_t began, int64_t ended, int64_t metres) {
  std::vector<std::pair<int64_t, int64_t>> reports;  // when they began, and what is left of their metres
  {
    auto row = call.store.Query(
        "SELECT began, metres FROM walks WHERE player = ? AND NOT is_record AND began > ? AND began < ? AND "
        "ended > ?",
        call.player_id, began - kLongestWalk, ended, began);
    while (row.Next()) reports.emplace_back(row.Number(0), row.Number(1));
  }
  for (const auto& [start, counted] : reports) {
    const int64_t same = std::min(counted, metres);
    metres -= same;
    call.store.Run("UPDATE walks SET metres = ? WHERE player = ? AND NOT is_record AND began = ?",
                   counted - same, call.player_id, start);
  }
  return metres;
}

}  // namespace

Stretch StretchTo(Call& call, const town::Place& place, int64_t time) {
  WayEnd end = EndOf(call.player());
  return place.lat != 0 ? GoTo(call, end, place, time) : Stretch();
}

Stretch WalkTo(Call& call, const town::Place& place, int64_t time) {
  if (place.lat == 0) return {};  // a tunnel, perhaps: the way goes on behind it
  WayEnd end = EndOf(call.player());
  const int64_t began = end.at;
  Stretch stretch = GoTo(call, end, place, time);
  Count(call, stretch, time);
  if (stretch.metres > 0) {
    call.store.Run("INSERT OR REPLACE INTO walks VALUES(?, 0, ?, ?, ?)", call.player_id, began, time,
                   stretch.metres);
  }
  BeginAt(call, {end.lat, end.lng}, end.at);
  return stretch;
}

bool IsToldFirst(Call& call, int64_t time) {
  int64_t began = time;
  {
    auto record = call.store.Query(
        "SELECT began, ended FROM walks WHERE player = ? AND is_record AND began <= ? "
        "ORDER BY began DESC LIMIT 1",
        call.player_id, time);
    if (record.Next()) {
      if (time <= record.Number(1)) return false;
      if (time <= record.Number(1) + kMoment) began = record.Number(0);
    }
  }
  call.store.Run("INSERT OR REPLACE INTO walks VALUES(?, 1, ?, ?, 0)", call.player_id, began, time);
  return true;
}

int64_t WalkLate(Call& call, const town::Place& place, int64_t time) {
  if (time > call.now) return 0;
  Player& player = call.player();
  const bool goes_on = time > player.seen_at;  // beyond what the server has heard
  WayEnd end = goes_on ? EndOf(player) : player.late_end;
  if (!goes_on && (time < end.at || time > end.at + kMoment)) end = {};  // another walk
  const int64_t began = end.at;
  Stretch stretch = GoTo(call, end, place, time);
  if (stretch.metres > 0) stretch.metres = WithoutReports(call, began, time, stretch.metres);
  Count(call, stretch, time);
  goes_on ? BeginAt(call, {end.lat, end.lng}, end.at) : void(player.late_end = end);
  return stretch.metres;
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
