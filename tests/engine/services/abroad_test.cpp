#include "engine/services/abroad.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <sstream>

#include "engine/files/files.h"
#include "tests/engine/services/home_town.h"
#include "tests/engine/services/temp_folder.h"

namespace engine {
namespace {

constexpr std::int64_t kNow = 1714550400000, kSecond = 1000, kDay = 86'400 * kSecond;
constexpr GeoPoint kHelsinki{60.17, 24.94}, kParis{48.86, 2.35};

double Apart(const GeoPoint& a, const GeoPoint& b) { return glm::length(Way(a, b)); }
GeoPoint From(const GeoPoint& place, double east, double north) {
  const DegreeSize degree = DegreeAt(place.latitude);
  return place + GeoPoint{north / degree.north, east / degree.east};
}

// Tests with a square island that has the home town in its middle.
class AbroadTest : public testing::Test {
 protected:
  static constexpr double kCoast = 30'000;  // distance from the middle to each coast, in metres

  static bool IsLand(const GeoPoint& place) {
    const glm::dvec2 way = glm::abs(Way(kHomeTown, place));
    return std::max(way.x, way.y) < kCoast;
  }
  std::unique_ptr<Abroad> Make(const char* file = "laid") {
    auto abroad = std::make_unique<Abroad>(folder / file);
    abroad->area = {[](const GeoPoint& place) { return Apart(kHomeTown, place) < 3 * kCoast; }, IsLand,
                    kHomeTown};
    abroad->told = std::max(abroad->told, told);
    return abroad;
  }
  GeoPoint Lay(const GeoPoint& place, Abroad::Walk& walk, std::int64_t time) {
    Fix fix{time, place};
    abroad->Lay(fix, walk);
    told = abroad->told;
    return fix.place;
  }
  // Walks from one point to the other, with a position about every ten metres.
  std::vector<GeoPoint> Go(const GeoPoint& from, const GeoPoint& to, Abroad::Walk& walk) {
    constexpr double kStep = 10;
    const int steps = static_cast<int>(Apart(from, to) / kStep);
    std::vector<GeoPoint> way;
    for (int i = 0; i <= steps; ++i) {
      const double share = double(i) / steps;
      way.push_back(
          Lay(from + GeoPoint{(to.latitude - from.latitude) * share, (to.longitude - from.longitude) * share},
              walk, time += 7 * kSecond));
    }
    return way;
  }
  int Lines() const {
    std::istringstream file(ReadFile(folder / "laid").value_or(""));
    int lines = 0;
    for (std::string line; std::getline(file, line);) lines += !line.empty();
    return lines;
  }

  TempFolder folder;
  std::int64_t told = 0;
  std::unique_ptr<Abroad> abroad = Make();
  std::int64_t time = kNow;
};

TEST_F(AbroadTest, NothingIsLaidBeforeThePlayerHasSaidWhere) {
  Abroad::Walk walk{kHomeTown};
  EXPECT_EQ(Lay(kHelsinki, walk, kNow), kHelsinki);
  EXPECT_FALSE(abroad->isWanted);
  walk.start = From(kHomeTown, 500, 0);
  EXPECT_EQ(Lay(kHelsinki, walk, kNow), From(kHomeTown, 500, 0));
  EXPECT_EQ(Lay(kHomeTown, walk, kNow), kHomeTown) << "who is here stays here";
  EXPECT_TRUE(Make()->isWanted);
}

// The first walk leads to a town 20 km away, back, and across all coasts. A place must not depend on the
// route, or on the order in which places are reached.
TEST_F(AbroadTest, APlaceLiesInOnePlaceForGoodAndItsNeighboursBesideIt) {
  constexpr double kFar = 45'000;
  const GeoPoint corners[] = {kHelsinki,
                              From(kHelsinki, 20'000, 0),
                              kHelsinki,
                              From(kHelsinki, kFar, kFar),
                              From(kHelsinki, -kFar, kFar),
                              From(kHelsinki, -kFar, -kFar),
                              kHelsinki};
  Abroad::Walk live{kHomeTown, kHomeTown};
  std::vector<std::vector<GeoPoint>> ways;
  int leaps = 0;
  for (std::size_t i = 1; i < std::size(corners); ++i) {
    ways.push_back(Go(corners[i - 1], corners[i], live));
    for (std::size_t step = 1; step < ways.back().size(); ++step) {
      ASSERT_TRUE(IsLand(ways.back()[step]));
      leaps += std::abs(Apart(ways.back()[step - 1], ways.back()[step]) - 10) > .2;
    }
  }
  EXPECT_EQ(ways[0].front(), kHomeTown);
  EXPECT_LT(Apart(ways[0].back(), From(kHomeTown, 20'000, 0)), 100);
  EXPECT_LT(leaps, 40) << "where the sea begins, and between two pieces";
  const int lines = Lines();
  EXPECT_LT(lines, 120);

  abroad = Make();
  for (std::size_t i = std::size(corners) - 1; i > 0; --i) {
    Abroad::Walk file{From(kHomeTown, 5000, 5000)};
    const std::vector<GeoPoint> again = Go(corners[i - 1], corners[i], file);
    for (std::size_t step = 0; step < again.size(); ++step)
      ASSERT_LT(Apart(again[step], ways[i - 1][step]), .1) << i << ", " << step;
  }
  EXPECT_EQ(Lines(), lines);
}

TEST_F(AbroadTest, AJourneyEndsOnNewLandNearWhereItBegan) {
  Abroad::Walk live{kHomeTown, kHomeTown};
  Go(kHelsinki, From(kHelsinki, 3000, 0), live);
  constexpr int kSeconds = 7200;
  for (int second = 0; second <= kSeconds; ++second) {
    const double share = double(second) / kSeconds;
    const GeoPoint place = kHelsinki + GeoPoint{(kParis.latitude - kHelsinki.latitude) * share,
                                                (kParis.longitude - kHelsinki.longitude) * share};
    EXPECT_FALSE(abroad->IsOutside(Lay(place, live, time += kSecond)));
  }
  EXPECT_EQ(Lines(), 1) << "nobody walks there";
  const std::vector<GeoPoint> paris = Go(kParis, From(kParis, 0, 3000), live);
  EXPECT_GT(Apart(paris.front(), kHomeTown), 16'000);
  EXPECT_LT(Apart(paris.front(), kHomeTown), 25'000);
  EXPECT_NEAR(Apart(paris.front(), paris.back()), 3000, 20);
}

TEST_F(AbroadTest, TheWayGoesOnAcrossTheDateLine) {
  Abroad::Walk walk{kHomeTown, kHomeTown};
  const GeoPoint before = Lay({-16.8, 179.999}, walk, time),
                 after = Lay({-16.8, -179.999}, walk, time += kDay);
  EXPECT_NEAR(Apart(before, after), Apart({-16.8, 179.999}, {-16.8, 180.001}), 1);
}

// The file of a phone may begin with an old position, from where the phone was switched off.
TEST_F(AbroadTest, AnOldPositionDoesNotCarryTheWalkAlong) {
  Abroad::Walk file{kHomeTown, kHomeTown};
  Lay(kParis, file, time);
  Lay(kHelsinki, file, time += kSecond);
  const std::vector<GeoPoint> way = Go(kHelsinki, From(kHelsinki, 2000, 0), file);
  EXPECT_LT(Apart(way.front(), kHomeTown), 20);
  EXPECT_NEAR(Apart(way.front(), way.back()), 2000, 20);
}

// Without a chosen start, a walk abroad is moved to land near the player's last position. Each recorded file
// gets land that no earlier one has used.
TEST_F(AbroadTest, WhoHasNotSaidWhereBeginsNearbyOnNewLand) {
  const struct {
    GeoPoint last;
    double farthest;  // largest distance between the last position and the new start, in metres
  } cases[] = {{kHomeTown, 0},
               {From(kHomeTown, kCoast, 0), 4500},
               {From(kHomeTown, 1.5 * kCoast, 0), 0.5 * kCoast + 5000}};
  for (const auto& [last, farthest] : cases) {
    const auto fresh = Make("fresh");
    Fix fix{kNow, kHelsinki};
    Abroad::Walk walk{last};
    fresh->isWanted = true;
    fresh->Lay(fix, walk);
    EXPECT_LE(Apart(fix.place, last), farthest);
    for (const double metres : {-3900, 3900})
      EXPECT_TRUE(IsLand(From(fix.place, metres, 0)) && IsLand(From(fix.place, 0, metres)));
    std::filesystem::remove(folder / "fresh");
  }
  abroad->isWanted = true;
  Abroad::Walk newcomer{GeoPoint()};
  EXPECT_EQ(Lay(kParis, newcomer, time), kHomeTown) << "the entrance";
  std::vector<GeoPoint> starts{kHomeTown};
  for (const GeoPoint& city : {kHelsinki, GeoPoint{41.9, 12.5}}) {
    Abroad::Walk file{kHomeTown};
    const GeoPoint start = Lay(city, file, time += kDay);
    for (const GeoPoint& other : starts) EXPECT_GT(Apart(start, other), 4000);
    starts.push_back(start);
  }
}

// For each case, the game starts again and reads the first walk once more.
TEST_F(AbroadTest, WhoChoosesAnotherStartWalksThereFromThenOn) {
  const GeoPoint other = From(kHomeTown, 0, 12'000);
  const struct {
    const char* name;
    std::int64_t time;
    std::optional<GeoPoint> start;
    GeoPoint place;
  } cases[] = {{"the first", kNow, kHomeTown, kHomeTown},
               {"the same moment again", kNow, other, kHomeTown},
               {"another start", kNow + kDay, other, other},
               {"the same once more", kNow + 2 * kDay, other, other},
               {"from then on", kNow + 3 * kDay, {}, other},
               {"of which nobody had told", kNow + kDay / 2, {}, other},
               {"the oldest of all", kNow - kDay, {}, kHomeTown},
               {"a start abroad", kNow + 4 * kDay, kParis, other}};
  for (const auto& c : cases) {
    abroad = Make();
    Abroad::Walk walk{kHomeTown, c.start};
    if (abroad->isWanted) EXPECT_LT(Apart(Lay(kHelsinki, walk, kNow), kHomeTown), .1) << c.name;
    EXPECT_LT(Apart(Lay(kHelsinki, walk, c.time), c.place), .1) << c.name;
  }
  EXPECT_EQ(Lines(), 2);
}

// The file of earlier versions lists where each day was placed. Its last line may be incomplete.
TEST_F(AbroadTest, TheEarlierFileStillCounts) {
  constexpr std::int64_t kToday = kNow / kDay;
  const GeoPoint first = From(kHomeTown, 9000, 0);
  WriteFile(folder / "laid",
            fmt::format("{} {:.7f} {:.7f} {:.7f} {:.7f}\n{} {:.7f} {:.7f} {:.7f} {:.7f}\n{} 60.1", kToday - 1,
                        kHelsinki.latitude, kHelsinki.longitude, first.latitude, first.longitude, kToday,
                        kHelsinki.latitude, kHelsinki.longitude, kHomeTown.latitude, kHomeTown.longitude,
                        kToday + 1));
  abroad = Make();
  const auto layAtNoon = [&](std::int64_t day) {
    Abroad::Walk walk{kHomeTown};
    return Lay(From(kHelsinki, 4000, 0), walk, day * kDay + kDay / 2);
  };
  EXPECT_LT(Apart(layAtNoon(kToday - 1), From(first, 4000, 0)), 1);
  EXPECT_LT(Apart(layAtNoon(kToday), From(kHomeTown, 4000, 0)), 1);
  EXPECT_LT(Apart(layAtNoon(kToday + 9), From(kHomeTown, 4000, 0)), 1);
}

}  // namespace
}  // namespace engine
