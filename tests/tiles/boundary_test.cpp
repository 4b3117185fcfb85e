#include "tiles/boundary.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

using namespace App::Field::Maps;

TEST(BoundaryBox, HoldsTheOutlineOrIsOff) {
  const std::vector<Fwk::Core::Vector2d> outline{{30, 146}, {46, 130}, {31, 130}, {45, 150}};
  const auto box = BoundaryBox(outline);
  ASSERT_TRUE(box);
  EXPECT_EQ(box->min.x, 30);
  EXPECT_EQ(box->min.y, 130);
  EXPECT_EQ(box->max.x, 46);
  EXPECT_EQ(box->max.y, 150);
  EXPECT_FALSE(BoundaryBox(std::span(outline).first(2)));
  EXPECT_FALSE(BoundaryBox({}));
}

}  // namespace
