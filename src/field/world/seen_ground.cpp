#include "field/world/seen_ground.h"

#include <cmath>
#include <glm/common.hpp>
#include <limits>

#include "engine/render/camera.h"
#include "engine/render/screen.h"

namespace field {

namespace {

constexpr float kRounding = 1e-3f;  // uncovered share of the area that still counts as covered

float Cross(glm::vec2 a, glm::vec2 b) { return a.x * b.y - a.y * b.x; }

float SignedArea(std::span<const glm::vec2> corners) {
  float twice = 0;
  for (std::size_t i = 2; i < corners.size(); ++i)
    twice += Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
  return twice / 2;
}

}  // namespace

SeenGround::SeenGround(const engine::Camera& camera) {
  const glm::vec2 size = engine::Screen::size();
  const std::array<glm::vec2, 4> screen{glm::vec2(0), {size.x, 0}, size, {0, size.y}};
  for (std::size_t i = 0; i < screen.size(); ++i) {
    const auto ground = engine::GroundPoint(camera.ScreenRay(screen[i]));
    if (!ground) {
      missing_ = std::numeric_limits<float>::infinity();  // the horizon is in view, so the ground is endless
      return;
    }
    corners_[i] = {ground->x, ground->z};
    low_ = i == 0 ? corners_[i] : glm::min(low_, corners_[i]);
    high_ = i == 0 ? corners_[i] : glm::max(high_, corners_[i]);
  }
  const float area = SignedArea(corners_);
  turn_ = area < 0 ? -1 : 1;
  missing_ = std::abs(area);
  tolerated_ = missing_ * kRounding;
}

// Clips the piece at each side of the view, and subtracts the remaining area from the uncovered one.
void SeenGround::Cover(std::span<const glm::vec2> piece) {
  glm::vec2 low = piece[0], high = piece[0];
  for (const glm::vec2& corner : piece) {
    low = glm::min(low, corner);
    high = glm::max(high, corner);
  }
  if (low.x > high_.x || low.y > high_.y || high.x < low_.x || high.y < low_.y) return;
  std::array<glm::vec2, 12> rest, cut;  // each side of the view adds a corner, or two through rounding
  std::size_t count = piece.size();
  std::copy(piece.begin(), piece.end(), rest.begin());
  for (std::size_t side = 0; side < corners_.size(); ++side) {
    const glm::vec2 from = corners_[side], way = corners_[(side + 1) % corners_.size()] - from;
    const auto within = [&](glm::vec2 point) { return turn_ * Cross(way, point - from); };
    std::size_t kept = 0;
    for (std::size_t i = 0; i < count; ++i) {
      const glm::vec2 a = rest[i], b = rest[(i + 1) % count];
      const float atA = within(a), atB = within(b);
      if (atA >= 0) cut[kept++] = a;
      if ((atA >= 0) != (atB >= 0)) cut[kept++] = glm::mix(a, b, atA / (atA - atB));
    }
    rest = cut;
    count = kept;
    if (count == 0) return;
  }
  missing_ -= std::abs(SignedArea({rest.data(), count}));
}

}  // namespace field
