#include "tiles/boundary.h"

namespace App::Field::Maps {

std::optional<LocationBox> BoundaryBox(std::span<const Fwk::Core::Vector2d> outline) {
  using Fwk::Core::Vector2d;
  if (outline.size() < 3) return std::nullopt;
  LocationBox box{outline.front(), outline.front()};
  for (const Vector2d& corner : outline) {
    box.min = Vector2d::Min(box.min, corner);
    box.max = Vector2d::Max(box.max, corner);
  }
  return box;
}

}  // namespace App::Field::Maps
