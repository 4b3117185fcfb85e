#include "tiles/boundary.h"

namespace tiles {

std::optional<engine::GeoBox> BoundaryBox(std::span<const engine::GeoPoint> outline) {
  if (outline.size() < 3) return std::nullopt;
  engine::GeoBox box{outline.front(), outline.front()};
  for (const engine::GeoPoint& corner : outline) box.Include(corner);
  return box;
}

}  // namespace tiles
