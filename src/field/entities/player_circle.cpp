#include "field/entities/player_circle.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

namespace App::Field::Maps {

namespace {

constexpr float kShrink = -15, kFaster = .2f;  // units in a frame, and more of them with each frame
constexpr int kQueue = 2600;                   // over the ground, behind what stands in front
constexpr int kSides = 72;

// One unit wide: a faint disc that grows denser outwards, and a clear rim.
std::shared_ptr<const engine::Mesh> Ring() {
  static const std::shared_ptr<const engine::Mesh> ring = [] {
    constexpr struct {
      float radius;
      std::uint32_t colour;  // 0xAABBGGRR
    } kRings[] = {{0, 0x0cf0a030},     {.7f, 0x18f0a030},   {.95f, 0x48f0a030}, {.95f, 0xffffffff},
                  {.975f, 0xffffffff}, {.975f, 0xd0f0a030}, {1, 0xd0f0a030}};
    auto mesh = std::make_shared<engine::Mesh>();
    for (const auto& [radius, colour] : kRings) {
      for (int i = 0; i <= kSides; ++i) {
        const float angle = i * glm::two_pi<float>() / kSides;
        mesh->positions.emplace_back(std::sin(angle) * radius, 0, std::cos(angle) * radius);
        mesh->colours.push_back(colour);
      }
    }
    constexpr std::uint32_t row = kSides + 1;
    for (std::uint32_t inner = 0; inner + row < mesh->positions.size(); ++inner) {
      if (inner % row == kSides) continue;
      const std::uint32_t outer = inner + row;
      for (const std::uint32_t corner : {inner, outer, outer + 1, inner, outer + 1, inner + 1})
        mesh->indices.push_back(corner);
    }
    mesh->RecomputeBounds();
    return mesh;
  }();
  return ring;
}

}  // namespace

PlayerCircle::PlayerCircle() {
  mesh = Ring();
  auto material = std::make_shared<engine::Material>();
  material->queue = kQueue;
  materials = {std::move(material)};
}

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
