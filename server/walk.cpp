#include "server/walk.h"

#include <algorithm>
#include <cmath>

namespace server {
namespace {

// Seconds.
constexpr int64_t kMinute = 60, kGap = 10 * kMinute, kLongestWalk = 180 * kMinute;
constexpr int64_t kStart = 10;  // that the first steps take after a rest
constexpr double kStride = 10;  // metres
constexpr double kRun = 4.5;    // metres a second that one keeps up

// How fast somebody may have walked who wasn't seen for so many seconds, in metres a second. After hours, a
// bus or a night train is as slow as walking.
double FastestWalk(const Call& call, double seconds) {
  constexpr double kWalk = 2;
  return seconds <= 2 * kMinute    ? call.tables.Constant("FASTEST_RUN")
         : seconds <= 5 * kMinute  ? kRun
         : seconds <= kLongestWalk ? kWalk
                                   : 0;
}

// A position that is so far off for so many seconds, and then back, was wrong. Metres; seconds.
constexpr double kFar = 100;
constexpr int64_t kBlink = 30;

double Metres(const town::Place& from, const town::Place& to) {
  return Length(town::FromPlace(to) - town::FromPlace(from));
}

town::Place Between(const town::Place& from, const town::Place& to, double share) {
  return {std::lerp(from.lat, to.lat, share), std::lerp(from.lng, to.lng, share)};
}

// Goes on with a way that has come to its end at `since`. On the spot positions tremble, and lead further off
// the longer one stays: the end stays until nobody can have strolled less. The way may be longer than
// straight.
Stretch GoTo(const Call& call, WayEnd& end, const town::Place& place, int64_t time, int64_t since,
             double way = 0) {
  constexpr double kStroll = .6;  // metres a second
  constexpr double kSpot = 40;    // metres
  const WayEnd from = std::exchange(end, {place.lat, place.lng, time});
  if (from.lat == 0) return {};  // it begins here
  const double straight = Metres({from.lat, from.lng}, place), metres = std::max(way, straight);
  const auto seconds = double(std::max<int64_t>(1, time - from.at));
  Stretch stretch{metres / seconds, metres / seconds <= FastestWalk(call, seconds)};
  if (straight < std::clamp(kStroll * double(time - since), kStride, kSpot)) {
    end = {from.lat, from.lng, std::max(from.at, time - kStart)};
  } else if (stretch.is_walked) {
    stretch.metres = int64_t(metres);
    // The part of a metre is still ahead.
    const double ahead = metres - double(stretch.metres);
    const town::Place last = Between({from.lat, from.lng}, place, 1 - ahead / straight);
    end.lat = last.lat;
    end.lng = last.lng;
  }
  return stretch;
}

WayEnd EndOf(const Player& player) { return {player.lat, player.lng, player.seen_at}; }

// With the game open. Nobody walks who was seen on a ride since, by the blocks that were visited.
Stretch GoOn(Call& call, WayEnd& end, const town::Place& place, int64_t time) {
  const Pace& pace = call.player().pace;
  const bool is_ride = pace.is_ride && pace.at > end.at;
  const Turns& turns = call.player().turns;
  const double way = turns.metres > 0 ? turns.metres + Metres({turns.lat, turns.lng}, place) : 0;
  const Stretch stretch = GoTo(call, end, place, time, end.at, way);
  return is_ride ? Stretch{stretch.speed, false} : stretch;
}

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

// ---- The table of walks
//
// A record is a time of which each moment was told. Of the other stretches, the server knows both ends. Their
// metres add up to all that was walked.

void Keep(Call& call, bool is_record, int64_t began, int64_t ended, int64_t metres) {
  call.store.Run(
      "INSERT INTO walks VALUES(?, ?, ?, ?, ?) ON CONFLICT(player, is_record, began) DO UPDATE SET "
      "ended = max(ended, excluded.ended), metres = metres + excluded.metres",
      call.player_id, is_record, began, ended, metres);
}

struct Record {
  int64_t began = 0, ended = 0;
};
Record LastRecord(Call& call, int64_t time) {
  auto row = call.store.Query(
      "SELECT began, ended FROM walks WHERE player = ? AND is_record AND began <= ? ORDER BY began DESC "
      "LIMIT 1",
      call.player_id, time);
  return row.Next() ? Record{row.Number(0), row.Number(1)} : Record();
}

// What was counted of that time by its ends is a part of what is told of it now, and moves there. None where
// nothing was.
std::optional<int64_t> TakeOver(Call& call, int64_t began, int64_t ended, int64_t most) {
  std::vector<std::pair<int64_t, int64_t>> stretches;  // when they began, and what is left of their metres
  {
    auto row = call.store.Query(
        "SELECT began, metres FROM walks WHERE player = ? AND NOT is_record AND began > ? AND began < ? AND "
        "ended > ?",
        call.player_id, began - kLongestWalk, ended, began);
    while (row.Next()) stretches.emplace_back(row.Number(0), row.Number(1));
  }
  int64_t taken = 0;
  for (const auto& [start, metres] : stretches) {
    const int64_t same = std::min(metres, most - taken);
    if (same == 0) continue;
    taken += same;
    call.store.Run("UPDATE walks SET metres = ? WHERE player = ? AND NOT is_record AND began = ?",
                   metres - same, call.player_id, start);
  }
  return stretches.empty() ? std::nullopt : std::optional(taken);
}

}  // namespace

Stretch StretchTo(Call& call, const town::Place& place, int64_t time) {
  WayEnd end = EndOf(call.player());
  return place.lat != 0 ? GoOn(call, end, place, time) : Stretch();
}

Stretch WalkTo(Call& call, const town::Place& place, int64_t time) {
  if (place.lat == 0) return {};  // a tunnel, perhaps: the way goes on behind it
  WayEnd end = EndOf(call.player());
  const int64_t began = end.at;
  Stretch stretch = GoOn(call, end, place, time);
  Count(call, stretch, time);
  if (stretch.metres > 0) Keep(call, false, began, time, stretch.metres);
  BeginAt(call, {end.lat, end.lng}, end.at);
  return stretch;
}

void PassBy(Call& call, const town::Place& place) {
  Player& player = call.player();
  Turns& turns = player.turns;
  const bool is_first = turns.metres == 0;
  const town::Place from = is_first ? town::Place{player.lat, player.lng} : town::Place{turns.lat, turns.lng};
  if (place.lat == 0 || from.lat == 0) return;
  if (const double metres = Metres(from, place); metres >= kStride)
    turns = {place.lat, place.lng, turns.metres + metres};
}

int64_t WalkedToday(Call& call) {
  const int64_t midnight = DayOf(call.now) * kDay - kJapan;
  auto row = call.store.Query(
      "SELECT coalesce(sum(metres), 0) FROM walks WHERE player = ? AND is_record IN (0, 1) AND began > ? AND "
      "ended >= ?",
      call.player_id, midnight - kLongestWalk, midnight);
  return row.Next() ? row.Number(0) : 0;
}

size_t CountSure(const std::vector<WayPoint>& points) {
  size_t count = points.size();
  for (size_t i = count; i-- > 1 && points[i].time + kBlink >= points.back().time;) {
    if (Metres(points[i - 1].place, points[i].place) > kFar) count = i;
  }
  return count;
}

std::vector<std::optional<town::Place>> Steady(Call& call, const std::vector<WayPoint>& points) {
  constexpr int64_t kAround = 10;  // seconds
  const WayEnd& last = call.player().late_end;
  const auto is_run = [fastest = call.tables.Constant("FASTEST_RUN")](const WayPoint& a, const WayPoint& b) {
    return Metres(a.place, b.place) <= fastest * double(std::max<int64_t>(1, b.time - a.time));
  };
  std::vector<WayPoint> good;
  std::vector<size_t> numbers;
  for (size_t i = 0; i < points.size(); ++i) {
    const bool goes_on = points[i].time >= last.at && points[i].time <= last.at + kGap;
    const WayPoint from = !good.empty() ? good.back()
                          : goes_on     ? WayPoint{{last.lat, last.lng}, last.at}
                                        : points[i];
    const double metres = Metres(from.place, points[i].place);
    for (size_t back = i + 1; metres > kFar && back < points.size(); ++back) {
      if (points[back].time > points[i].time + kBlink) break;
      if (Metres(from.place, points[back].place) > metres / 2) continue;
      const bool has_turned = is_run(from, points[i]) && is_run(points[back - 1], points[back]);
      if (!has_turned) i = back;
      break;
    }
    good.push_back(points[i]);
    numbers.push_back(i);
  }

  std::vector<std::optional<town::Place>> steady(points.size());
  for (size_t i = 0; i < good.size(); ++i) {
    const int64_t time = good[i].time;
    town::Place sum = good[i].place;
    size_t pairs = 0;  // of places around that one
    for (size_t j = 1; j <= i && i + j < good.size(); ++j, ++pairs) {
      const WayPoint &before = good[i - j], &after = good[i + j];
      if (before.time < time - kAround || after.time > time + kAround) break;
      sum = {sum.lat + before.place.lat + after.place.lat, sum.lng + before.place.lng + after.place.lng};
    }
    const double count = 1 + 2 * double(pairs);
    steady[numbers[i]] = {sum.lat / count, sum.lng / count};
  }
  return steady;
}

LateWay::LateWay(Call& call) : call_(call), last_(call.player().late_end), since_(last_.at - kMinute / 2) {
  if (const Pace& pace = call.player().late_pace; pace.is_ride) rode_ = pace.at;
}

std::optional<LateWay::Step> LateWay::GoTo(const town::Place& place, int64_t time, bool is_ride) {
  // Seconds: between two points that leave nothing open; for which a car waits or crawls.
  constexpr int64_t kSeen = 30, kStop = 40;
  Player& player = call_.player();
  WayEnd& end = player.late_end;
  const WayEnd live = EndOf(player);
  if (live.at < time && live.at > last_.at) {  // beyond what the server has heard
    end = last_ = live;
    since_ = live.at - kMinute / 2;
  }
  const Record known = LastRecord(call_, time);
  if (time == last_.at && time <= known.ended) return std::nullopt;  // in the same second
  const bool is_other = time < last_.at || time > last_.at + kGap || known.ended > last_.at + kStart;
  if (is_other) end = last_ = {};  // another walk, or the same with a known one in between
  const WayEnd from = std::exchange(last_, {place.lat, place.lng, time});
  if (time <= known.ended) {
    end = last_;
    since_ = time;
    return std::nullopt;
  }
  Stretch stretch = server::GoTo(call_, end, place, time, since_);
  if (end.at == time) since_ = time;
  if (is_ride || !stretch.is_walked) rode_ = time;
  if (rode_ > time) rode_ = 0;  // after a walk that is told later
  stretch.is_walked = from.at > rode_ + kStop;
  if (!stretch.is_walked) stretch.metres = 0;

  Step step;
  const bool is_gap = time - from.at > kSeen, goes_on = time - known.ended <= kSeen &&
                                                        time - known.began < kLongestWalk &&
                                                        DayOf(known.began) == DayOf(time);
  if (from.lat != 0) {
    const double metres = Metres({from.lat, from.lng}, place);
    const bool was_slow = std::exchange(is_slow_, metres <= kRun * double(time - from.at));
    for (double at = kStride; stretch.is_walked && was_slow && is_slow_ && at < metres; at += kStride)
      step.between.push_back(Between({from.lat, from.lng}, place, at / metres));
    const auto taken = TakeOver(call_, from.at, time, stretch.metres);
    step.was_counted = taken.has_value();
    step.metres = stretch.metres - taken.value_or(0);
  }
  if (is_gap && stretch.metres > 0) Keep(call_, false, from.at, time, stretch.metres);
  Keep(call_, true, goes_on ? known.began : time, time, is_gap ? 0 : stretch.metres);
  stretch.metres = step.metres;
  Count(call_, stretch, time);
  if (time > player.seen_at) BeginAt(call_, {end.lat, end.lng}, end.at);
  return step;
}

void BeginAt(Call& call, const town::Place& place, int64_t time) {
  Player& player = call.player();
  player.lat = place.lat;
  player.lng = place.lng;
  player.seen_at = time;
  player.turns = {};
}

bool IsRide(const Call& call, Pace& pace, const town::Place& place, int64_t time) {
  constexpr int64_t kSpan = 12;   // seconds: in less, a position that trembles looks like a ride
  constexpr int64_t kLeap = 400;  // metres a second: one of the positions was wrong
  const int64_t seconds = time - pace.at;
  const double speed = Metres({pace.lat, pace.lng}, place) / double(std::max(kSpan, seconds));
  const bool is_fast = speed > call.tables.Constant("FASTEST_RUN");
  const bool is_seen = seconds >= 0 && seconds <= 5 * kMinute && speed <= kLeap;
  if (!is_seen || is_fast || seconds >= kSpan) pace = {place.lat, place.lng, time, is_seen && is_fast};
  return pace.is_ride;
}

}  // namespace server
