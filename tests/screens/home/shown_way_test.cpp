#include "screens/home/shown_way.h"

#include <gtest/gtest.h>

#include <cmath>

namespace screens {
namespace {

constexpr double kDegree = 91'700;  // metres of a degree of longitude

// A recording that goes east, or back west, and has a position every three seconds.
struct Recording {
  void Go(int seconds, double pace, double error = 0) {
    constexpr int kStep = 3;
    for (int second = 0; second < seconds; second += kStep) {
      time += kStep * 1000;
      east += kStep * pace;
      const double off = error * std::sin(static_cast<double>(points.size()));
      points.push_back({139.7 + (east + off) / kDegree, 35.7, time, 30, false});
    }
  }
  std::uint64_t time = 1;
  double east = 0;
  field::KeptWalk::Points points;
};

TEST(ShownWay, IsTheLongestWalkBetweenRides) {
  constexpr double kWalk = 1.4, kTrain = 25;
  const struct {
    const char* name;
    std::vector<std::pair<int, double>> parts;  // seconds, and pace
    double begins, length;                      // metres
  } cases[] = {
      {"one walk", {{1000, kWalk}}, 0, 1400},
      {"a walk, a train, a longer walk", {{500, kWalk}, {600, kTrain}, {1500, kWalk}}, 15'700, 2100},
      {"a long walk, a train, a few steps", {{1500, kWalk}, {600, kTrain}, {100, kWalk}}, 0, 2100},
      {"two that are as long: the newer one", {{1000, kWalk}, {600, kTrain}, {980, kWalk}}, 16'400, 1370},
      {"there and back", {{1000, kWalk}, {1000, -kWalk}}, 0, 2800},
      {"a train", {{600, kTrain}}, 15'000, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    Recording recording;
    for (const auto& [seconds, pace] : c.parts) recording.Go(seconds, pace);
    const ShownWay way = ShownWay::Choose(recording.points);
    EXPECT_NEAR((way.start().longitude - 139.7) * kDegree, c.begins, 150);
    EXPECT_NEAR(way.length(), c.length, 150);
  }
}

// A receiver that lies on a table for hours reports some metres in each direction.
TEST(ShownWay, DoesntCountTheErrorsOfAReceiverAtRest) {
  Recording recording;
  recording.Go(4 * 3600, 0, 15);
  recording.Go(600, 1);
  EXPECT_NEAR(ShownWay::Choose(recording.points).length(), 600, 60);
}

TEST(ShownWay, HasAPlaceForEachPartOfItsLength) {
  Recording recording;
  recording.Go(1000, 1);
  recording.Go(300, -1);
  const ShownWay way = ShownWay::Choose(recording.points);
  for (const auto& [gone, east] : {std::pair{-50, 0}, {0, 0}, {333, 333}, {1100, 900}, {5000, 700}})
    EXPECT_NEAR(way.At(static_cast<float>(gone)).position.x, east, 100) << gone;
}

}  // namespace
}  // namespace screens
