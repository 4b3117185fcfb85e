#pragma once

#include <array>
#include <glm/vec2.hpp>

#include "engine/geo/geo_point.h"

namespace field {

inline constexpr engine::GeoBox kCountry{{24, 122.6}, {45.75, 149}};

// Returns the size of an area's upright frame after the area was turned by `yaw` degrees.
glm::vec2 SizeTurned(const glm::vec2& size, float yaw);
// Returns the height of the ground in a picture that shows the whole country between the controls, on a map
// that is turned by `yaw` degrees.
float HeightToSeeCountry(float aspectRatio, float yaw);

// Convert between the distance of a camera that looks straight down and the size of the ground that it shows.
// `aspectRatio` is width to height. The farthest picture shows the whole country in any window with north
// up, because the field of view grows towards it.
glm::vec2 GroundSeenFrom(float distance, float aspectRatio);
float DistanceToSee(const glm::vec2& ground, float aspectRatio);
// Share of the picture, around its middle, in which no control covers a place or the face that stands there.
inline constexpr glm::vec2 kClearOfControls(.62f, .6f);
inline constexpr float kMapFieldOfView = 40;  // vertical, in degrees; wider only in the farthest views
float FieldOfViewFrom(float distance, float aspectRatio);

// A row of kZoomLevels, which lead from the whole country down to the player's feet.
struct ZoomLevelInfo {
  float distance;                // z of the viewpoint, seen from the pivot
  std::array<int, 3> tileZooms;  // zoom levels of the tiles to load; -1: none
};
inline constexpr std::array<ZoomLevelInfo, 13> kZoomLevels{{
    {-3'200'000, {5, 3, -1}},
    {-1'600'000, {5, 3, -1}},
    {-800'000, {5, 3, -1}},
    {-144'000, {7, -1, -1}},
    {-12'700, {11, -1, -1}},
    {-2'200, {13, -1, -1}},
    {-1'300, {13, -1, -1}},
    {-600, {15, -1, -1}},
    {-280, {15, -1, -1}},
    {-140, {17, 15, 13}},
    {-70, {17, 15, 13}},
    {-25, {17, 15, 13}},
    {-14, {17, 15, 13}},
}};

inline constexpr int kFarthestZoom = 1;
inline constexpr int kNearestZoom = 11;
inline constexpr int kFirstZoom = 9;
inline constexpr int kNearViewFirstZoom = 8;
inline constexpr int kNearViewLastZoom = 10;
inline constexpr int kFarViewFirstZoom = 8;
inline constexpr int kFarViewLastZoom = 6;

// Modes of the map that limit how far the player can zoom.
enum class ViewLockMode { Normal = 0, NearViewLock = 1, NoteViewLock = 2 };
struct ZoomLimits {
  int far, near;
};
ZoomLimits LimitsOf(ViewLockMode mode);
// Returns the row of kZoomLevels with which a mode begins, given the current row.
int RowOnEntering(ViewLockMode mode, int row);

// Returns the row of kZoomLevels nearest to a distance of the viewpoint.
int CalculateZoomLevelIndex(float idealAmountZ);

}  // namespace field
