#include "server/way_gains.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <set>

#include "server/painting.h"
#include "server/reserved.h"
#include "server/way_table.h"

namespace server {
namespace {

// Times in seconds.
constexpr int64_t kMinute = 60;
constexpr int64_t kAround = 180 * kMinute;  // positions this close to a day affect its legs
constexpr int64_t kPatience = 2 * kMinute;  // how long positions may arrive late
constexpr int64_t kRecent = 15 * kMinute;   // positions of this time give the current speed

int64_t Midnight(int64_t day) { return day * kDay - kJapan; }

std::vector<Leg> LegsOf(Call& call, bool isOpen, int64_t begin, int64_t end) {
  return FindLegs(ReadWay(call, isOpen, begin, end), call.tables.Constant("FASTEST_RUN"));
}

// ---- What a day brings

// The distance that the player has walked on a day, second by second.
class Day {
 public:
  explicit Day(int64_t day) : midnight_(Midnight(day)), metres_(kDay), isKnown_(kDay) {}

  // Adds a leg. A second that is known already doesn't change. Returns how many metres are new.
  double Add(int64_t began, int64_t ended, double metres) {
    const double each = metres / double(std::max<int64_t>(1, ended - began));
    double added = 0;
    for (size_t i = At(began); i < At(ended); ++i) {
      if (isKnown_[i]) continue;
      isKnown_[i] = true;
      added += metres_[i] = each;
    }
    return added;
  }
  // Adds a leg of which only the ends are known. It includes the metres that are known in between. Returns
  // how many metres are new.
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
  std::vector<bool> isKnown_;
};

// Positions are stored in two ways: those from the running game (true), and those from other devices (false).
constexpr std::array kWays{true, false};
template <class Value>
using OfEachWay = std::array<Value, kWays.size()>;

// Returns the legs of a day, and of some hours before and after it, which they depend on.
OfEachWay<std::vector<Leg>> LegsOfDay(Call& call, int64_t day) {
  const int64_t begin = Midnight(day) - kAround, end = Midnight(day + 1) + kAround;
  return {LegsOf(call, kWays[0], begin, end), LegsOf(call, kWays[1], begin, end)};
}

// Returns the distance walked on a day. For times before `settled`, no further positions are expected.
int64_t MetresOf(int64_t number, const OfEachWay<std::vector<Leg>>& ways, int64_t settled) {
  Day day(number);
  double sum = 0;
  for (const bool isUnseen : {false, true}) {
    for (size_t way = 0; way < ways.size(); ++way) {
      for (const Leg& leg : ways[way]) {
        if (leg.kind == Leg::Rest || leg.isUnseen != isUnseen) continue;
        // The open game reports its positions in their order, so a clear walk can count at once.
        const bool counts = leg.isSure || leg.ended <= settled || (kWays[way] && leg.isClear);
        if (!counts) continue;
        const double metres = leg.kind == Leg::Walk ? leg.metres : 0;
        sum += isUnseen ? day.AddUnseen(leg.began, leg.ended, metres) : day.Add(leg.began, leg.ended, metres);
      }
    }
  }
  return int64_t(sum);
}

// Stores the distance that the player is told for a day, and returns how much longer it is than before. It is
// shorter if the end of the last part was the beginning of a ride.
int64_t TellMetres(Call& call, int64_t day, int64_t metres) {
  int64_t before = 0;
  if (auto row =
          call.store.Query("SELECT told, metres FROM days WHERE player = ? AND day = ?", call.playerId, day);
      row.Next()) {
    before = row.Number(0);
    metres = std::max(metres, row.Number(1));  // nothing credited is taken back
  }
  call.store.Run(
      "INSERT INTO days VALUES(?, ?, 0, ?, 0) ON CONFLICT(player, day) DO UPDATE SET told = excluded.told",
      call.playerId, day, metres);
  return metres - before;
}

// ---- Blocks on the way

class Blocks {
 public:
  explicit Blocks(Call& call) : call_(call), painting_(call, Painting::kNothing) {}

  // Visits the blocks along a leg. If later positions may change the leg, only blocks within half the normal
  // radius count.
  void Pass(const Leg& leg, bool isOpen, bool isSure) {
    const int64_t time = std::min(leg.ended, call_.now);  // the device's clock may be ahead
    const Touch touch = TouchOf(call_, leg.kind == Leg::Ride, time);
    const double radius = leg.radius * (isSure ? 1 : .5);
    const bool isLong = leg.metres > kLongestStreet || (leg.isUnseen && leg.kind == Leg::Ride);
    std::vector<std::string> ids = call_.town.BlocksAlong(isLong ? leg.to : leg.from, leg.to, radius);
    if (touch == Touch::Walk) {
      for (const std::string& id : ids) painting_.Reach(id);
    }
    std::erase_if(ids, [&](const std::string& id) {
      return !passed_.emplace(id, touch).second || !IsVisitDue(call_, id, time) ||
             (touch == Touch::Pass && IsPassed(id, time, isOpen));
    });
    if (isOpen) {
      std::erase_if(ids, [&](const std::string& id) { return !painting_.Apply(id, touch, time); });
    } else {
      ids = PassBlocks(call_, painting_, ids, time, touch);
    }
    painted.insert(painted.end(), ids.begin(), ids.end());
  }
  void Finish() {  // credits the experience
    bonuses = painting_.Finish()["blockBonuses"];
    boxes = painting_.sentBoxes();
  }

  std::vector<std::string> painted;
  json bonuses;
  int64_t boxes = 0;

 private:
  static constexpr double kLongestStreet = 2000;  // metres; a longer leg doesn't visit the blocks on its way

  // Whether this ride or a later one has already visited the block. Each piece of a long ride also passes the
  // end of the last one. A later ride with the open game hasn't reserved the block, as this one does if the
  // game was closed.
  bool IsPassed(const std::string& id, int64_t time, bool isOpen) {
    const BlockState state = LoadBlock(call_, id);
    return state.number == BlockState::kVisited && time <= state.visited &&
           (isOpen || call_.Find(kinds::kReservedRide, id));
  }

  Call& call_;
  Painting painting_;
  std::set<std::pair<std::string, Touch>> passed_;
};

// Whether a leg is no faster than a walk. A faster one may be an error of the receiver, such as a reflection
// from a tower.
bool IsSlow(const Leg& leg) {
  constexpr double kWalk = 2;  // metres per second
  return leg.metres <= kWalk * double(leg.ended - leg.began);
}

// Credits the ways of these days, and returns what is new. `fresh` contains the times of new positions. For
// times before `settled`, no further positions are expected.
Gain Take(Call& call, const std::set<int64_t>& days, const OfEachWay<std::vector<int64_t>>& fresh,
          int64_t settled) {
  Gain gain;
  Blocks blocks(call);
  for (const int64_t day : days) {
    const OfEachWay<std::vector<Leg>> ways = LegsOfDay(call, day);
    CreditMetres(call, day, MetresOf(day, ways, settled));
    gain.metres += TellMetres(call, day, MetresOf(day, ways, call.now + kDay));
    for (size_t way = 0; way < ways.size(); ++way) {
      for (const Leg& leg : ways[way]) {
        if (DayOf(leg.ended) != day) continue;
        const auto next = std::ranges::lower_bound(fresh[way], leg.began - leg.reach);
        // The position that makes a leg final may come later, by as much as positions are apart.
        const int64_t step = std::max(leg.reach / 10, leg.ended - leg.began);
        const bool isNew = next != fresh[way].end() && *next <= leg.ended + leg.reach + step;
        const bool isSeen =
            !leg.isUnseen && (leg.kind == Leg::Ride || (leg.kind == Leg::Walk && IsSlow(leg)));
        // Where the open game stands needn't wait. After a leap, its visit was taken for a ride.
        const bool isHere = leg.kind == Leg::Rest && kWays[way];
        const bool hasWaited = !leg.isSure && (leg.ended <= settled || isHere);
        if (hasWaited || (isNew && (leg.isSure || isSeen)))
          blocks.Pass(leg, kWays[way], leg.isSure || hasWaited);
      }
    }
  }
  blocks.Finish();
  gain.painted = std::move(blocks.painted);
  gain.bonuses = std::move(blocks.bonuses);
  gain.boxes = blocks.boxes;
  return gain;
}

Gain Settle(Call& call, const OfEachWay<std::vector<int64_t>>& fresh) {
  std::set<int64_t>& unsettled = call.player().unsettled;
  const int64_t settled = call.now - kPatience;
  Gain gain = Take(call, unsettled, fresh, settled);
  std::erase_if(unsettled, [&](int64_t day) { return Midnight(day + 1) <= settled; });
  return gain;
}

}  // namespace

Gain TellWay(Call& call, const std::vector<ToldPoint>& points, bool isAll) {
  OfEachWay<std::vector<int64_t>> fresh;
  std::set<int64_t> days;
  for (size_t way = 0; way < kWays.size(); ++way) {
    std::vector<WayPoint> told;
    for (const auto& [point, isOpen] : points) {
      if (isOpen == kWays[way]) told.push_back(point);
    }
    fresh[way] = KeepWay(call, kWays[way], std::move(told));
    for (const int64_t time : fresh[way]) days.insert({DayOf(time - kAround), DayOf(time + kAround)});
  }
  call.player().unsettled.insert(days.begin(), days.end());
  return isAll ? Settle(call, fresh) : Take(call, days, fresh, 0);
}

Gain SettleWays(Call& call) { return Settle(call, {}); }

void CreditMetres(Call& call, int64_t day, int64_t metres) {
  int64_t more = metres;
  if (auto row = call.store.Query("SELECT metres FROM days WHERE player = ? AND day = ?", call.playerId, day);
      row.Next())
    more -= row.Number(0);
  if (more <= 0) return;
  call.store.Run(
      "INSERT INTO days VALUES(?, ?, ?, 0, 0) ON CONFLICT(player, day) DO UPDATE SET metres = "
      "excluded.metres",
      call.playerId, day, metres);
  Player& player = call.player();
  for (const auto& row : call.tables.achievements) {
    for (const int64_t end : {row.start, row.end}) {
      if (end != 0 && call.now >= end) player.starts.try_emplace(end, player.distance);
    }
  }
  for (auto& [end, before] : player.starts) {  // events start at midnight and end a second before it
    if (Midnight(day + 1) <= end + 1) before += more;
  }
  const double rate = call.tables.RankAt(player.experience).moveQmpRate;
  const auto earned = [&] { return int64_t(double(player.distance) * rate); };  // keeps fractions of points
  const int64_t before = earned();
  player.distance += more;
  player.untold_metres += more;
  player.untold_points += earned() - before;
  AddPoints(call, earned() - before);
}

int64_t WalkedToday(Call& call) {
  auto row = call.store.Query("SELECT metres FROM days WHERE player = ? AND day = ?", call.playerId,
                              DayOf(call.now));
  return row.Next() ? row.Number(0) : 0;
}

Speed SpeedOf(Call& call) {
  Speed speed;
  const int64_t begin = call.now - kMinute;
  for (const Leg& leg : LegsOf(call, true, call.now - kRecent, call.now + 1)) {
    if (leg.ended <= begin) continue;
    const int64_t seconds = leg.ended - std::max(leg.began, begin);
    speed.metresASecond +=
        leg.metres / double(std::max<int64_t>(1, leg.ended - leg.began)) * double(seconds) / kMinute;
    speed.isRide |= leg.kind == Leg::Ride;
  }
  return speed;
}

bool ComesByRide(Call& call) {
  return ComesByRide(ReadWay(call, true, call.now - kRecent, call.now), {call.now, call.place},
                     call.tables.Constant("FASTEST_RUN"));
}

}  // namespace server
