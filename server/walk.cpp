#include "server/walk.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <numeric>
#include <set>
#include <span>

#include "server/painting.h"
#include "server/reserved.h"

namespace server {
namespace {

// Seconds.
constexpr int64_t kMinute = 60, kHour = 60 * kMinute;
constexpr int64_t kAround = 3 * kHour;      // that a day has to do with the one before and the next
constexpr int64_t kPatience = 2 * kMinute;  // for what may still come of a time

int64_t Midnight(int64_t day) { return day * kDay - kJapan; }

// ---- The table of ways
//
// An hour is one row, so that a day is read in a moment.

struct Moment {
  int16_t second = 0;  // of the hour
  int16_t radius = 0;  // decimetres
  int32_t lat = 0, lng = 0;
  auto operator<=>(const Moment&) const = default;
};
constexpr double kParts = 1e7, kDecimetres = 10;  // of a degree; of a metre

std::vector<Moment> Unpack(const std::string& points) {
  std::vector<Moment> moments(points.size() / sizeof(Moment));
  std::memcpy(moments.data(), points.data(), moments.size() * sizeof(Moment));
  return moments;
}

std::vector<WayPoint> ReadWay(Call& call, bool is_open, int64_t begin, int64_t end) {
  std::vector<WayPoint> way;
  auto row = call.store.Query(
      "SELECT hour, points FROM ways WHERE player = ? AND is_open = ? AND hour >= ? AND hour < ? ORDER BY "
      "hour",
      call.player_id, is_open, begin / kHour, end / kHour);
  while (row.Next()) {
    for (const auto& [second, radius, lat, lng] : Unpack(row.Text(1)))
      way.push_back({row.Number(0) * kHour + second, {lat / kParts, lng / kParts}, radius / kDecimetres});
  }
  return way;
}

// Answers when those were that nobody has told of before. Of two places in one second it takes the same one
// in whichever order they come.
std::vector<int64_t> KeepHour(Call& call, bool is_open, int64_t hour, std::span<const WayPoint> points) {
  std::vector<Moment> moments;
  if (auto row = call.store.Query("SELECT points FROM ways WHERE player = ? AND is_open = ? AND hour = ?",
                                  call.player_id, is_open, hour);
      row.Next())
    moments = Unpack(row.Text(0));
  std::vector<int64_t> fresh;
  for (const auto& [time, place, radius] : points) {
    const Moment moment{int16_t(time - hour * kHour), int16_t(std::lround(radius * kDecimetres)),
                        int32_t(std::lround(place.lat * kParts)), int32_t(std::lround(place.lng * kParts))};
    const auto same = std::ranges::lower_bound(moments, moment.second, {}, &Moment::second);
    if (same != moments.end() && same->second == moment.second) {
      *same = std::max(*same, moment);
    } else {
      moments.insert(same, moment);
      fresh.push_back(time);
    }
  }
  const std::string_view packed(reinterpret_cast<const char*>(moments.data()),
                                moments.size() * sizeof(Moment));
  call.store.Run("INSERT OR REPLACE INTO ways VALUES(?, ?, ?, ?)", call.player_id, is_open, hour, packed);
  return fresh;
}

// ---- What a day brings

// Its metres, second by second.
class Day {
 public:
  explicit Day(int64_t day) : midnight_(Midnight(day)), metres_(kDay), is_known_(kDay) {}

  // Each second counts as it was told first. Answers how many metres are new, as below.
  double Add(int64_t began, int64_t ended, double metres) {
    const double each = metres / double(std::max<int64_t>(1, ended - began));
    double added = 0;
    for (size_t i = At(began); i < At(ended); ++i) {
      if (is_known_[i]) continue;
      is_known_[i] = true;
      added += metres_[i] = each;
    }
    return added;
  }
  // Only the ends are known: what was told of the time in between is a part of it.
  double AddUnseen(int64_t began, int64_t ended, double metres) {
    const auto first = metres_.begin() + std::ptrdiff_t(At(began)),
               end = metres_.begin() + std::ptrdiff_t(At(ended));
    const double each = metres / double(ended - began), known = std::accumulate(first, end, 0.);
    const double added = std::max(0., each * double(end - first) - known);
    std::for_each(first, end, [&](double& second) { second += added / double(end - first); });
    return added;
  }

 private:
  size_t At(int64_t time) const { return size_t(std::clamp<int64_t>(time - midnight_, 0, kDay)); }

  const int64_t midnight_;
  std::vector<double> metres_;
  std::vector<bool> is_known_;
};

// The ways of a day, with what leads there from the one before and on to the next: that of the open game,
// then that of other devices.
using Ways = std::array<std::vector<Leg>, 2>;

Ways WaysOf(Call& call, int64_t day) {
  const auto follow = [&](bool is_open) {
    return Follow(ReadWay(call, is_open, Midnight(day) - kAround, Midnight(day + 1) + kAround),
                  call.tables.Constant("FASTEST_RUN"));
  };
  return {follow(true), follow(false)};
}

template <class Visit>
void ForEachLegOf(int64_t day, const Ways& ways, Visit visit) {
  for (size_t way = 0; way < ways.size(); ++way) {
    for (const Leg& leg : ways[way]) {
      if (DayOf(leg.ended) == day) visit(leg, way);
    }
  }
}

// `settled`: until then, nothing is still to come.
int64_t MetresOf(int64_t number, const Ways& ways, int64_t settled = 0) {
  Day day(number);
  double sum = 0;
  for (const bool is_unseen : {false, true}) {
    for (const std::vector<Leg>& legs : ways) {
      for (const Leg& leg : legs) {
        if (leg.kind == Leg::Rest || leg.is_unseen != is_unseen) continue;
        if (!leg.is_sure && leg.ended > settled) continue;
        const double metres = leg.kind == Leg::Walk ? leg.metres : 0;
        sum +=
            is_unseen ? day.AddUnseen(leg.began, leg.ended, metres) : day.Add(leg.began, leg.ended, metres);
      }
    }
  }
  return int64_t(sum);
}

// ---- Blocks on the way

class Blocks {
 public:
  explicit Blocks(Call& call) : call_(call), painting_(call, Painting::kNothing) {}

  // The nearest ones first, while it isn't sure where the player was.
  void Pass(const Leg& leg, bool is_open, bool is_sure) {
    const int64_t time = std::min(leg.ended, call_.now);  // the device's clock may be ahead
    const Touch touch = TouchOf(call_, leg.kind == Leg::Ride, time);
    const double radius = leg.radius * (is_sure ? 1 : .5);
    const bool is_long = leg.metres > kLongestStreet || (leg.is_unseen && leg.kind == Leg::Ride);
    std::vector<std::string> ids = call_.town.BlocksAlong(is_long ? leg.to : leg.from, leg.to, radius);
    std::erase_if(ids, [&](const std::string& id) {
      return !passed_.emplace(id, touch).second || !IsVisitDue(call_, id, time);
    });
    if (is_open) {
      std::erase_if(ids, [&](const std::string& id) { return !painting_.Apply(id, touch, time); });
    } else {
      ids = PassBlocks(call_, painting_, ids, time, touch);
    }
    painted.insert(painted.end(), ids.begin(), ids.end());
  }
  void Finish() { bonuses = painting_.Finish()["blockBonuses"]; }  // credits the experience

  std::vector<std::string> painted;
  json bonuses;

 private:
  static constexpr double kLongestStreet = 2000;  // metres that may lead straight from one place to another

  Call& call_;
  Painting painting_;
  std::set<std::pair<std::string, Touch>> passed_;
};

// Answers when those points were that nobody has told of before.
std::vector<int64_t> Keep(Call& call, bool is_open, std::vector<WayPoint> points) {
  if (points.empty()) return {};
  std::ranges::stable_sort(points, {}, &WayPoint::time);
  std::vector<int64_t> fresh;
  for (auto first = points.begin(), end = first; first != points.end(); first = end) {
    const int64_t hour = first->time / kHour;
    end =
        std::find_if(first, points.end(), [&](const WayPoint& point) { return point.time / kHour != hour; });
    for (const int64_t time : KeepHour(call, is_open, hour, {first, end})) fresh.push_back(time);
  }
  return fresh;
}

// Credits what is sure. Answers how many metres more the day will have brought once all of it is.
int64_t TakeDay(Call& call, int64_t day, const Ways& ways) {
  Credit(call, day, MetresOf(day, ways));
  const int64_t told = MetresOf(day, ways, call.now + kDay);
  int64_t before = 0;
  if (auto row = call.store.Query("SELECT told FROM days WHERE player = ? AND day = ?", call.player_id, day);
      row.Next())
    before = row.Number(0);
  call.store.Run(
      "INSERT INTO days VALUES(?, ?, 0, ?, 0) ON CONFLICT(player, day) DO UPDATE SET told = excluded.told",
      call.player_id, day, told);
  return told - before;
}

}  // namespace

Gain TellWay(Call& call, const std::vector<ToldPoint>& points) {
  std::array<std::vector<int64_t>, 2> fresh;
  std::set<int64_t> days;
  for (const bool is_open : {true, false}) {
    std::vector<WayPoint> way;
    for (const ToldPoint& told : points) {
      if (told.is_open == is_open) way.push_back(told.point);
    }
    fresh[!is_open] = Keep(call, is_open, std::move(way));
    for (const int64_t time : fresh[!is_open]) days.insert({DayOf(time - kAround), DayOf(time + kAround)});
  }
  // Whether what is new may have changed the leg.
  const auto is_new = [&](const Leg& leg, size_t way) {
    constexpr int64_t kReach = 6 * kMinute;  // of what is told about what was before and after
    const auto first = std::ranges::lower_bound(fresh[way], leg.began - kReach);
    return first != fresh[way].end() && *first <= leg.ended + kReach;
  };
  Gain gain;
  Blocks blocks(call);
  for (const int64_t day : days) {
    const Ways ways = WaysOf(call, day);
    gain.metres += TakeDay(call, day, ways);
    ForEachLegOf(day, ways, [&](const Leg& leg, size_t way) {
      const bool is_there = leg.is_sure || (leg.kind != Leg::Rest && !leg.is_unseen);
      if (is_there && is_new(leg, way)) blocks.Pass(leg, way == 0, leg.is_sure);
    });
    call.player().unsettled.insert(day);
  }
  blocks.Finish();
  gain.metres = std::max<int64_t>(0, gain.metres);
  gain.painted = std::move(blocks.painted);
  gain.bonuses = std::move(blocks.bonuses);
  // Before the game tells where the player is, it has told all that it had from before.
  if (!fresh[0].empty() && fresh[0].back() > call.now - kPatience) {
    const Gain rest = SettleWays(call);
    gain.painted.insert(gain.painted.end(), rest.painted.begin(), rest.painted.end());
    gain.bonuses.insert(gain.bonuses.end(), rest.bonuses.begin(), rest.bonuses.end());
  }
  return gain;
}

Gain SettleWays(Call& call) {
  const int64_t settled = call.now - kPatience;
  std::set<int64_t>& unsettled = call.player().unsettled;
  if (unsettled.empty()) return {};
  Blocks blocks(call);
  for (const int64_t day : unsettled) {
    const Ways ways = WaysOf(call, day);
    Credit(call, day, MetresOf(day, ways, settled));
    ForEachLegOf(day, ways, [&](const Leg& leg, size_t way) {
      if (!leg.is_sure && leg.ended <= settled) blocks.Pass(leg, way == 0, true);
    });
  }
  blocks.Finish();
  std::erase_if(unsettled, [&](int64_t day) { return Midnight(day + 1) <= settled; });
  Gain gain;
  gain.painted = std::move(blocks.painted);
  gain.bonuses = std::move(blocks.bonuses);
  return gain;
}

void Credit(Call& call, int64_t day, int64_t metres) {
  int64_t more = metres;
  if (auto row =
          call.store.Query("SELECT metres FROM days WHERE player = ? AND day = ?", call.player_id, day);
      row.Next())
    more -= row.Number(0);
  if (more <= 0) return;
  call.store.Run(
      "INSERT INTO days VALUES(?, ?, ?, 0, 0) ON CONFLICT(player, day) DO UPDATE SET metres = "
      "excluded.metres",
      call.player_id, day, metres);
  Player& player = call.player();
  for (const auto& row : call.tables.achievements) {
    for (const int64_t end : {row.start, row.end}) {
      if (end != 0 && call.now >= end) player.starts.try_emplace(end, player.distance);
    }
  }
  for (auto& [end, before] : player.starts) {  // events begin at midnight, or end a second earlier
    if (Midnight(day + 1) <= end + 1) before += more;
  }
  const double rate = call.tables.RankAt(player.experience).moveQmpRate;
  const auto earned = [&] { return int64_t(double(player.distance) * rate); };  // parts of a point add up
  const int64_t before = earned();
  player.distance += more;
  player.untold_metres += more;
  player.untold_points += earned() - before;
  AddPoints(call, earned() - before);
}

int64_t WalkedToday(Call& call) {
  auto row = call.store.Query("SELECT metres FROM days WHERE player = ? AND day = ?", call.player_id,
                              DayOf(call.now));
  return row.Next() ? row.Number(0) : 0;
}

Speed SpeedOf(Call& call) {
  Speed speed;
  const int64_t hour = call.now / kHour * kHour;
  for (const Leg& leg :
       Follow(ReadWay(call, true, hour - kHour, hour + kHour), call.tables.Constant("FASTEST_RUN"))) {
    if (leg.ended <= call.now - kMinute) continue;
    const int64_t seconds = leg.ended - std::max(leg.began, call.now - kMinute);
    speed.metres +=
        leg.metres / double(std::max<int64_t>(1, leg.ended - leg.began)) * double(seconds) / kMinute;
    speed.is_walk &= leg.kind != Leg::Ride;
  }
  return speed;
}

bool IsRide(const Call& call, Pace& pace, const town::Place& place, int64_t time) {
  constexpr int64_t kSpan = 12;   // seconds: in less, a position that trembles looks like a ride
  constexpr int64_t kLeap = 400;  // metres a second: one of the positions was wrong
  const int64_t seconds = time - pace.at;
  const double metres = Length(town::FromPlace(place) - town::FromPlace({pace.lat, pace.lng}));
  const double speed = metres / double(std::max(kSpan, seconds));
  const bool is_fast = speed > call.tables.Constant("FASTEST_RUN");
  const bool is_seen = seconds >= 0 && seconds <= 5 * kMinute && speed <= kLeap;
  if (!is_seen || is_fast || seconds >= kSpan) pace = {place.lat, place.lng, time, is_seen && is_fast};
  return pace.is_ride;
}

}  // namespace server
