// Finds out what somebody has done, from positions that are all more or less wrong.
//
// A walker's next step has the same direction as the last one. Errors don't continue like that, if a step
// takes longer than an error lasts: what an error adds to one step, it takes from the next. If positions are
// wrong by σ metres to the east and to the north, and steps are v metres long, the means are about
//
//     step · next step = v² − 2σ²
//     step · step      = v² + 4σ²
//
// The ratio of the first to the second tells a way from errors, whatever the device: it is 1 on a perfect
// way, and −½ at rest. The difference, 6σ², tells how large the errors are. A longer step contains more of
// the way, but the same error, so poor positions are measured by longer steps.
//
// Some devices report a position once a minute, or only after a movement or a turn. Then there may be a
// corner in each step, and the next one has another direction. But such a way leads to another place, while
// errors lead no farther in many steps than in one. A runner on a track returns to the same place, but keeps
// a pace, while the steps of errors have very different lengths.
//
// Many receivers are wrong in the same direction for a minute or more. Such an error looks like a slow way,
// but one that stays around its place.
//
// The stages, in their order:
//
//   devices    removes what is far off for a moment: it comes from another device, or is an error
//   judging    decides around each position whether it is on a way, and how large the error is
//   steadying  replaces each position by the mean of those around it: the larger the error, the more
//   resting    finds stays of some minutes around one place
//   rides      finds movements that are faster than any run
//   legs       makes walks, rests and rides of all this, and fills the gaps without positions
#include "server/legs.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>
#include <utility>

namespace server {

namespace {

using town::Vec;

// The limits: unit, meaning, and a case that is judged wrongly with other values. They depend on each other,
// so run bench/ways_bench.cpp before and after a change: it shows how much of each kind of way counts.
constexpr double kPause = 45;         // s    longest error, red light or silence    for walks with jumps
constexpr double kStray = 60;         // m    smallest error that is left out        for walks among towers
constexpr double kSilence = 6;        //      usual intervals that make a gap        for dog walks
constexpr double kShortStep = 3;      // s    shortest step between mean positions   for a phone with a watch
constexpr double kLongStep = 30;      // s    length of steps for poor positions     for walks with 20 m error
constexpr size_t kStepsAround = 8;    //      steps compared on each side            for rests with 30 m error
constexpr double kWayShare = .5;      //      share from which a step is on a way    for rests with 30 m error
constexpr double kClearShare = .75;   //      share that isn't chance                for a minute at home
constexpr double kLeads = 5;          //      distance² / sum of steps² of a way     for a position each 30 m
constexpr size_t kStepsOn = 24;       //      most steps considered for kLeads       for short streets
constexpr double kTurns = 2.5;        //      usual turns to a different place       for a position a minute
constexpr double kUneven = .15;       //      largest change of a steady pace        for a position a minute
constexpr double kSteadied = 1.5;     // s/m  time averaged for each metre of error  for walks with a child
constexpr double kRest = 600;         // s    shortest rest                          for a walk after lunch
constexpr double kRoom = 12;          // m    largest spread of positions in a rest  for a walk round a pond
constexpr double kPacing = .6;        // m/s  fastest movement during a rest         for circles of 12 m
constexpr double kShortest = 5;       // m    shortest leg                           for dog walks
constexpr double kMoment = 12;        // s    shortest sprint; less may be an error  for red lights
constexpr double kLastingRun = 5.6;   // m/s  fastest run that lasts for kLasting    for fast runs and buses
constexpr double kLasting = 120;      // s    time after which runners slow down     for 400 m in 70 s
constexpr double kLeap = 2;           //      times faster than any run: an error    for a start elsewhere
constexpr double kSlowest = .2;       // m/s  slowest walk                           for a position a minute
constexpr double kHike = 2;           // m/s  faster than any walk                   for buses in traffic
constexpr double kJog = 4.5;          // m/s  fastest run that counts at once        for bicycles
constexpr double kAnotherWay = 3600;  // s    silence after which a new way begins   for flights
constexpr double kFarAway = 5000;     // m    larger than most errors                for starts in two cities
constexpr size_t kFewest = 4;         //      fewest positions that can be judged    for a position each 2 min

struct Position {
  double time = 0;
  Vec metres{};  // to the east and north of an arbitrary point
  town::Place place;
  double radius = 0;
};
using Part = std::span<const Position>;

constexpr double kDegree = 111'195;  // metres in a degree of latitude
double DegreeToTheEast(double lat) { return kDegree * std::cos(lat * std::numbers::pi / 180); }

Position Follows(const Position& last, const WayPoint& point) {
  const town::Place &from = last.place, &to = point.place;
  const Vec way{(to.lng - from.lng) * DegreeToTheEast((from.lat + to.lat) / 2),
                (to.lat - from.lat) * kDegree};
  return {double(point.time), last.metres + way, to, point.radius};
}

Position Moved(const Position& from, Vec way, double seconds = 0) {
  const auto& [lat, lng] = from.place;
  const town::Place place{lat + way.y / kDegree, lng + way.x / DegreeToTheEast(lat)};
  return {from.time + seconds, from.metres + way, place, from.radius};
}

double Metres(const Position& from, const Position& to) { return glm::length(to.metres - from.metres); }

// ---- Devices

// Removes positions that are far from the last one, if the player is back near it sooner than anybody can run
// there and back. Returns the removed ones.
std::vector<Position> TakeOthers(std::vector<Position>& positions) {
  std::vector<Position> own, others;
  for (auto here = positions.begin(); here != positions.end(); ++here) {
    if (!own.empty()) {
      const Position& last = own.back();
      const double metres = Metres(last, *here), near = std::max(kStray, metres / 2),
                   back = last.time + std::clamp(2 * metres / kLastingRun, kPause, kRest);
      const auto next = std::find_if(here, positions.end(), [&](const Position& each) {
        return each.time > back || Metres(last, each) <= near;
      });
      if (next != positions.end() && next->time <= back) {
        others.insert(others.end(), here, next);
        here = next;
      }
    }
    own.push_back(*here);
  }
  positions = std::move(own);
  return others;
}

// ---- Judging

// Returns prefix sums: element i is the sum of the first i values.
template <class Value>
std::vector<Value> Sums(const std::vector<Value>& values) {
  std::vector<Value> sums(1);
  for (const Value& value : values) sums.push_back(sums.back() + value);
  return sums;
}
template <class Value>
Value Mean(const std::vector<Value>& sums, size_t first, size_t end) {
  return (sums[end] - sums[first]) * (1 / double(end - first));
}

Position MeanOf(Part part) {
  Position sum;
  for (const Position& each : part) {
    sum.time += each.time - part[0].time;
    sum.metres = sum.metres + (each.metres - part[0].metres);
  }
  const double share = 1 / double(part.size());
  return Moved(part[0], sum.metres * share, sum.time * share);
}

// Returns the mean position of each interval of `step` seconds.
std::vector<Position> MeansOf(Part part, double step) {
  std::vector<Position> means;
  const auto number = [&](size_t i) { return std::floor(part[i].time / step); };
  for (size_t first = 0, end = 0; first < part.size(); first = end) {
    while (end < part.size() && number(end) == number(first)) ++end;
    means.push_back(MeanOf(part.subspan(first, end - first)));
  }
  return means;
}

double MiddleOf(std::vector<double> values) {
  const auto middle = values.begin() + std::ptrdiff_t(values.size() / 2);
  std::ranges::nth_element(values, middle);
  return *middle;
}

double MiddleInterval(Part part) {
  if (part.size() < 2) return 0;
  std::vector<double> intervals;
  for (size_t i = 1; i < part.size(); ++i) intervals.push_back(part[i].time - part[i - 1].time);
  return MiddleOf(intervals);
}

struct Judgement {
  double time = 0;
  double share = -1;      // how much of the movement isn't error; 1 on a perfect way
  double error = 0;       // error of a step in metres
  double apart = kApart;  // two positions with a larger distance in metres are different places
  bool isClear = false;   // on foot beyond doubt, even if nothing is known yet of what follows
  double reach = 0;       // seconds before and after the step that were considered
  bool isWay() const { return share >= kWayShare; }
};

// Returns the vector from one position to the next, shortened to the distance at which places certainly
// differ. Otherwise the long steps of a train ride would hide those of a walk before or after it.
Vec Step(const Position& from, const Position& to) {
  return (to.metres - from.metres) * (kApart / std::max(kApart, Metres(from, to)));
}

// Decides for each step whether it is movement or error, by comparing it with the steps around it.
std::vector<Judgement> JudgeSteps(const std::vector<Position>& positions) {
  std::vector<double> products, squares, turns, evens;
  Vec last{};
  double lastPace = 0;
  for (size_t i = 1; i < positions.size(); ++i) {
    const Vec step = Step(positions[i - 1], positions[i]);
    const double pace = Metres(positions[i - 1], positions[i]) / (positions[i].time - positions[i - 1].time);
    if (i > 1) {
      products.push_back(glm::dot(last, step));
      turns.push_back(glm::length(step - last));
      evens.push_back(std::abs(pace - lastPace) <= kUneven * (pace + lastPace));
    }
    squares.push_back(glm::dot(step, step));
    last = step;
    lastPace = pace;
  }
  const std::vector<double> productSums = Sums(products), squareSums = Sums(squares), evenSums = Sums(evens);
  std::vector<Judgement> steps;
  for (size_t i = 0; i < squares.size(); ++i) {
    const size_t first = i - std::min(i, kStepsAround), end = std::min(squares.size(), i + kStepsAround + 1);
    const size_t endOfPairs = std::max(first + 1, end - 1);
    const double way = Mean(productSums, first, endOfPairs), all = Mean(squareSums, first, end);
    const bool isEven = Mean(evenSums, first, endOfPairs) > .5;
    const double turn =
        MiddleOf({turns.begin() + std::ptrdiff_t(first), turns.begin() + std::ptrdiff_t(endOfPairs)});
    const double share = all > 0 ? way / all : 0;
    const double seconds = (positions[end].time - positions[first].time) / double(end - first);
    steps.push_back({.time = (positions[i].time + positions[i + 1].time) / 2,
                     .share = share,
                     .error = std::sqrt(std::max(0., all - way)),
                     .apart = isEven ? kApart : std::max(kApart, kTurns * turn),
                     .isClear = share >= kClearShare && end - first > kStepsAround &&
                                all <= kJog * kJog * seconds * seconds});
  }
  return steps;
}

// Finds steps that lead far away although each has another direction, and marks them as part of a way. The
// distance must be large compared to the length of the steps. `seesRests`: whether positions are frequent
// enough to tell a rest from steps in between.
void FindLeading(const std::vector<Position>& positions, std::vector<Judgement>& steps, bool seesRests) {
  for (size_t first = 0, next = 0; first < steps.size(); ++first) {
    size_t last = first;
    double squares = 0, farthest = kApart;
    for (size_t end = first + 1; end <= std::min(first + kStepsOn, steps.size()); ++end) {
      const double metres = Metres(positions[first], positions[end]);
      const Vec step = Step(positions[end - 1], positions[end]);
      squares += glm::dot(step, step);
      if (metres <= farthest || metres * metres <= kLeads * squares) continue;
      farthest = metres;
      last = end;
    }
    size_t left = first;  // a rest before the way isn't part of it
    for (size_t i = first; seesRests && i < last; ++i) {
      if (Metres(positions[first], positions[i]) <= kRoom) left = i;
    }
    for (next = std::max(next, left); next < last; ++next)
      steps[next].share = std::max(steps[next].share, kWayShare);
  }
}

Judgement JudgementAt(const std::vector<Judgement>& steps, double time) {
  const auto next = std::lower_bound(steps.begin() + 1, steps.end() - 1, time,
                                     [](const Judgement& step, double then) { return step.time < then; });
  const Judgement &before = next[-1], &after = *next;
  const double along = std::clamp((time - before.time) / (after.time - before.time), 0., 1.);
  const auto between = [&](double Judgement::* value) {
    return std::lerp(before.*value, after.*value, along);
  };
  return {time, between(&Judgement::share), between(&Judgement::error), between(&Judgement::apart),
          before.isClear && after.isClear};
}

// Decides for each position whether it is on a way. Tries steps of three lengths, and keeps the first result
// that shows a way, or that of the long steps if none does. The middle length comes last, because it
// underestimates lasting errors.
std::vector<Judgement> Judge(Part part) {
  const double interval = MiddleInterval(part);
  std::vector<Judgement> judged(part.size());
  double reach = 0;
  for (const double step : {std::max(kShortStep, interval), kLongStep, kMoment}) {
    const bool isLong = step >= kLongStep;  // longer than most errors last
    reach = std::max(reach, double((isLong ? kStepsOn : kStepsAround) + 2) * step);
    const std::vector<Position> means = MeansOf(part, step);
    if (means.size() < kFewest) continue;
    std::vector<Judgement> steps = JudgeSteps(means);
    if (isLong) FindLeading(means, steps, interval < kMoment);
    for (size_t i = 0; i < part.size(); ++i) {
      if (judged[i].isWay()) continue;
      if (const Judgement here = JudgementAt(steps, part[i].time); here.isWay() || isLong) judged[i] = here;
      judged[i].reach = reach;
    }
  }
  return judged;
}

// ---- Steadying

std::vector<Position> Steady(Part part, const std::vector<Judgement>& judged) {
  std::vector<Vec> places;
  for (const Position& each : part) places.push_back(each.metres - part[0].metres);
  const std::vector<Vec> sums = Sums(places);
  std::vector<Position> steady(part.begin(), part.end());
  for (size_t i = 0; i < part.size(); ++i) {
    const double half = std::min(kMoment, kSteadied * judged[i].error);
    size_t around = 0;
    while (around < std::min(i, part.size() - 1 - i) && part[i - around - 1].time >= part[i].time - half &&
           part[i + around + 1].time <= part[i].time + half)
      ++around;
    steady[i] = Moved(part[i], Mean(sums, i - around, i + around + 1) - places[i]);
  }
  return steady;
}

// ---- Resting

// Finds rests of at least kRest, in a window that moves by a minute. If the player sets out within the
// window, only the positions near its middle place count as a rest.
void FindRests(Part steady, std::vector<Judgement>& judged) {
  constexpr double kMinute = 60;
  for (size_t first = 0, end = 0; end < steady.size();) {
    const double began = steady[first].time;
    while (end < steady.size() && steady[end].time < began + kRest) ++end;
    const Part stay = steady.subspan(first, end - first);
    const auto middleOf = [&](double Vec::* axis) {
      std::vector<double> values;
      for (const Position& each : stay) values.push_back(each.metres.*axis);
      return MiddleOf(values);
    };
    const Vec middle{middleOf(&Vec::x), middleOf(&Vec::y)};
    std::vector<double> off;
    double squares = 0, way = 0;
    for (size_t i = 0; i < stay.size(); ++i) {
      off.push_back(glm::length(stay[i].metres - middle));
      squares += off[i] * off[i];
      if (i > 0) way += Metres(stay[i - 1], stay[i]);
    }
    const double spread = std::sqrt(squares / double(stay.size())), room = 2 * MiddleOf(off);
    if (stay.size() >= kFewest && spread <= kRoom && way <= kPacing * (stay.back().time - began)) {
      for (size_t i = 0; i < stay.size(); ++i) {
        if (off[i] <= room) judged[first + i].share = -1;
      }
    }
    while (first < end && steady[first].time < began + kMinute) ++first;
  }
}

// ---- Rides

// Returns the speed that no runner can keep up, for a given time between two positions. A longer time can
// hide more corners, so that a ride looks slower.
double LastingRun(double seconds) { return kLastingRun * std::cbrt(std::min(1., kLasting / seconds)); }

// Returns for each position when the player was last on a ride. `rode` is the end of the last ride before the
// first position.
std::vector<double> FindRides(Part part, const std::vector<Position>& steady,
                              const std::vector<Judgement>& judged, double fastestRun, double rode) {
  std::vector<double> rides(part.size(), rode), way(part.size());
  for (size_t i = 1, moment = 0, lasting = 0, next = 0; i < part.size(); ++i) {
    // Limits the distance between two positions, so that a single large error doesn't turn a walk into a
    // ride.
    const double most = kLeap * fastestRun * (steady[i].time - steady[i - 1].time);
    way[i] = way[i - 1] + std::min(Metres(steady[i - 1], steady[i]), most);
    const double now = part[i].time;
    while (part[moment + 1].time <= now - kMoment) ++moment;
    while (part[lasting + 1].time <= now - kLasting) ++lasting;
    const double metres = Metres(part[moment], part[i]), sprint = (fastestRun - kLastingRun) * kMoment;
    const bool isFast = metres > sprint + kLastingRun * std::max(kMoment, now - part[moment].time);
    const bool isLong = way[i] - way[lasting] >
                        LastingRun(now - part[i - 1].time) * std::max(kLasting, now - part[lasting].time);
    if (!(isFast || isLong) || !(judged[i].isWay() || metres > judged[i].apart)) continue;
    // Whoever moves as slowly as a walker may have got off. If the ride goes on soon, this is a part of it.
    const double seconds = now - part[moment].time;
    if (!isFast && metres > kPacing * seconds && metres <= kHike * seconds) continue;
    // If the player has been too fast for a walk since the last ride, that ride has continued, except after a
    // long time: then the player was running in between.
    const size_t since = isLong ? lasting : moment;
    const double between = next > 0 ? part[since].time - part[next - 1].time : kAnotherWay;
    if (between > kRest || way[since] - way[next - 1] <= kHike * between) next = std::max(next, since);
    for (; next <= i; ++next) rides[next] = part[next].time;
  }
  for (size_t i = 1; i < rides.size(); ++i) rides[i] = std::max(rides[i], rides[i - 1]);
  return rides;
}

// ---- Legs

// Returns how fast the last minutes led away, in metres per second.
double LastPace(const std::vector<Position>& steady) {
  const Position& last = steady.back();
  const auto from =
      std::ranges::find_if(steady, [&](const Position& each) { return each.time > last.time - kLasting; });
  return Metres(*from, last) / std::max(kLasting / 2, last.time - from->time);
}

// Follows the parts of a way, and collects its legs.
class Follower {
 public:
  // `others`: the positions that TakeOthers has removed.
  Follower(double fastestRun, const std::vector<Position>& others)
      : fastestRun_(fastestRun), others_(others) {}

  void Follow(std::vector<Position> positions) {
    // Whether the player has leapt to the last position, or rides there, is known once others follow.
    if (!positions.empty() && IsLeap(positions, positions.size() - 1)) positions.pop_back();
    for (size_t first = 0, end = 0; first < positions.size(); first = end) {
      if (IsLeap(positions, first)) last_.reset();
      for (++end; end < positions.size() && GoesOn(positions, end);) ++end;
      AddPart(Part(positions).subspan(first, end - first));
    }
  }

  // After a long silence, the ride may be over.
  bool ComesByRide(const Position& here) const {
    return last_ && here.time - last_->time < kRest && Cross(*last_, here).isRide;
  }

  std::vector<Leg> legs;

 private:
  // Whether the player can't have moved here from the last position, because only this step is so fast. The
  // first position of a receiver or a file may be the place where an earlier way ended.
  bool IsLeap(const std::vector<Position>& positions, size_t i) const {
    if (i == 0) return false;
    const auto seconds = [&](size_t step) { return positions[step].time - positions[step - 1].time; };
    const auto speed = [&](size_t step) {
      const bool isThere = step > 0 && step < positions.size();
      return isThere ? Metres(positions[step - 1], positions[step]) / seconds(step) : 0;
    };
    return seconds(i) < kRest && speed(i) * seconds(i) > kApart &&
           speed(i) > kLeap * std::max({fastestRun_, speed(i - 1), speed(i + 1)});
  }

  // Whether the way continues without a gap, which is a silence far longer than those beside it. Devices that
  // report rarely are also silent while the player rests, and the way continues from there.
  bool GoesOn(const std::vector<Position>& positions, size_t i) const {
    const auto silence = [&](size_t before) {
      return before > 0 && before < positions.size() ? positions[before].time - positions[before - 1].time
                                                     : 0;
    };
    const double usual = std::max(silence(i - 1), silence(i + 1));
    const bool isNear = usual > kMoment && Metres(positions[i - 1], positions[i]) <= kApart;
    const double longest = isNear ? kAnotherWay : std::clamp(kSilence * usual, kPause, kAnotherWay);
    return silence(i) < longest && !IsLeap(positions, i);
  }

  void AddLeg(Leg leg, const Position& from, const Position& to) {
    leg.began = int64_t(from.time);
    leg.ended = int64_t(to.time);
    leg.from = from.place;
    leg.to = to.place;
    leg.metres = Metres(from, to);
    leg.radius = to.radius;
    legs.push_back(leg);
  }

  // What the player did between two positions, without any others in between.
  struct Gap {
    bool hasMoved = false, isRide = false;
  };
  Gap Cross(const Position& from, const Position& to) const {
    const double metres = Metres(from, to), seconds = to.time - from.time;
    const bool hasMoved = metres > kApart && metres > kSlowest * seconds;
    // After minutes out of sight, a train underground is likelier than a run, unless the player was already
    // running as fast.
    const double hidden = kApart + std::max(kHike, pace_) * seconds;
    const bool isFast = hasMoved && metres > (seconds > kLasting ? hidden : kLastingRun * seconds);
    return {hasMoved, isFast || (hasMoved ? from.time - seconds : to.time) <= rode_ + kPause};
  }

  // Whether the player has leapt to another city between these two positions, and back.
  bool WasFarAway(const Position& from, const Position& to) const {
    double came = to.time, left = from.time;
    for (const Position& each : others_) {
      if (each.time <= from.time || each.time >= to.time || Metres(from, each) <= kFarAway) continue;
      came = std::min(came, each.time);
      left = std::max(left, each.time);
    }
    return left - came > kPause;  // longer than any error
  }

  // Adds a leg for the time without positions. Returns whether the player has moved.
  bool AddGap(const Position& to) {
    if (last_ && (to.time - last_->time > kAnotherWay || WasFarAway(*last_, to))) last_.reset();
    if (!last_) return false;
    const Gap gap = Cross(*last_, to);
    if (gap.hasMoved)
      AddLeg({.kind = gap.isRide ? Leg::Ride : Leg::Walk, .isUnseen = true, .isSure = false}, *last_, to);
    return gap.hasMoved;
  }

  void AddPart(Part part) {
    const bool hasMoved = AddGap(part[0]);
    std::vector<Judgement> judged = Judge(part);
    const std::vector<Position> steady = Steady(part, judged);
    FindRests(steady, judged);
    const std::vector<double> rides = FindRides(part, steady, judged, fastestRun_, rode_);
    if (!hasMoved) {
      const bool isRide = steady[0].time <= rides[0] + kPause;
      const bool isAll = !last_ && part.size() < kFewest;  // no other positions, so this leg is final
      AddLeg({.kind = isRide ? Leg::Ride : Leg::Rest, .isSure = isAll}, steady[0], steady[0]);
    }
    AddLegs(steady, judged, rides);
    rode_ = rides.back();
    last_ = steady.back();
    pace_ = LastPace(steady);
  }

  // Adds legs that are as short as the errors allow. If the position differs after a time without positions,
  // the player has moved in that time.
  void AddLegs(const std::vector<Position>& steady, const std::vector<Judgement>& judged,
               const std::vector<double>& rides) {
    Position last = steady[0];
    for (size_t i = 1; i < steady.size(); ++i) {
      const Position& to = steady[i];
      const bool isWay = judged[i].isWay(), isUnseen = to.time - steady[i - 1].time >= kPause;
      const double metres = Metres(last, to);
      if (isWay && metres <= std::max(kShortest, judged[i].error)) continue;
      if (!isWay && isUnseen && metres <= judged[i].apart) {
        last.time = to.time;
        continue;
      }
      Position from = std::exchange(last, to);
      const bool hasRested = isWay && isUnseen && metres <= kSlowest * (to.time - from.time);
      if (hasRested) from.time = to.time - kPause;  // the player rested first
      const double seconds = to.time - from.time;
      // At walking speed, the time without positions isn't a ride, even if a ride has begun or ended in it.
      const bool isSlow = isUnseen && metres <= kHike * seconds;
      const bool isRide = !isSlow && from.time <= rides[i] + kPause;
      if (!isRide && (!(isWay || isUnseen) || metres <= kSlowest * seconds)) continue;
      const bool mayBeRide = !isRide && metres > kLastingRun * seconds;
      const double edge = judged[i].reach + kMoment + (mayBeRide ? kLasting : 0);
      const bool isSure = from.time >= steady.front().time + edge && to.time <= steady.back().time - edge;
      AddLeg({.kind = isRide ? Leg::Ride : Leg::Walk,
              .isUnseen = isUnseen,
              .isSure = isSure,
              .isClear = judged[i].isClear && !isUnseen && from.time > rides[i] + kRest,
              .reach = int64_t(edge)},
             from, to);
    }
  }

  const double fastestRun_;
  const std::vector<Position>& others_;
  std::optional<Position> last_;  // the last position on the way
  double rode_ = -1e18;           // when the player was last on a ride
  double pace_ = 0;               // speed before last_, in metres per second
};

std::vector<Position> PositionsOf(const std::vector<WayPoint>& points) {
  std::vector<Position> positions;
  for (const WayPoint& point : points)
    positions.push_back(
        Follows(positions.empty() ? Position{.place = point.place} : positions.back(), point));
  return positions;
}

}  // namespace

std::vector<Leg> FindLegs(const std::vector<WayPoint>& points, double fastestRun) {
  std::vector<Leg> legs;
  std::vector<Position> positions = PositionsOf(points);
  for (bool is_first = true; !positions.empty(); is_first = false) {
    std::vector<Position> others = TakeOthers(positions);
    Follower follower(fastestRun, others);
    follower.Follow(MeansOf(positions, kShortStep));
    // The first device counts completely, all others only with their walks. These come first in the list, so
    // they take priority over what the first device recorded at the same time.
    if (!is_first)
      std::erase_if(follower.legs, [](const Leg& leg) { return leg.kind != Leg::Walk || leg.isUnseen; });
    legs.insert(legs.begin(), follower.legs.begin(), follower.legs.end());
    positions = std::move(others);
  }
  return legs;
}

bool ComesByRide(const std::vector<WayPoint>& untilNow, const WayPoint& here, double fastestRun) {
  if (untilNow.empty()) return false;
  std::vector<Position> positions = PositionsOf(untilNow);
  const Position now = Follows(positions.back(), here);
  const std::vector<Position> others = TakeOthers(positions);
  Follower follower(fastestRun, others);
  follower.Follow(MeansOf(positions, kShortStep));
  return follower.ComesByRide(now);
}

}  // namespace server
