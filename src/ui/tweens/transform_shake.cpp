#include "ui/tweens/transform_shake.h"

#include "ui/tweens/place.h"

namespace ui {

void TransformShake::Shake() {
  if (!m_BackupPosition) m_BackupPosition = PlaceOf(object());
  m_RemainTimeSeconds = m_TimeSeconds;
  m_LastTimeSeconds = m_TimeSeconds + m_TimeInterval;  // the first step comes at once
  SetEnabled(true);
}

void TransformShake::OnUpdate() {
  m_RemainTimeSeconds -= engine::Engine::Current().clock().delta;
  if (m_RemainTimeSeconds <= 0) return SetEnabled(false);
  if (m_LastTimeSeconds - m_RemainTimeSeconds >= m_TimeInterval) Step();
}

void TransformShake::Step() {
  m_LastTimeSeconds = m_RemainTimeSeconds;
  const float left = m_RemainTimeSeconds / m_TimeSeconds, strength = left * left;
  m_Side = -m_Side;
  SetPlace(object(), *m_BackupPosition + m_Side * glm::vec3(Random(strength) * m_PositionIntenseX,
                                                            Random(strength) * m_PositionIntenseY, 0));
}

void TransformShake::OnDisable() {
  if (const auto place = std::exchange(m_BackupPosition, std::nullopt)) SetPlace(object(), *place);
}

}  // namespace ui
