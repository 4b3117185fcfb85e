#include "field/world/seen_ground.h"

#include <cmath>
#include <glm/common.hpp>
#include <limits>

#include "engine/render/camera.h"
#include "engine/render/screen.h"

namespace field {

namespace {

constexpr float kRounding = 1e-3f;  // of the area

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
      m_Missing = std::numeric_limits<float>::infinity();  // the horizon
      return;
    }
    m_Corners[i] = {ground->x, ground->z};
    m_Low = i == 0 ? m_Corners[i] : glm::min(m_Low, m_Corners[i]);
    m_High = i == 0 ? m_Corners[i] : glm::max(m_High, m_Corners[i]);
  }
  const float area = SignedArea(m_Corners);
  m_Turn = area < 0 ? -1 : 1;
  m_Missing = std::abs(area);
  m_Tolerated = m_Missing * kRounding;
}

// Cuts off what lies beyond each side of the view; the rest counts.
void SeenGround::Cover(std::span<const glm::vec2> piece) {
  glm::vec2 low = piece[0], high = piece[0];
  for (const glm::vec2& corner : piece) {
    low = glm::min(low, corner);
    high = glm::max(high, corner);
  }
  if (low.x > m_High.x || low.y > m_High.y || high.x < m_Low.x || high.y < m_Low.y) return;
  std::array<glm::vec2, 12> rest, cut;  // each side adds a corner, or by rounding two
  std::size_t count = piece.size();
  std::copy(piece.begin(), piece.end(), rest.begin());
  for (std::size_t side = 0; side < m_Corners.size(); ++side) {
    const glm::vec2 from = m_Corners[side], way = m_Corners[(side + 1) % m_Corners.size()] - from;
    const auto within = [&](glm::vec2 point) { return m_Turn * Cross(way, point - from); };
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
  m_Missing -= std::abs(SignedArea({rest.data(), count}));
}

}  // namespace field
