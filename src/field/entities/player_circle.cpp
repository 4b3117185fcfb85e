#include "field/entities/player_circle.h"

namespace field {

namespace {

constexpr float kShrink = -15, kFaster = .2f;  // units in a frame, and more of them with each frame
constexpr glm::vec4 kColour{.188f, .627f, .941f, 1};

}  // namespace

PlayerCircle::PlayerCircle() : GroundRing(kColour, true) {}

void PlayerCircle::SetPlayerCircleRadius(float value, bool animated) {
  if (value == m_EndRadius) return;
  m_EndRadius = value;
  m_Mode = animated ? Mode::InitialReduction : Mode::LateExpansion;
  m_Speed = animated ? kShrink : 0;
  if (!animated) m_Radius = value;
}

void PlayerCircle::SetPlayerRangePaintCircle(float circleRadius) {
  if (!enabled()) return;
  m_RangePaintRadius = circleRadius;
  m_Mode = Mode::InitialRangePaint;
  m_Speed = 1;
}

void PlayerCircle::EndPlayerRangePaintCircle() {
  if (m_Mode == Mode::InitialRangePaint) m_Mode = Mode::Initial2RangePaint;
  if (m_Mode != Mode::WaitRangePaint) return;
  m_Mode = Mode::LateRangePaint;
  m_Speed = kShrink;
}

void PlayerCircle::OnLateUpdate() {
  Advance();
  object().SetLocalScale(glm::vec3(m_Radius));
}

void PlayerCircle::Advance() {
  if (m_Mode == Mode::Fix || m_Mode == Mode::WaitRangePaint) return;
  m_Radius += m_Speed;
  const auto reach = [this](float radius, Mode next, float speed) {
    m_Radius = radius;
    m_Mode = next;
    m_Speed = speed;
  };
  switch (m_Mode) {
    case Mode::InitialReduction:
      if (m_Radius <= 1) reach(1, Mode::LateExpansion, 1);
      return;
    case Mode::LateRangePaint:
      if (m_Radius <= m_EndRadius) reach(m_EndRadius, Mode::Fix, 0);
      return;
    case Mode::LateExpansion:
      if (m_Radius >= m_EndRadius) return reach(m_EndRadius, Mode::Fix, 0);
      break;
    case Mode::InitialRangePaint:
      if (m_Radius >= m_RangePaintRadius) return reach(m_RangePaintRadius, Mode::WaitRangePaint, 0);
      break;
    case Mode::Initial2RangePaint:
      if (m_Radius >= m_RangePaintRadius) return reach(m_RangePaintRadius, Mode::LateRangePaint, kShrink);
      break;
    default:
      break;
  }
  m_Speed += kFaster;
}

}  // namespace field
