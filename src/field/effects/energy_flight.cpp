#include "field/effects/energy_flight.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

namespace field {

using glm::vec3;

namespace {

constexpr float kTimeMoveToPlayer = 1.2f;  // seconds

float Between(float from, float to, std::minstd_rand& random) {
  return std::uniform_real_distribution(from, to)(random);
}

}  // namespace

EnergyFlight::EnergyFlight(const vec3& position, std::minstd_rand& random)
    : m_Position(position), m_Velocity(0, Between(1, 2, random), 0), m_Time(Between(.5f, 1, random)) {}

void EnergyFlight::Advance(float delta, const vec3& target, std::minstd_rand& random) {
  const bool isOver = m_Time < 0;
  m_Time -= delta;
  switch (m_Phase) {
    case Phase::Free:
      m_Position += m_Velocity;
      m_Velocity *= .98f;
      m_Velocity.y -= .1f;
      if (m_Position.y < 1) {
        m_Velocity = {m_Velocity.x / 2, std::abs(m_Velocity.y) / 4, m_Velocity.z / 2};
        m_Position.y = 1;
      }
      if (m_Time < 0) {
        const float lean = Between(0, glm::half_pi<float>(), random),
                    around = Between(-glm::pi<float>(), glm::pi<float>(), random);
        m_Velocity =
            vec3(std::sin(lean) * std::sin(around), 4 * std::cos(lean), std::sin(lean) * std::cos(around)) *
            Between(30, 50, random);
        m_Time = Between(0, .5f, random);
        m_Phase = Phase::Upper;
      }
      return;
    case Phase::Upper:
      m_Position += m_Velocity * delta;
      if (m_Time < 0) {
        m_Time = kTimeMoveToPlayer;
        m_Phase = Phase::MoveToPlayer;
      }
      return;
    case Phase::MoveToPlayer:
      m_Position += m_Velocity * delta;
      m_Position = target + (m_Position - target) * std::clamp(m_Time / kTimeMoveToPlayer, 0.f, 1.f);
      if (isOver) m_Phase = Phase::Arrived;
      return;
    case Phase::Arrived:
      m_Position = target;
  }
}

}  // namespace field
