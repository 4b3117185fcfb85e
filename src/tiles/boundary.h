#pragma once

#include <optional>
#include <span>

#include "engine/geo/geo_point.h"

namespace tiles {

// The box around the playing area, whose outline the master table BlockJapanBoundary lists. None for fewer
// than three corners: positions are then not held to a box.
std::optional<engine::GeoBox> BoundaryBox(std::span<const engine::GeoPoint> outline);

}  // namespace tiles
