#include "tests/support/ways.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <span>
#include <stdexcept>

namespace ways {

namespace {

using Metres = Way::Metres;

// Returns the place on a way that leads east and north alternately.
Metres Streets(double along, double length = 250) {
  const double number = std::floor(along / length), rest = along - number * length;
  const bool is_east = std::fmod(number, 2) == 0;
  return {std::ceil(number / 2) * length + (is_east ? rest : 0),
          std::floor(number / 2) * length + (is_east ? 0 : rest)};
}

Metres Circle(double radius, double along) {
  return {radius * std::sin(along / radius), radius * (1 - std::cos(along / radius))};
}

Metres ToAndFro(double length, double along) {
  return {length - std::abs(std::fmod(along, 2 * length) - length), 0};
}

// Returns the place on a way with few bends, at varying distances.
Metres River(double along) {
  Metres here;
  for (int bend = 0; along > 0; ++bend) {
    const double length = std::min(along, 900.0 + 400 * (bend % 3));
    here.east += length * (bend % 2 == 0 ? 1 : .8);
    here.north += length * (bend % 2 == 0 ? 0 : .6);
    along -= length;
  }
  return here;
}

// Returns the seconds spent moving, if moves and rests alternate.
double Moving(double second, double go, double rest) {
  const double rounds = std::floor(second / (go + rest));
  return rounds * go + std::min(second - rounds * (go + rest), go);
}

// Returns the seconds at full speed that cover the same distance, if rests alternate with rides that
// accelerate and brake.
double Driving(double second, double go, double rest) {
  static constexpr double kStart = 10;
  const double rounds = std::floor(second / (go + rest)), now = second - rounds * (go + rest);
  const auto up = [](double time) { return std::min(time, kStart) * std::min(time, kStart) / (2 * kStart); };
  const double whole = go - kStart, middle = std::clamp(now - kStart, 0.0, go - 2 * kStart);
  const double end = now > go - kStart ? kStart / 2 - up(std::max(0.0, go - now)) : 0;
  return rounds * whole + up(now) + middle + end;
}

struct Stage {
  double seconds = 0, speed = 0;  // a speed above that of any run means a ride
};
// Returns the place on a trip, which leads through short streets on foot, and along a nearly straight line on
// rides.
Metres OnATrip(double second, std::initializer_list<Stage> stages) {
  double walked = 0, ridden = 0;
  for (const auto& [seconds, speed] : stages) {
    const double now = std::clamp(second, 0., seconds);
    if (std::abs(speed) < 8) {
      walked += speed * now;
    } else {
      ridden += speed * Driving(now, 100, 20);
    }
    second -= now;
  }
  const Metres here = Streets(walked, 150);
  return {here.east + .8 * ridden, here.north + .6 * ridden + 200 * std::sin(ridden / 1500)};
}

Metres Home(double) { return {}; }

std::vector<Way> MakeAll() {
  using enum Kind;
  std::vector<Way> all{
      {.name = "walk", .seconds = 2400, .place = [](double t) { return Streets(1.4 * t); }, .wanders = 3},
      {.name = "walk through short streets",
       .seconds = 2400,
       .place = [](double t) { return Streets(1.4 * t, 110); },
       .wanders = 3},
      {.name = "slow walk, 0.4 m/s",
       .seconds = 2400,
       .place = [](double t) { return Streets(.4 * t, 110); },
       .wanders = 3},
      {.name = "run, 3.5 m/s, short streets",
       .seconds = 2400,
       .place = [](double t) { return Streets(3.5 * t, 110); },
       .wanders = 3},
      {.name = "run, 5.2 m/s",
       .seconds = 1200,
       .place = [](double t) { return Streets(5.2 * t); },
       .wanders = 3},
      {.name = "round a playground, 12 m",
       .seconds = 1800,
       .place = [](double t) { return Circle(12, 1.2 * t); },
       .wanders = 2},
      {.name = "round a pond, 15 m, 0.5 m/s",
       .seconds = 2400,
       .place = [](double t) { return Circle(15, .5 * t); },
       .wanders = 2},
      {.name = "round a park, 40 m, 2.8 m/s",
       .seconds = 1800,
       .place = [](double t) { return Circle(40, 2.8 * t); },
       .wanders = 3},
      {.name = "round a park, 40 m, 4 m/s",
       .seconds = 1800,
       .place = [](double t) { return Circle(40, 4 * t); },
       .wanders = 3},
      {.name = "running track, 3.5 m/s",
       .seconds = 1800,
       .place = [](double t) { return Circle(60, 3.5 * t); },
       .wanders = 3},
      {.name = "to and fro, 20 m",
       .seconds = 1800,
       .place = [](double t) { return ToAndFro(20, 1.2 * t); },
       .wanders = 2},
      {.name = "to and fro, 50 m",
       .seconds = 1800,
       .place = [](double t) { return ToAndFro(50, 1.2 * t); },
       .wanders = 2},
      {.name = "to and fro, 100 m",
       .seconds = 1800,
       .place = [](double t) { return ToAndFro(100, 1.2 * t); },
       .wanders = 3},
      {.name = "hairpins, 50 m, 0.7 m/s",
       .seconds = 2400,
       .place = [](double t) { return ToAndFro(50, .7 * t); },
       .trembles = 1},
      {.name = "with a dog: 40 s, 60 s rest",
       .seconds = 2400,
       .place = [](double t) { return Streets(1.2 * Moving(t, 40, 60), 110); },
       .trembles = 1},
      {.name = "with a dog: 20 s, 20 s rest",
       .seconds = 1800,
       .place = [](double t) { return Streets(1.2 * Moving(t, 20, 20), 110); },
       .wanders = 3},
      {.name = "with a dog, one every 25 m",
       .seconds = 2400,
       .place = [](double t) { return Streets(1.2 * Moving(t, 40, 30), 110); },
       .wanders = 3,
       .apart = 25},
      {.name = "with a child: 10 s, 20 s rest",
       .seconds = 1800,
       .place = [](double t) { return Streets(.8 * Moving(t, 10, 20), 110); },
       .wanders = 3},
      {.name = "sights: 1 minute, 5 rest",
       .seconds = 3600,
       .place = [](double t) { return Streets(1.2 * Moving(t, 60, 300), 110); },
       .wanders = 3},
      {.name = "walk, 10 m off",
       .seconds = 2400,
       .place = [](double t) { return Streets(1.4 * t); },
       .wanders = 10},
      {.name = "walk, 20 m off",
       .seconds = 2400,
       .place = [](double t) { return Streets(1.4 * t); },
       .wanders = 20},
      {.name = "walk, each position 10 m off",
       .seconds = 2400,
       .place = [](double t) { return Streets(1.4 * t); },
       .trembles = 10},
      {.name = "walk, one every 10 s",
       .seconds = 2400,
       .every = 10,
       .place = [](double t) { return Streets(1.4 * t); },
       .trembles = 4},
      {.name = "walk, one every 30 s",
       .seconds = 2400,
       .every = 30,
       .place = [](double t) { return Streets(1.4 * t); },
       .wanders = 5},
      {.name = "walk, one every 30 s, some far off",
       .seconds = 3600,
       .every = 30,
       .place = [](double t) { return Streets(1.4 * t); },
       .wanders = 5,
       .strays = 15},
      {.name = "walk through short streets, one every 30 s",
       .seconds = 3600,
       .every = 30,
       .place = [](double t) { return Streets(1.2 * Moving(t, 40, 30), 110); },
       .wanders = 5},
      {.name = "walk through short streets, one a minute",
       .seconds = 3600,
       .every = 60,
       .place = [](double t) { return Streets(1.3 * t, 150); },
       .wanders = 5},
      {.name = "walk through short streets, one every 50 m",
       .seconds = 3600,
       .place = [](double t) { return Streets(1.3 * t, 110); },
       .wanders = 3,
       .apart = 50},
      {.name = "to the next corner and back, one a minute",
       .seconds = 3600,
       .every = 60,
       .place =
           [](double t) {
             return Metres{std::clamp(1.3 * (t - 1200), 0., 100.) - std::clamp(1.3 * (t - 1800), 0., 100.),
                           0};
           },
       .wanders = 3},
      {.name = "errand, 200 m, one every 50 m",
       .seconds = 5400,
       .place =
           [](double t) {
             return Metres{std::clamp(1.3 * (t - 1800), 0., 200.) - std::clamp(1.3 * (t - 2200), 0., 200.),
                           0};
           },
       .wanders = 3,
       .apart = 50},
      {.name = "running track, 2.2 m/s, one a minute",
       .seconds = 1800,
       .every = 60,
       .place = [](double t) { return Circle(64, 2.2 * t); },
       .wanders = 5},
      {.name = "walk, one every 2 minutes",
       .seconds = 5400,
       .every = 120,
       .place = [](double t) { return Streets(1.4 * t); },
       .wanders = 5},
      {.name = "walk, one every 11 minutes",
       .seconds = 6600,
       .every = 660,
       .place = [](double t) { return Metres{1.3 * t, 0}; },
       .wanders = 8},
      {.name = "run, 3 m/s, one every 8 minutes",
       .seconds = 4800,
       .every = 480,
       .place = [](double t) { return Metres{3 * t, 0}; },
       .wanders = 4},
      {.name = "run along a river, 3 m/s, by its corners",
       .seconds = 6000,
       .place = [](double t) { return River(3 * t); },
       .trembles = 1,
       .bends = 5},
      {.name = "hike, by its bends",
       .seconds = 3600,
       .place = [](double t) { return Metres{.8 * t, 60 * std::sin(t / 90) + 25 * std::sin(t / 37)}; },
       .wanders = 3,
       .bends = 5},
      {.name = "runs of 200 m with rests, by its bends",
       .seconds = 2400,
       .place = [](double t) { return ToAndFro(200, 4 * Moving(t, 50, 70)); },
       .wanders = 3,
       .bends = 3},
      {.name = "walk, train, walk, one every 2 minutes",
       .kind = Trip,
       .seconds = 3120,
       .every = 120,
       .metres = 1800 * 1.3,
       .place = [](double t) { return OnATrip(t, {{900, 1.3}, {180, 0}, {1080, 20}, {900, 1.3}}); },
       .wanders = 4},
      {.name = "walk, express, walk, by its bends",
       .kind = Trip,
       .seconds = 3240,
       .metres = 1500 * 1.3,
       .place = [](double t) { return OnATrip(t, {{600, 1.3}, {240, 0}, {1440, 33}, {900, 1.3}}); },
       .wanders = 4,
       .bends = 8},
      {.name = "two trains, one every 2 minutes",
       .kind = Trip,
       .seconds = 4260,
       .every = 120,
       .metres = 2400 * 1.3,
       .place =
           [](double t) {
             return OnATrip(t,
                            {{900, 1.3}, {120, 0}, {720, 20}, {600, 1.3}, {180, 0}, {840, 16}, {900, 1.3}});
           },
       .wanders = 4},
      {.name = "there and back by car, one a minute",
       .kind = Trip,
       .seconds = 4080,
       .every = 60,
       .metres = 1800 * 1.2,
       .place =
           [](double t) { return OnATrip(t, {{300, 1.2}, {960, 10}, {1200, 1.2}, {960, -10}, {300, 1.2}}); },
       .wanders = 4},
      {.name = "by car to a run and back, one every 10 s",
       .kind = Trip,
       .seconds = 3120,
       .every = 10,
       .metres = 1200 * 3,
       .place = [](double t) { return OnATrip(t, {{960, 12}, {1200, 3}, {960, -12}}); },
       .wanders = 4},
      {.name = "walk, switched on elsewhere",
       .seconds = 600,
       .place = [](double t) { return Streets(1.4 * t); },
       .wanders = 3,
       .elsewhere = 5},
      {.name = "20 minutes at a desk, then 300 m",
       .seconds = 1500,
       .place = [](double t) { return Metres{std::clamp(1.3 * (t - 1200), 0.0, 300.0), 0}; },
       .wanders = 8,
       .stays = .99,
       .follows = .1},
      {.name = "100 m between two rests",
       .seconds = 3600,
       .place = [](double t) { return Metres{std::clamp(1.3 * (t - 1800), 0.0, 100.0), 0}; },
       .wanders = 2,
       .follows = .1},
      {.name = "at a desk in town",
       .kind = Rest,
       .seconds = 3600,
       .place = Home,
       .wanders = 8,
       .stays = .99,
       .follows = .1},
      {.name = "at home, 4 m off", .kind = Rest, .seconds = 3600, .place = Home, .wanders = 4},
      {.name = "at home, 10 m off", .kind = Rest, .seconds = 3600, .place = Home, .wanders = 10},
      {.name = "at home, 10 m off, slowly",
       .kind = Rest,
       .seconds = 3600,
       .place = Home,
       .wanders = 10,
       .stays = .995},
      {.name = "at home, 20 m off", .kind = Rest, .seconds = 3600, .place = Home, .wanders = 20},
      {.name = "at home, 30 m off", .kind = Rest, .seconds = 3600, .place = Home, .wanders = 30},
      {.name = "at home, each position 20 m off",
       .kind = Rest,
       .seconds = 3600,
       .place = Home,
       .trembles = 20},
      {.name = "at home, 20 m off, one every 20 m",
       .kind = Rest,
       .seconds = 14400,
       .place = Home,
       .wanders = 20,
       .apart = 20},
      {.name = "at home, 30 m off, one every 10 s",
       .kind = Rest,
       .seconds = 14400,
       .every = 10,
       .place = Home,
       .wanders = 30},
      {.name = "at home, 20 m off, one a minute",
       .kind = Rest,
       .seconds = 14400,
       .every = 60,
       .place = Home,
       .wanders = 20},
      {.name = "at home, one every 2 minutes",
       .kind = Rest,
       .seconds = 14400,
       .every = 120,
       .place = Home,
       .wanders = 10},
      {.name = "city bus, 25 km/h",
       .kind = Ride,
       .seconds = 1200,
       .place = [](double t) { return Streets(7 * t, 400); },
       .wanders = 3},
      {.name = "bus with stops",
       .kind = Ride,
       .seconds = 2400,
       .place = [](double t) { return Streets(12 * Driving(t, 60, 25), 400); },
       .wanders = 3},
      {.name = "bus in dense traffic, one every 10 s",
       .kind = Ride,
       .seconds = 2400,
       .every = 10,
       .place = [](double t) { return Streets(9 * Driving(t, 45, 25), 400); },
       .wanders = 3},
      {.name = "bus in dense traffic, one every 30 s",
       .kind = Ride,
       .seconds = 2400,
       .every = 30,
       .place = [](double t) { return Streets(9 * Driving(t, 45, 25), 400); },
       .wanders = 3},
      {.name = "car between red lights",
       .kind = Ride,
       .seconds = 2400,
       .place = [](double t) { return Streets(12 * Driving(t, 32, 60)); },
       .wanders = 3},
      {.name = "bicycle, 7 m/s",
       .kind = Ride,
       .seconds = 2400,
       .place = [](double t) { return Streets(7 * t); },
       .wanders = 3},
      {.name = "night train, one every 5 minutes",
       .kind = Ride,
       .seconds = 28800,
       .every = 300,
       .place = [](double t) { return Metres{20 * Driving(t, 3000, 600), 0}; },
       .wanders = 8}};
  for (const int minutes : {1, 5, 12, 45}) {
    all.push_back({.name = "walk, " + std::to_string(minutes) + " minutes without a signal",
                   .seconds = 5400,
                   .place = [](double t) { return Streets(1.3 * t, 4000); },
                   .wanders = 5,
                   .lost = 900,
                   .found = 900 + 60 * minutes});
  }
  for (Way& way : all) {
    if (way.stays == 0) way.stays = .97;
    if (way.metres > 0) continue;
    for (int second = 0; second < way.seconds; ++second) {
      const Metres from = way.place(second), to = way.place(second + 1);
      way.metres += std::hypot(to.east - from.east, to.north - from.north);
    }
  }
  return all;
}

constexpr double kDegree = 111'195;  // metres, on a globe as large as the Earth
double DegreeToTheEast(double lat) { return kDegree * std::cos(lat * std::numbers::pi / 180); }

// Adds the fewest positions after the first one that describe the way: all others are closer than `apart` to
// the lines between them.
void AddBends(std::span<const Position> positions, double apart, std::vector<Position>& bends) {
  const auto from = [&](const Position& position) {
    return Metres{(position.lng - positions[0].lng) * DegreeToTheEast(position.lat),
                  (position.lat - positions[0].lat) * kDegree};
  };
  const Metres to = from(positions.back());
  const double length = std::hypot(to.east, to.north);
  std::size_t farthest = 0;
  double far = apart;
  for (std::size_t i = 1; i + 1 < positions.size(); ++i) {
    const Metres here = from(positions[i]);
    const double off = length < 1 ? std::hypot(here.east, here.north)
                                  : std::abs(here.east * to.north - here.north * to.east) / length;
    if (off <= far) continue;
    far = off;
    farthest = i;
  }
  if (farthest == 0) return bends.push_back(positions.back());
  AddBends(positions.first(farthest + 1), apart, bends);
  AddBends(positions.subspan(farthest), apart, bends);
}

}  // namespace

std::vector<Position> Way::Positions(unsigned seed, double lat, double lng) const {
  std::mt19937 chance(seed);
  std::normal_distribution<double> normal;
  const auto draw = [&](double size) { return Metres{size * normal(chance), size * normal(chance)}; };
  std::vector<Position> positions;
  Metres error = draw(wanders), seen = error, told;
  int due = 0;
  for (int second = 0; second <= seconds; ++second) {
    const Metres more = draw(wanders * std::sqrt(1 - stays * stays)), own = draw(trembles);
    error = {stays * error.east + more.east, stays * error.north + more.north};
    seen = {std::lerp(seen.east, error.east, follows), std::lerp(seen.north, error.north, follows)};
    if (second < due) continue;
    due += every + (upTo > every ? int(chance() % unsigned(upTo - every + 1)) : 0);
    if (lost <= second && second <= found && lost != found) continue;
    if (awake > 0 && second % 120 >= awake) continue;
    Metres there = place(second);
    const bool isStray = strays > 0 && int(positions.size()) % strays == strays - 1;
    if (second < elsewhere || isStray) there.north -= 900;
    const Metres now{there.east + seen.east, there.north + seen.north};
    if (second > 0 && std::hypot(now.east - told.east, now.north - told.north) < apart) continue;
    told = now;
    positions.push_back({second, lat + (there.north + seen.north + own.north) / kDegree,
                         lng + (there.east + seen.east + own.east) / DegreeToTheEast(lat)});
  }
  if (bends == 0) return positions;
  std::vector<Position> bent{positions[0]};
  AddBends(positions, bends, bent);
  return bent;
}

const std::vector<Way>& All() {
  static const std::vector<Way> all = MakeAll();
  return all;
}

const Way& Named(const std::string& name) {
  const auto way = std::ranges::find(All(), name, &Way::name);
  if (way == All().end()) throw std::out_of_range(name);
  return *way;
}

}  // namespace ways
