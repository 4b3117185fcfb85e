/*
 * Checks the small calculations behind the map's lines and colours, mostly with tables of cases.
 * The first tests cover geometry: which edges are drawn, how far a joint reaches, and how angles
 * are subtracted. The others cover the colour scales, first with made-up limits and then with the
 * map's real colours.
 */
#include "field/meshes/map_utilities.h"

#include <gtest/gtest.h>

#include <cmath>
#include <glm/geometric.hpp>

namespace {

using namespace field;

// The flags are 1 for the west or south border and 2 for the east or north one. In these cases, an
// edge is left out just when both its ends have the same flag other than 0 in x or in y. Touching
// two different borders isn't enough, as such an edge crosses the tile.
TEST(IsLine, LeavesOutEdgesAlongTheTileBorder) {
  const struct {
    const char* what;
    int cx, cy, nx, ny;
    glm::vec3 from, to;
    bool drawn;
  } cases[] = {
      {"inside", 0, 0, 0, 0, {0, 0, 0}, {9, 0, 9}, true},
      {"on the border by position, but not flagged", 0, 0, 0, 0, {-500, 0, 0}, {-500, 0, 9}, true},
      {"along the west border", 1, 0, 1, 0, {-500, 0, 0}, {-500, 0, 9}, false},
      {"from the west to the east border", 1, 0, 2, 0, {-500, 0, 0}, {500, 0, 9}, true},
      {"along the north border", 0, 2, 0, 2, {0, 0, 500}, {9, 0, 500}, false},
      {"from the south to the north border", 0, 1, 0, 2, {0, 0, -500}, {9, 0, 500}, true},
      {"from the south to the north border, along the east one",
       2,
       1,
       2,
       2,
       {500, 0, -500},
       {500, 0, 500},
       false},
      {"from a corner down the west border", 1, 2, 1, 0, {-500, 0, 500}, {-500, 0, 0}, false},
      {"from a corner to the inside", 1, 2, 0, 0, {-500, 0, 500}, {0, 0, 0}, true},
      {"from the west to the north border", 1, 0, 0, 2, {-500, 0, 0}, {0, 0, 500}, true},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(field::MapUtilities::IsLine(c.cx, c.cy, c.nx, c.ny, c.from, c.to, 1000), c.drawn) << c.what;
    // Swapping the two ends must not change the answer.
    EXPECT_EQ(field::MapUtilities::IsLine(c.nx, c.ny, c.cx, c.cy, c.to, c.from, 1000), c.drawn)
        << c.what << ", back";
  }
}

// A joint needs width / cos(turn / 2) to keep the line's width. For a width of 3, that is 4.24 at
// 90° and 5.91 at 119°. At 150° it would be 11.6, but is held at 6. A full turn back gives no
// offset at all.
TEST(CalcJointOffset, KeepsTheWidthUpToTwiceOfIt) {
  const struct {
    float turn, length;
  } cases[] = {
      {0, 3}, {90, 3 * std::sqrt(2.f)}, {119, 3 / std::cos(59.5f * float(M_PI) / 180)}, {150, 6}, {180, 0}};
  for (const auto& c : cases) {
    const float angle = c.turn * float(M_PI) / 180;
    const glm::vec3 offset =
        field::MapUtilities::CalcJointOffset({0, 0, 1}, {-std::sin(angle), 0, std::cos(angle)}, 3);
    EXPECT_NEAR(glm::length(offset), c.length, 1e-3) << c.turn;
    if (c.length > 0) {
      // The offset points halfway between the two given vectors. One of length 0 has no direction
      // to check.
      EXPECT_NEAR(std::atan2(-offset.x, offset.z), angle / 2, 1e-4) << c.turn;
    }
  }
}

// The angles go in as radians and the difference comes out in degrees. From 162° to -162° is 36°
// across the half turn, not -324°. Opposite directions give 180 both ways, never -180.
TEST(DeltaAngleRad, TakesTheShorterWay) {
  const float pi = float(M_PI);
  EXPECT_FLOAT_EQ(field::MapUtilities::DeltaAngleRad(0, pi), 180);
  EXPECT_FLOAT_EQ(field::MapUtilities::DeltaAngleRad(pi, 0), 180);
  EXPECT_NEAR(field::MapUtilities::DeltaAngleRad(pi * .9f, -pi * .9f), 36, 1e-3);
  EXPECT_NEAR(field::MapUtilities::DeltaAngleRad(-pi * .9f, pi * .9f), -36, 1e-3);
}

// At .65, the ratio is halfway from .3 to 1, hence the even mix of red and blue. Where two colours
// share a limit, the first one holds at the limit itself. Grey is the answer when no pair of
// limits encloses the ratio.
TEST(CalcAreaColor, BlendsBetweenTheLimits) {
  const glm::vec4 white(1), red(1, 0, 0, 1), blue(0, 0, 1, 1), invalid(.1f), grey(.5f, .5f, .5f, 1);
  const MapColorSetting scale{{{0, white}, {.3f, red}, {1, blue}}, {}, invalid};
  const MapColorSetting jump{{{0, white}, {.5f, white}, {.5f, red}, {.8f, red}}, {}, invalid};
  const MapColorSetting single{{{0, red}}, {}, invalid};
  const struct {
    const char* what;
    const MapColorSetting& setting;
    float ratio;
    bool valid;
    glm::vec4 colour;
  } cases[] = {
      {"nothing", scale, 0, true, white},
      {"on a limit", scale, .3f, true, red},
      {"between", scale, .65f, true, (red + blue) / 2.f},
      {"all", scale, 1, true, blue},
      {"unknown", scale, 1, false, invalid},
      {"at a jump", jump, .5f, true, white},
      {"after a jump", jump, .51f, true, red},
      {"above the last limit", jump, .9f, true, grey},
      {"one area is no scale", single, 0, true, grey},
  };
  for (const auto& c : cases) {
    const glm::vec4 colour = field::MapUtilities::CalcAreaColor(c.setting, c.ratio, c.valid);
    EXPECT_LT(glm::length(colour - c.colour), 1e-3f) << c.what;
  }
}

// Players who can't tell the hues apart still see the painted share of a region: it darkens by day, and
// brightens by night.
TEST(MapColours, EveryPercentIsSeen) {
  for (const MapColours& colours : {MapColours(kSectionColors), kTownColors, kRegionColors, kPartColours}) {
    // The weights follow the eye, which sees green as brightest and blue as darkest. Alpha has
    // weight 0.
    const auto lightness = [](const MapColorSetting& setting, int percent) {
      return glm::dot(MapUtilities::CalcAreaColor(setting, percent / 100.f, true), {.3f, .59f, .11f, 0});
    };
    // Each percent is compared with the one before, so a scale with even one flat step fails.
    for (int percent = 1; percent <= 100; ++percent) {
      EXPECT_LT(lightness(colours.day, percent), lightness(colours.day, percent - 1)) << percent;
      EXPECT_GT(lightness(colours.night, percent), lightness(colours.night, percent - 1)) << percent;
    }
  }
}

}  // namespace
