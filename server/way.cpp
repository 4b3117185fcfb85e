// Somebody who walks takes the next step in the direction of the last one. An error of the position doesn't.
// So the dot product of two steps that follow each other tells the way, and their own squares tell way and
// error together: the way itself says how much of it is error, and how coarsely it has to be measured.
#include "server/way.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>

namespace server {

namespace {

using town::Vec;

constexpr double kRare = 45;     // seconds without a position, which end a part of the way
constexpr double kSlowest = .2;  // metres a second

struct Position {
  double time = 0;
  Vec metres;  // to the east and to the north, from anywhere
  town::Place place;
  double radius = 0;
};
using Part = std::span<const Position>;

constexpr double kDegree = 111'195;  // metres to the north
double DegreeToTheEast(double lat) { return kDegree * std::cos(lat * std::numbers::pi / 180); }

std::vector<Position> PositionsOf(const std::vector<WayPoint>& points) {
  std::vector<Position> positions;
  for (const auto& [time, place, radius] : points) {
    Vec metres;
    if (!positions.empty()) {
      const town::Place& from = positions.back().place;
      const Vec way{(place.lng - from.lng) * DegreeToTheEast((from.lat + place.lat) / 2),
                    (place.lat - from.lat) * kDegree};
      metres = positions.back().metres + way;
    }
    positions.push_back({double(time), metres, place, radius});
  }
  return positions;
}

double Metres(const Position& from, const Position& to) { return Length(to.metres - from.metres); }

Position Moved(const Position& from, Vec way, double seconds = 0) {
  const auto& [lat, lng] = from.place;
  const town::Place place{lat + way.y / kDegree, lng + way.x / DegreeToTheEast(lat)};
  return {from.time + seconds, from.metres + way, place, from.radius};
}

// Who seems to be far off for some seconds, and then back, wasn't there.
void RemoveLeaps(std::vector<Position>& positions) {
  constexpr double kFar = 100, kBlink = 30;  // metres; seconds
  size_t count = 0;
  for (size_t i = 0; i < positions.size(); ++i) {
    const Position& last = positions[count - (count > 0)];
    const double far = Metres(last, positions[i]);
    for (size_t back = i + 1; count > 0 && far > kFar && back < positions.size(); ++back) {
      if (positions[back].time > last.time + kBlink) break;
      if (Metres(last, positions[back]) > far / 2) continue;
      i = back;
      break;
    }
    positions[count++] = positions[i];
  }
  positions.resize(count);
}

// What is found around a position: the share of the steps' squares that is way, and the error of a step.
struct Judgement {
  double share = -1, error = 0;
  double reach = 0;  // seconds before and behind that are asked
  bool is_way() const { return share >= .5; }
};

// What lies before each value, in all.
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

// The mean of each step.
std::vector<Position> MiddlesOf(Part part, double step) {
  std::vector<Position> middles;
  const auto number = [&](size_t i) { return std::floor(part[i].time / step); };
  for (size_t first = 0, end = 0; first < part.size(); first = end) {
    while (end < part.size() && number(end) == number(first)) ++end;
    middles.push_back(MeanOf(part.subspan(first, end - first)));
  }
  return middles;
}

double MiddleInterval(Part part) {
  std::vector<double> intervals;
  for (size_t i = 1; i < part.size(); ++i) intervals.push_back(part[i].time - part[i - 1].time);
  const auto middle = intervals.begin() + std::ptrdiff_t(intervals.size() / 2);
  std::ranges::nth_element(intervals, middle);
  return *middle;
}

// Each position by the shortest steps that tell way from error.
std::vector<Judgement> Judge(Part part) {
  constexpr size_t kAround = 8;  // so many steps before and behind are asked, too
  const double interval = MiddleInterval(part);
  std::vector<Judgement> judged(part.size());
  for (const double step : {std::max(3., interval), 10., 30.}) {
    const std::vector<Position> middles = MiddlesOf(part, step);
    if (step < interval || middles.size() < 4) continue;
    std::vector<double> products, squares;
    for (size_t i = 1; i < middles.size(); ++i) {
      const Vec way = middles[i].metres - middles[i - 1].metres;
      squares.push_back(Dot(way, way));
      if (i > 1) products.push_back(Dot(way, middles[i - 1].metres - middles[i - 2].metres));
    }
    const std::vector<double> product_sums = Sums(products), square_sums = Sums(squares);
    std::vector<Judgement> steps;
    for (size_t i = 0; i < squares.size(); ++i) {
      const size_t first = i - std::min(i, kAround), end = std::min(squares.size(), i + kAround + 1);
      const double way = Mean(product_sums, first, std::max(first + 1, end - 1)),
                   all = Mean(square_sums, first, end);
      steps.push_back({all > 0 ? way / all : 0, std::sqrt(std::max(0., all - way)), 0});
    }
    const auto time = [&](size_t i) { return (middles[i].time + middles[i + 1].time) / 2; };
    for (size_t i = 0, next = 1; i < part.size(); ++i) {
      while (next + 1 < steps.size() && time(next) < part[i].time) ++next;
      const double along =
          std::clamp((part[i].time - time(next - 1)) / (time(next) - time(next - 1)), 0., 1.);
      const Judgement here{std::lerp(steps[next - 1].share, steps[next].share, along),
                           std::lerp(steps[next - 1].error, steps[next].error, along), 0};
      if (judged[i].is_way()) continue;
      if (here.is_way()) judged[i] = here;
      judged[i].reach = (kAround + 2) * step;
    }
  }
  return judged;
}

constexpr double kMostAround = 20;  // seconds

// Each place becomes the mean of those around it, of more of them the larger the error is.
std::vector<Position> Steady(Part part, const std::vector<Judgement>& judged) {
  std::vector<Vec> places;
  for (const Position& each : part) places.push_back(each.metres - part[0].metres);
  const std::vector<Vec> sums = Sums(places);
  std::vector<Position> steady(part.begin(), part.end());
  for (size_t i = 0; i < part.size(); ++i) {
    const double half = std::min(kMostAround, 2 * judged[i].error);
    size_t around = 0;
    while (around < std::min(i, part.size() - 1 - i) && part[i - around - 1].time >= part[i].time - half &&
           part[i + around + 1].time <= part[i].time + half)
      ++around;
    steady[i] = Moved(part[i], Mean(sums, i - around, i + around + 1) - places[i]);
  }
  return steady;
}

class Follower {
 public:
  explicit Follower(double fastest_run) : fastest_run_(fastest_run) {}

  // The next positions, without a gap in between. `is_usual`: the one before them is as long as others.
  void Add(Part part, bool is_usual) {
    constexpr double kFar = 60, kNear = 20;  // metres between two places that surely are two
    constexpr double kOther = 3600;          // seconds, after which it is another way
    const bool is_alone = part.size() < 3;
    if (last_ && part[0].time - last_->time > kOther) last_.reset();
    const bool has_gone = last_ && GoOn(*last_, part[0], is_alone ? kFar : kNear, is_usual);
    if (is_alone) {
      if (!last_) Add({.kind = Leg::Rest}, part[0], part[0]);
      if (!last_ || has_gone) last_ = part.back();
      last_->time = std::max(last_->time, part.back().time - kSoon);  // who rests is still there
      return;
    }
    const std::vector<Judgement> judged = Judge(part);
    const std::vector<Position> steady = Steady(part, judged);
    const std::vector<double> rode = Rides(part, steady, judged);
    if (!has_gone)
      Add({.kind = steady[0].time > rode[0] + kStop ? Leg::Rest : Leg::Ride, .is_sure = false}, steady[0],
          steady[0]);
    Walk(steady, judged, rode);
    last_ = steady.back();
  }

  std::vector<Leg> legs;

 private:
  static constexpr double kStop = 40;   // seconds for which a car waits or crawls
  static constexpr double kRun = 5;     // metres a second that somebody keeps up
  static constexpr double kSoon = 600;  // seconds: later, a ride or a rest may be over long since

  void Add(Leg leg, const Position& from, const Position& to) {
    leg.began = int64_t(from.time);
    leg.ended = int64_t(to.time);
    leg.from = from.place;
    leg.to = to.place;
    leg.metres = Metres(from, to);
    leg.radius = to.radius;
    legs.push_back(leg);
  }
  // Over a gap. False where nobody has moved.
  bool GoOn(const Position& from, const Position& to, double least, bool is_usual) {
    const double metres = Metres(from, to), seconds = to.time - from.time;
    if (metres <= least || metres <= kSlowest * seconds) return false;
    constexpr double kBrief = 300, kWalk = 2;  // for longer, a bus is as slow as walking
    const bool is_fast = metres > (seconds <= kBrief ? kRun : kWalk) * seconds;
    const bool is_ride = is_fast || from.time <= rode_ + std::max(kStop, seconds);
    if (is_fast && seconds < kSoon) rode_ = to.time;
    Add({.kind = is_ride ? Leg::Ride : Leg::Walk, .is_unseen = true, .is_sure = is_usual}, from, to);
    return true;
  }

  // For each position, when the player was last seen to be faster than anybody runs: for a moment, or for
  // minutes.
  std::vector<double> Rides(Part part, const std::vector<Position>& steady,
                            const std::vector<Judgement>& judged) {
    constexpr double kMoment = 12,
                     kLong = 120;  // seconds: in less, a position that trembles looks like a ride
    std::vector<double> rode(part.size(), rode_), way(part.size());
    for (size_t i = 1, moment = 0, longer = 0, next = 0; i < part.size(); ++i) {
      way[i] = way[i - 1] + Metres(steady[i - 1], steady[i]);
      const double now = part[i].time;
      while (moment + 1 < i && part[moment].time < now - kMoment) ++moment;
      while (part[longer + 1].time <= now - kLong) ++longer;
      const bool is_fast =
          Metres(part[moment], part[i]) > fastest_run_ * std::max(kMoment, now - part[moment].time);
      const bool is_long = way[i] - way[longer] > kRun * std::max(kLong, now - part[longer].time);
      if (!judged[i].is_way() || (!is_fast && !is_long)) continue;
      for (next = std::max(next, is_long ? longer : moment); next <= i; ++next) rode[next] = part[next].time;
    }
    for (size_t i = 1; i < rode.size(); ++i) rode[i] = std::max(rode[i], rode[i - 1]);
    rode_ = rode.back();
    return rode;
  }

  void Walk(const std::vector<Position>& steady, const std::vector<Judgement>& judged,
            const std::vector<double>& rode) {
    // Who strolls, in metres a second, has to get so many metres away, from so many seconds before to as many
    // after.
    constexpr double kStroll = .6, kAway = 45, kSpan = 150;
    constexpr double kShortest = 3, kLongest = 40;  // metres
    Position rest = steady[0];
    for (size_t i = 1, last = 0, before = 0, after = 0; i < steady.size(); ++i) {
      const double metres = Metres(steady[last], steady[i]), seconds = steady[i].time - steady[last].time;
      if (judged[i].is_way() && metres <= std::clamp(judged[i].error, kShortest, kLongest)) continue;
      while (steady[before].time < steady[i].time - kSpan) ++before;
      while (after + 1 < steady.size() && steady[after + 1].time <= steady[i].time + kSpan) ++after;
      const double away = Metres(steady[before], steady[after]) / (steady[after].time - steady[before].time);
      const bool is_walk = judged[i].is_way() && metres > kSlowest * seconds &&
                           (metres > kStroll * seconds || away >= kAway / (2 * kSpan));
      const bool is_ride = steady[last].time <= rode[i] + kStop;
      const bool is_steady = metres > kStroll * seconds && metres < kRun * seconds;
      const double edge = std::max(judged[i].reach + kMostAround, is_steady ? 0 : kSpan);
      const bool is_sure =
          steady[last].time >= steady[0].time + edge && steady[i].time <= steady.back().time - edge;
      if (is_ride || is_walk) {
        Add({.kind = is_ride ? Leg::Ride : Leg::Walk, .is_sure = is_sure}, steady[last], steady[i]);
        rest = steady[i];
      } else if (Metres(rest, steady[i]) > kLongest) {
        const Position here = MeanOf(Part(steady).subspan(before, after + 1 - before));
        if (Metres(rest, here) > kLongest) Add({.kind = Leg::Rest, .is_sure = is_sure}, rest = here, here);
      }
      last = i;
    }
  }

  const double fastest_run_;
  std::optional<Position> last_;
  double rode_ = -1e18;  // when the player was last on a ride
};

}  // namespace

std::vector<Leg> Follow(const std::vector<WayPoint>& points, double fastest_run) {
  std::vector<Position> positions = PositionsOf(points);
  RemoveLeaps(positions);
  Follower follower(fastest_run);
  for (size_t first = 0, end = 0; first < positions.size(); first = end) {
    for (++end; end < positions.size() && positions[end].time - positions[end - 1].time < kRare;) ++end;
    const auto interval = [&](size_t i) {  // before the position
      return i > 0 && i < positions.size() ? positions[i].time - positions[i - 1].time : 0;
    };
    const bool is_usual = interval(first) <= 2 * std::max(interval(first - 1), interval(first + 1));
    follower.Add(Part(positions).subspan(first, end - first), is_usual);
  }
  return std::move(follower.legs);
}

}  // namespace server
