#include <fmt/chrono.h>
#include <gmock/gmock.h>

#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <random>
#include <set>

#include "engine/services/fixes.h"
#include "framework/location/plausible_way.h"
#include "server/painting.h"
#include "tests/server/walking_player.h"

// Ways as devices tell of them, with the game open and recorded, against what the real way would bring.

namespace wiring {
namespace {

using engine::GeoPoint;
using glm::dvec2;
using Ids = std::set<std::string>;

constexpr GeoPoint kStart{35.6812, 139.7671};
constexpr double kRadius = 20;

struct Track {
  const char* name;
  int seconds;
  std::function<dvec2(double)> place;  // metres to the east and to the north, by the second
  double tremble = 0;                  // of the positions, in metres
  int every = 1;                       // seconds between two of them
  // Where the device thinks to be instead; none without a signal.
  std::function<std::optional<dvec2>(double, dvec2)> seen = {};
};

GeoPoint PlaceOf(const dvec2& metres) {
  const engine::DegreeSize degree = engine::DegreeAt(kStart.latitude);
  return kStart + GeoPoint{metres.y / degree.north, metres.x / degree.east};
}

// The positions of a device, one every so many seconds; none while it has no signal.
std::vector<std::pair<int, GeoPoint>> Positions(const Track& track) {
  std::mt19937 random(7);
  std::normal_distribution<double> tremble(0, 1);
  std::vector<std::pair<int, GeoPoint>> positions;
  for (int second = 0; second <= track.seconds; second += track.every) {
    std::optional<dvec2> place = track.place(second);
    if (track.seen) place = track.seen(second, *place);
    const dvec2 error{tremble(random), tremble(random)};
    if (place) positions.emplace_back(second, PlaceOf(*place + track.tremble * error));
  }
  return positions;
}

struct Told : server::WalkingPlayer {
  // The figure goes from one position to the next, and the server hears of the blocks around it at once, of
  // its place every minute.
  void Live(const Track& track) {
    const int64_t begin = call.now;
    engine::SteadyPlace steady;
    framework::PlausibleWay way(kStart);
    GeoPoint heard = kStart, figure = kStart, target = kStart;
    int last = 0, rest = 0;  // seconds: of the last position, and until the figure is there
    int runsUntil = 0;
    const auto positions = Positions(track);
    auto next = positions.begin();
    for (int second = 0; second <= track.seconds + track.every + 20; ++second) {
      call.now = begin + second;
      if (next != positions.end() && next->first <= second) {
        const GeoPoint seen = steady.Follow(next->second, std::max(5., track.tremble));
        if (seen != heard) {  // only then, somebody hears of it
          way.Hear({heard = seen, second - last});
          last = second;
        }
        ++next;
      }
      if (const auto step = second >= runsUntil ? way.Next(second) : std::nullopt) {
        target = step->place;
        rest = step->seconds;
        const int run = int(glm::length(engine::Way(figure, target)) / 7);
        if (step->isWalk && run > rest) runsUntil = second + (rest = run);
      }
      if (rest > 0) {
        const double share = 1. / rest--;
        figure = figure + GeoPoint{(target.latitude - figure.latitude) * share,
                                   (target.longitude - figure.longitude) * share};
      }
      Go({figure.latitude, figure.longitude});
      if (second % 60 == 0) Report();
    }
  }
  // Within a second.
  void Go(const town::Place& place) {
    const town::Place from = call.place;
    const double metres = glm::length(engine::Way({from.lat, from.lng}, {place.lat, place.lng}));
    const int steps = 1 + int(metres / 10);
    for (int step = 1; step <= steps; ++step) {
      const double share = double(step) / steps;
      call.place = {std::lerp(from.lat, place.lat, share), std::lerp(from.lng, place.lng, share)};
      std::vector<std::string> due = town.BlocksTouched(call.place, kRadius);
      std::erase_if(due, [&](const std::string& id) { return !visited.insert(id).second; });
      if (!due.empty()) Ask(server::kBlockRoutes, "/my/states/visit", {{"blockIds", due}});
    }
  }
  // By a watch whose file is opened later.
  void Recorded(const Track& track) {
    std::string gpx = "<gpx><trk><trkseg>";
    for (const auto& [second, place] : Positions(track)) {
      gpx += fmt::format(R"(<trkpt lat="{:.7f}" lon="{:.7f}"><time>{:%Y-%m-%dT%H:%M:%S}Z</time></trkpt>)",
                         place.latitude, place.longitude, fmt::gmtime(std::time_t(call.now + second)));
    }
    call.now += track.seconds + 3600;
    const auto fixes = engine::RecordedWalk::Read(gpx + "</trkseg></trk></gpx>").fixes;
    server::json points = server::json::array();
    for (const engine::Fix& fix : fixes) {
      points.push_back({{"lat", fix.place.latitude},
                        {"lng", fix.place.longitude},
                        {"timestamp", fix.time},
                        {"radius", kRadius}});
    }
    while (!points.empty()) {
      constexpr std::size_t kMostSent = 200;
      const auto end = points.begin() + std::ptrdiff_t(std::min(points.size(), kMostSent));
      const auto last = Tell(server::json(points.begin(), end))["lastProcessedTimestamp"];
      points.erase(points.begin(),
                   std::ranges::find(points, last, [](const auto& p) { return p["timestamp"]; }) + 1);
    }
  }

  Ids With(int state) {
    Ids ids;
    for (auto row = store.Query("SELECT block FROM blocks WHERE state = ?", state); row.Next();)
      ids.insert(row.Text(0));
    return ids;
  }
  // Blocks that the circle touches on the real way.
  Ids Touched(const Track& track, double more) {
    Ids ids;
    for (int second = 0; second <= track.seconds; ++second) {
      const GeoPoint at = PlaceOf(track.place(second));
      for (std::string& id : town.BlocksTouched({at.latitude, at.longitude}, kRadius + more))
        ids.insert(std::move(id));
    }
    return ids;
  }

  Ids visited;
};

// Each street leads to the right or to the left of the one before.
dvec2 Streets(double metres, double street = 250) {
  const double number = std::floor(metres / street), along = metres - number * street;
  const bool isEast = int(number) % 2 == 0;
  const dvec2 corner(std::ceil(number / 2), std::floor(number / 2));
  return corner * street + (isEast ? dvec2(along, 0) : dvec2(0, along));
}
std::function<dvec2(double)> Through(double pace, double street = 250) {
  return [=](double second) { return Streets(second * pace, street); };
}
std::function<dvec2(double)> Straight(double pace) {
  return [=](double second) { return dvec2(second * pace, 0); };
}
dvec2 Home(double) { return {0, 0}; }
// From one traffic light to the next, 12 metres a second in between.
dvec2 Car(double second) {
  constexpr double kSpeed = 12, kGas = 6, kDrive = 20, kWait = 18, kRound = 2 * kGas + kDrive + kWait;
  const double rounds = std::floor(second / kRound), at = second - rounds * kRound;
  const double gas = std::min(at, kGas), drive = std::clamp(at - kGas, 0., kDrive),
               brake = std::clamp(at - kGas - kDrive, 0., kGas);
  const double metres = kSpeed * (gas * gas / (2 * kGas) + drive + brake - brake * brake / (2 * kGas));
  return Streets(rounds * kSpeed * (kGas + kDrive) + metres);
}
// 300 metres off, for five seconds of five minutes.
std::optional<dvec2> Leap(double second, dvec2 place) {
  return int(second + 100) % 300 < 5 ? place + dvec2(0, 300) : place;
}
std::optional<dvec2> LoseSignal(double second, dvec2 place) {
  return second < 400 || second > 700 ? std::optional(place) : std::nullopt;
}

TEST(NoisyTracks, BringWhatTheRealWayWould) {
  const Track tracks[] = {
      {.name = "a walk", .seconds = 1000, .place = Through(1.4)},
      {.name = "through short streets", .seconds = 1000, .place = Through(1.4, 110)},
      {.name = "positions that tremble by 5 m", .seconds = 1000, .place = Through(1.4), .tremble = 5},
      {.name = "by 10 m", .seconds = 1000, .place = Through(1.4), .tremble = 10},
      {.name = "one every 10 s", .seconds = 1000, .place = Through(1.4), .tremble = 4, .every = 10},
      {.name = "one every 84 m", .seconds = 1020, .place = Straight(1.4), .every = 60},
      {.name = "one every 300 m", .seconds = 1070, .place = Straight(1.4), .every = 214},
      {.name = "a run, one every 121 s", .seconds = 605, .place = Straight(3.5), .every = 121},
      {.name = "some that leap", .seconds = 1000, .place = Through(1.4), .tremble = 2, .seen = Leap},
      {.name = "none for five minutes", .seconds = 1000, .place = Straight(1.4), .seen = LoseSignal},
      {.name = "at home", .seconds = 1800, .place = Home, .tremble = 4},
      {.name = "at home, by 10 m", .seconds = 1800, .place = Home, .tremble = 10},
      {.name = "at home, by 10 m every 10 s", .seconds = 1800, .place = Home, .tremble = 10, .every = 10},
      {.name = "at home, some that leap", .seconds = 1800, .place = Home, .seen = Leap},
  };
  for (const Track& track : tracks) {
    const double metres = glm::distance(track.place(0), track.place(1)) * track.seconds;
    for (const bool isLive : {true, false}) {
      SCOPED_TRACE(fmt::format("{}, {}", track.name, isLive ? "live" : "recorded"));
      Told told;
      isLive ? told.Live(track) : told.Recorded(track);
      EXPECT_NEAR(double(told.call.player().distance), metres, metres / 10 + 20);
      const Ids painted = told.With(server::BlockState::kPainted);
      EXPECT_THAT(painted, testing::IsSupersetOf(told.Touched(track, -5)));
      EXPECT_THAT(painted, testing::IsSubsetOf(told.Touched(track, 5 + 2 * track.tremble)));
      EXPECT_THAT(told.With(server::BlockState::kVisited), testing::IsEmpty());
    }
  }
}

// Where positions are rare, a car in town is as slow as a runner.
TEST(NoisyTracks, OfARideBringLittle) {
  const struct {
    Track track;
    double live, recorded;  // the share of the way that counts at most
  } cases[] = {
      {{.name = "a train", .seconds = 600, .place = Straight(25)}, 0, 0},
      {{.name = "a car in town", .seconds = 1200, .place = Car}, .2, .02},
      {{.name = "a car in town, one every 10 s", .seconds = 1200, .place = Car, .every = 10}, .5, .01},
      {{.name = "a car in town, one every 125 s", .seconds = 1200, .place = Car, .every = 125}, .7, .01},
  };
  for (const auto& [track, live, recorded] : cases) {
    double metres = 0;
    for (int second = 0; second < track.seconds; ++second)
      metres += glm::distance(track.place(second), track.place(second + 1));
    for (const bool isLive : {true, false}) {
      SCOPED_TRACE(fmt::format("{}, {}", track.name, isLive ? "live" : "recorded"));
      Told told;
      isLive ? told.Live(track) : told.Recorded(track);
      EXPECT_LE(double(told.call.player().distance), metres * (isLive ? live : recorded));
    }
  }
}

}  // namespace
}  // namespace wiring
