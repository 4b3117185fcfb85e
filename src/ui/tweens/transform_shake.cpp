/*
 * Throws an object to alternating sides of its resting place with falling strength; disabling it,
 * at the end or from outside, puts it back.
 */
#include "ui/tweens/transform_shake.h"

#include "ui/tweens/place.h"

namespace ui {

void TransformShake::Shake() {
  // During a shake the object is off its place, so the older backup is kept.
  if (!backupPosition_) backupPosition_ = PlaceOf(object());
  remainTimeSeconds_ = m_TimeSeconds;
  lastTimeSeconds_ = m_TimeSeconds + m_TimeInterval;  // so that the next update already moves the object
  SetEnabled(true);
}

void TransformShake::OnUpdate() {
  remainTimeSeconds_ -= engine::Engine::Current().clock().delta;
  if (remainTimeSeconds_ <= 0) return SetEnabled(false);
  if (lastTimeSeconds_ - remainTimeSeconds_ >= m_TimeInterval) Step();
}

void TransformShake::Step() {
  lastTimeSeconds_ = remainTimeSeconds_;
  // Squared, so with half of the time left the strength is a quarter.
  const float left = remainTimeSeconds_ / m_TimeSeconds, strength = left * left;
  side_ = -side_;
  SetPlace(object(), *backupPosition_ + side_ * glm::vec3(Random(strength) * m_PositionIntenseX,
                                                          Random(strength) * m_PositionIntenseY, 0));
}

void TransformShake::OnDisable() {
  // Emptied so that the next Shake records the place anew.
  if (const auto place = std::exchange(backupPosition_, std::nullopt)) SetPlace(object(), *place);
}

}  // namespace ui
