#include "field/labels/label_layout.h"

#include <gmock/gmock.h>

#include <cmath>
#include <random>

namespace App::Field::Maps {

namespace {

bool Cover(const LabelBox& a, const LabelBox& b) {
  return std::abs(a.centre.x - b.centre.x) * 2 < a.size.x + b.size.x &&
         std::abs(a.centre.y - b.centre.y) * 2 < a.size.y + b.size.y;
}

TEST(LabelLayout, NoLabelCoversAnotherAndNoneIsLeftOutWithoutNeed) {
  std::mt19937 random(7);
  std::uniform_real_distribution<float> x(0, 540), y(0, 960), width(60, 160), rank(0, 100);
  std::vector<LabelBox> boxes;
  for (int i = 0; i < 80; ++i) boxes.push_back({{x(random), y(random)}, {width(random), 34}, rank(random)});
  for (int frame = 0; frame < 30; ++frame) {
    for (LabelBox& box : boxes) box.centre *= 1.02f;  // the map grows
    Arrange(boxes);
    for (const LabelBox& a : boxes) {
      bool hasRoom = true;
      for (const LabelBox& b : boxes) {
        if (&a == &b || !b.shown) continue;
        ASSERT_FALSE(a.shown && Cover(a, b)) << "in frame " << frame;
        LabelBox wide = b;
        wide.size += 40.f;
        hasRoom = hasRoom && !Cover(a, wide);
      }
      EXPECT_TRUE(a.shown || !hasRoom);
    }
  }
}

TEST(LabelLayout, TheHigherRankStaysUnlessTheOtherOneIsThereAndNearlyAsHigh) {
  const auto shown = [](float firstRank, float otherRank, bool firstIsShown) {
    std::vector<LabelBox> boxes{{{0, 0}, {100, 34}, firstRank, firstIsShown},
                                {{50, 10}, {100, 34}, otherRank}};
    Arrange(boxes);
    EXPECT_NE(boxes[0].shown, boxes[1].shown);
    return boxes[0].shown ? 0 : 1;
  };
  EXPECT_EQ(shown(1, 2, false), 1);
  EXPECT_EQ(shown(1, 2, true), 0) << "or the map would flicker";
  EXPECT_EQ(shown(1, 50, true), 1);
}

}  // namespace

}  // namespace App::Field::Maps
