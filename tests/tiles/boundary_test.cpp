#include "tiles/boundary.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

using namespace tiles;

TEST(BoundaryBox, HoldsTheOutlineOrIsOff) {
  const std::vector<engine::GeoPoint> outline{{30, 146}, {46, 130}, {31, 130}, {45, 150}};
  const auto box = BoundaryBox(outline);
  ASSERT_TRUE(box);
  EXPECT_EQ(box->southWest, (engine::GeoPoint{30, 130}));
  EXPECT_EQ(box->northEast, (engine::GeoPoint{46, 150}));
  EXPECT_FALSE(BoundaryBox(std::span(outline).first(2)));
  EXPECT_FALSE(BoundaryBox({}));
}

}  // namespace
