#include "server/town/coast.h"

#include <gmock/gmock.h>

#include "server/town/town.h"

namespace town {

namespace {

TEST(Coast, PeopleLiveOnLand) {
  const struct {
    const char* where;
    Place place;
    bool land;
  } cases[] = {
      {"where the game begins", {34.596, 133.7716}, true},
      {"where players from abroad are put", {35.552172, 139.774492}, true},
      {"the capital", {35.681, 139.767}, true},
      {"the northern island", {43.06, 141.35}, true},
      {"the southern one", {32.8, 130.71}, true},
      {"the northernmost island", {45.35, 141.04}, true},
      {"the westernmost one", {24.47, 123.0}, true},
      {"one far out in the ocean", {27.09, 142.19}, true},
      {"the easternmost town", {43.33, 145.58}, true},
      {"the sea between the main islands and the south", {29.3, 131.5}, false},
      {"the ocean", {36, 148}, false},
  };
  Town town;
  for (const auto& [where, place, land] : cases) {
    EXPECT_EQ(Inland(FromPlace(place)) > 0, land) << where;
    EXPECT_EQ(!town.BlocksTouched(place, 200).empty(), land) << where;
  }
}

// Every layer is made from other pieces of the ground.
TEST(Coast, IsTheSameOnEveryLayer) {
  Town town;
  const auto covered = [&](int zoom, int x, int y) {
    double area = 0;
    const auto tile = town.Tile(zoom, x, y);
    for (const auto& block : tile->blocks()) {
      for (const auto& polygon : block.polygons()) {
        Ring ring;
        for (int i = 0; i + 1 < polygon.vertices_size(); ++i)
          ring.push_back({polygon.vertices(i).x(), polygon.vertices(i).y()});
        area += AreaOf(ring);
      }
    }
    return area / std::ldexp(1.0, 2 * (16 - zoom));
  };
  // A tile of 128 kilometres on the southern coast, and the sixteen of the next finer layer in it.
  const double prefectures = covered(8, 222, 102);
  double municipalities = 0;
  for (int x = 0; x < 4; ++x) {
    for (int y = 0; y < 4; ++y) municipalities += covered(10, 222 * 4 + x, 102 * 4 + y) / 16;
  }
  EXPECT_GT(prefectures, .1);
  EXPECT_LT(prefectures, .9);
  EXPECT_NEAR(prefectures, municipalities, .02);
}

}  // namespace

}  // namespace town
