#pragma once

#include <optional>
#include <span>

#include "framework/maths/vector2d.h"

namespace App::Field::Maps {

struct LocationBox {
  Fwk::Core::Vector2d min, max;
};

// The box around the playing area, whose outline the master table BlockJapanBoundary lists. None for fewer
// than three corners: positions are then not held to a box.
std::optional<LocationBox> BoundaryBox(std::span<const Fwk::Core::Vector2d> outline);

}  // namespace App::Field::Maps
