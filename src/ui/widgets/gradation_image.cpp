#include "ui/widgets/gradation_image.h"

namespace ui {

using namespace engine;

void GradationImage::SetGradations(std::vector<Gradation> gradations) {
  gradations_ = std::move(gradations);
  SetDirty();
}

void GradationImage::OnPopulateMesh(Geometry& geometry) {
  Image::OnPopulateMesh(geometry);
  if (gradations_.empty()) return;

  const Area area = rect().area();
  float left = 0, right = 0;
  if (const Sprite* sprite = Image::sprite().get(); sprite != nullptr && type() == Type::Sliced) {
    const float scale = UnitsPerPixel(sprite->pixelsPerUnit);
    const float squeeze =
        std::min(1.f, area.width() / std::max(1e-6f, scale * (sprite->border.x + sprite->border.z)));
    left = sprite->border.x * scale * squeeze;
    right = sprite->border.z * scale * squeeze;
  }
  const auto placeOf = [&](float ratio) { return glm::mix(area.min.x + left, area.max.x - right, ratio); };

  // Each quad is cut at the stops within it, so that every piece lies between two of them.
  const std::vector<Vertex> corners = std::exchange(geometry.vertices, {});
  geometry.Clear();
  for (std::size_t i = 0; i + 3 < corners.size(); i += 4) {
    const Vertex &low = corners[i], &high = corners[i + 2];
    const auto part = [&](float x) { return (x - low.position.x) / (high.position.x - low.position.x); };
    float from = low.position.x;
    for (std::size_t stop = 0; stop <= gradations_.size() && from < high.position.x; ++stop) {
      const bool isLast = stop == gradations_.size();
      const float end =
          isLast ? high.position.x : std::min(high.position.x, placeOf(gradations_[stop].ratio));
      if (end <= from) continue;
      const Gradation& before = gradations_[stop == 0 ? 0 : stop - 1];
      const Gradation& after = gradations_[isLast ? stop - 1 : stop];
      const auto colourAt = [&](float x) {
        const float length = placeOf(after.ratio) - placeOf(before.ratio);
        const float way = length > 0 ? (x - placeOf(before.ratio)) / length : 0;
        return PackColour(glm::mix(before.color, after.color, glm::clamp(way, 0.f, 1.f)) * colour());
      };
      geometry.AddQuad({{from, low.position.y}, {end, high.position.y}},
                       {{glm::mix(low.uv.x, high.uv.x, part(from)), low.uv.y},
                        {glm::mix(low.uv.x, high.uv.x, part(end)), high.uv.y}},
                       colourAt(from), colourAt(end));
      from = end;
    }
  }
}

}  // namespace ui
