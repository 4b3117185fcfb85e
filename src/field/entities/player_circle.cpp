#include "field/entities/player_circle.h"

namespace App::Field::Maps {

namespace {

constexpr float kShrink = -15, kFaster = .2f;  // units in a frame, and more of them with each frame
constexpr std::uint32_t kColour = 0xf0a030;    // 0xBBGGRR

}  // namespace

PlayerCircle::PlayerCircle() : GroundRing(kColour) {}

void PlayerCircle::ClearPlayerCircleRadius() {
  m_Mode = Mode::Fix;
  m_Radius = m_EndRadius = m_Speed = 0;
}

void PlayerCircle::SetPlayerCircleRadius(float value, bool animated) {
  if (value == m_EndRadius) return;
  m_EndRadius = value;
  m_Mode = animated ? Mode::InitialReduction : Mode::LateExpansion;
  m_Speed = animated ? kShrink : 0;
  if (!animated) m_Radius = value;
}

void PlayerCircle::SetPlayerWowCircle(float circleRadius) {
  if (!enabled()) return;
  m_WowRadius = circleRadius;
  m_Mode = Mode::InitialWow;
  m_Speed = 1;
}

void PlayerCircle::EndPlayerWowCircle() {
  if (m_Mode == Mode::InitialWow) m_Mode = Mode::Initial2Wow;
  if (m_Mode != Mode::WaitWow) return;
  m_Mode = Mode::LateWow;
  m_Speed = kShrink;
}

void PlayerCircle::OnLateUpdate() {
  Advance();
  object().SetLocalScale(glm::vec3(m_Radius));
}

void PlayerCircle::Advance() {
  if (m_Mode == Mode::Fix || m_Mode == Mode::WaitWow) return;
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
    case Mode::LateWow:
      if (m_Radius <= m_EndRadius) reach(m_EndRadius, Mode::Fix, 0);
      return;
    case Mode::LateExpansion:
      if (m_Radius >= m_EndRadius) return reach(m_EndRadius, Mode::Fix, 0);
      break;
    case Mode::InitialWow:
      if (m_Radius >= m_WowRadius) return reach(m_WowRadius, Mode::WaitWow, 0);
      break;
    case Mode::Initial2Wow:
      if (m_Radius >= m_WowRadius) return reach(m_WowRadius, Mode::LateWow, kShrink);
      break;
    default:
      break;
  }
  m_Speed += kFaster;
}

}  // namespace App::Field::Maps
