#include "tiles/boundary.h"

#include <gtest/gtest.h>

namespace {

using namespace tiles;
using engine::GeoPoint;

TEST(Boundary, HasABoxOrIsNowhere) {
  const Boundary boundary({{30, 146}, {46, 130}, {31, 130}, {45, 150}});
  ASSERT_TRUE(boundary.box());
  EXPECT_EQ(boundary.box()->southWest, (GeoPoint{30, 130}));
  EXPECT_EQ(boundary.box()->northEast, (GeoPoint{46, 150}));
  const Boundary line({{30, 146}, {46, 130}});
  EXPECT_FALSE(line.box());
  EXPECT_FALSE(line.Contains({38, 138}));
  EXPECT_FALSE(line.Random());
}

// The sea between two islands stays sea, even on the line that joins them in the list of corners.
TEST(Boundary, LinesBetweenIslandsEncloseNothing) {
  const Boundary islands({{0, 0}, {0, 2}, {2, 2}, {2, 0}, {0, 0}, {5, 5}, {5, 7}, {7, 7}, {7, 5}, {5, 5}});
  const std::pair<GeoPoint, bool> cases[] = {{{1, 1}, true},    {{6, 6}, true},  {{3.5, 3.5}, false},
                                             {{3.5, 3}, false}, {{1, 3}, false}, {{1, -1}, false}};
  for (const auto& [place, isInside] : cases)
    EXPECT_EQ(islands.Contains(place), isInside) << place.latitude << ", " << place.longitude;
}

}  // namespace
