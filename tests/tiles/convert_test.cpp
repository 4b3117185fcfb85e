#include "tiles/convert.h"

#include <gtest/gtest.h>

#include "tiles/constants.h"

namespace {

using namespace tiles;
using engine::GeoPoint;

constexpr GeoPoint kCentre{38.313144, 137.331477};

void ExpectNear(const glm::vec3& a, const glm::vec3& b, float tolerance) {
  EXPECT_NEAR(a.x, b.x, tolerance);
  EXPECT_NEAR(a.y, b.y, tolerance);
  EXPECT_NEAR(a.z, b.z, tolerance);
}

void ExpectNear(const GeoPoint& a, const GeoPoint& b, double tolerance) {
  EXPECT_NEAR(a.latitude, b.latitude, tolerance);
  EXPECT_NEAR(a.longitude, b.longitude, tolerance);
}

TEST(Convert, PlacesLocationsEastAndNorthOfTheCentre) {
  ExpectNear(Convert::CalculateWorldPosition(kCentre, kCentre), {0, 0, 0}, 0);
  ExpectNear(Convert::CalculateWorldPosition(kCentre, {kCentre.latitude, kCentre.longitude + 360 / 65536.}),
             {500, 0, 0}, 1e-3f);
  ExpectNear(Convert::CalculateWorldPosition(kCentre, {kCentre.latitude + .001, kCentre.longitude}),
             {0, 0, 116.007f}, 1e-3f);
}

TEST(Convert, FindsTheWayBack) {
  constexpr GeoPoint there{38.32, 137.30};
  const glm::vec3 position = Convert::CalculateWorldPosition(kCentre, there);
  ExpectNear(Convert::WorldPositionToLocation(kCentre, position), there, 1e-7);
  ExpectNear(Convert::WorldPositionToLocation(kCentre, glm::vec2(position.x, position.z)), there, 1e-7);
  ExpectNear(Convert::PixelCoord2Location(Convert::Location2PixelCoord(there, 17), 17), there, 1e-11);
}

TEST(Convert, FindsTilesAndPixels) {
  const struct {
    glm::ivec3 tile;
    glm::ivec2 inner;
  } cases[] = {
      {{28884, 12603, 15}, {55, 78}}, {{57768, 25206, 16}, {110, 157}}, {{115536, 50413, 17}, {221, 59}}};
  for (const auto& c : cases) {
    EXPECT_EQ(TileAt(kCentre, c.tile.z), c.tile);
    EXPECT_EQ(Convert::PixelCoord2TileInnerCoord(Convert::Location2PixelCoord(kCentre, c.tile.z)), c.inner);
  }
  // The corner of a tile is also the end of the previous one.
  const GeoPoint corner = Convert::TileCoord2Location({28884, 12603, 15});
  EXPECT_EQ(TileAt({corner.latitude - 1e-9, corner.longitude + 1e-9}, 15), glm::ivec3(28884, 12603, 15));
  EXPECT_EQ(TileAt({corner.latitude + 1e-9, corner.longitude - 1e-9}, 15), glm::ivec3(28883, 12602, 15));
}

TEST(Convert, HoldsTheAbsoluteMapToItsLimits) {
  EXPECT_NEAR(Convert::Location2WorldCoord({90, 0}).y, 0, 1e-9);
  EXPECT_NEAR(Convert::Location2WorldCoord({-90, 180}).y, 256, 1e-9);
  EXPECT_NEAR(Convert::Location2WorldCoord({-90, 180}).x, 256, 1e-9);
  EXPECT_LE(Convert::WorldCoord2Location({0, -300}).latitude, 90);
  EXPECT_EQ(Convert::PixelCoord2TileInnerCoord({-300, 300}), glm::ivec2(-44, 44));
}

TEST(Convert, NamesAndWrapsTiles) {
  EXPECT_EQ(CalcTile(15, -1, 32768), glm::ivec3(32767, 0, 15));
  EXPECT_EQ(CalcTileID({28884, 12603, 15}), "15-28884-12603");
}

}  // namespace
