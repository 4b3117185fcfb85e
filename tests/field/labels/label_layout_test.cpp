#include "field/labels/label_layout.h"

#include <gmock/gmock.h>

#include <cmath>
#include <random>

namespace field {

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
    for (LabelBox& box : boxes) box.centre *= 1.02f;  // the map is zoomed in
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

TEST(LabelLayout, AnotherPlaceWithinReachIsBetterThanNone) {
  const auto place = [](glm::vec2 reach) {
    std::vector<LabelBox> boxes{{{0, 0}, {100, 34}, 2}, {{50, 10}, {100, 34}, 1}};
    boxes[1].reach = reach;
    Arrange(boxes);
    EXPECT_FALSE(boxes[1].shown && Cover(boxes[0], boxes[1]));
    return boxes[1].shown ? boxes[1].centre - glm::vec2(50, 10) : glm::vec2(0);
  };
  EXPECT_EQ(place({20, 20}), glm::vec2(0));
  EXPECT_GT(place({100, 50}).y, 20) << "the nearest";
  EXPECT_GT(place({100, 20}).x, 50);
}

TEST(LabelLayout, TheOtherPlaceServesWhereTheOwnOneIsTaken) {
  const auto place = [](float taken) {
    std::vector<LabelBox> boxes{{{50, 0}, {100, 20}}};
    boxes[0].other = {-50, 0};
    Arrange(boxes, std::vector<LabelBox>{{{taken, 0}, {40, 40}}});
    return boxes[0].shown ? boxes[0].centre.x : 0;
  };
  EXPECT_EQ(place(300), 50);
  EXPECT_EQ(place(60), -50);
  EXPECT_EQ(place(0), 0) << "both are taken";
}

// Over the place of another label, a name would seem to belong to that place, even if nothing is written
// there.
TEST(LabelLayout, ALabelMovesAsideFromItsPlaceAndCoversNoOther) {
  const std::vector<LabelBox> head{{{0, 0}, {50, 50}}};
  const auto aside = [&](const std::vector<glm::vec2>& neighbours) {
    std::vector<LabelBox> boxes{{.centre = {40, 0}, .size = {70, 20}, .rank = 1}};
    boxes[0].place = {0, 0};
    boxes[0].reach = {90, 50};
    for (const glm::vec2& place : neighbours)
      boxes.push_back({.centre = place + glm::vec2(500, 0), .place = place});
    Arrange(boxes, head);
    return boxes[0].shown ? boxes[0].centre : glm::vec2(0);
  };
  const glm::vec2 free = aside({});
  EXPECT_EQ(free.x, 0);
  EXPECT_NEAR(std::abs(free.y), 49, 1);
  EXPECT_NEAR(aside({free}).y, -free.y, .1f);
  const glm::vec2 beside = aside({free, -free});
  EXPECT_NEAR(std::abs(beside.x), 74, 1);
}

TEST(LabelLayout, WhatIsTakenStaysFree) {
  std::vector<LabelBox> boxes{{{0, 0}, {100, 34}, 99, true}, {{0, 60}, {100, 34}}};
  Arrange(boxes, std::vector<LabelBox>{{{80, 10}, {80, 34}}});
  EXPECT_FALSE(boxes[0].shown);
  EXPECT_TRUE(boxes[1].shown);
}

TEST(LabelLayout, ALabelIsWholeAsLongAsItsPlaceIsInSight) {
  constexpr glm::vec2 kPicture(540, 960);
  for (const glm::vec2 at : {glm::vec2(0, 500), {540, 960}, {1, 959}, {300, 0}, {270, 500}}) {
    LabelBox label{at, {160, 34}};
    StayWithin(label, kPicture);
    EXPECT_TRUE(IsWhole(label, kPicture)) << at.x << ", " << at.y;
    EXPECT_EQ(label.centre == at, at == glm::vec2(270, 500));
  }
  LabelBox gone{{-80, 500}, {160, 34}};
  StayWithin(gone, kPicture);
  EXPECT_FALSE(IsWhole(gone, kPicture));
}

TEST(LabelLayout, ALabelStepsAsideByTheShorterWay) {
  const LabelBox player{{200, 300}, {50, 50}};
  for (const float y : {270.f, 299.f, 301.f, 330.f}) {
    LabelBox label{{190, y}, {120, 34}};
    StepAside(label, player);
    EXPECT_FALSE(Cover(label, player)) << y;
    EXPECT_EQ(label.centre.y > 300, y > 300);
    EXPECT_LT(std::abs(label.centre.y - 300), 60) << "no farther than it must";
    std::vector<LabelBox> labels{label};
    Arrange(labels, std::vector{player});
    EXPECT_TRUE(labels[0].shown);
  }
  LabelBox beside{{320, 300}, {120, 34}};
  StepAside(beside, player);
  EXPECT_EQ(beside.centre.y, 300);
}

TEST(LabelLayout, ALabelStaysBesideTheControlsAsLongAsItsMiddleIsInSight) {
  const LabelBox button{{490, 700}, {60, 60}};
  for (const float x : {300.f, 420.f, 459.f, 461.f}) {
    std::vector<LabelBox> labels{{{x, 710}, {120, 34}}};
    StayBeside(labels[0], button);
    Arrange(labels, std::vector{button});
    EXPECT_EQ(labels[0].shown, x < 460) << x;
    EXPECT_LE(std::abs(labels[0].centre.x - x), 75) << x;
  }
}

}  // namespace

}  // namespace field
