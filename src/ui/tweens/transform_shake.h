#pragma once

#include <optional>
#include <random>

#include "engine/scene/object.h"

namespace ui {

// Shakes its object for a moment, less and less, then puts it back to where it was.
class TransformShake : public engine::Component {
 public:
  float m_PositionIntenseX = 14, m_PositionIntenseY = 0;  // largest distance to each side
  float m_TimeSeconds = .4f;                              // duration in seconds
  float m_TimeInterval = .03f;                            // seconds from one side to the other

  void Shake();  // starts over if it is already shaking

  void OnCreate() override { SetEnabled(false); }
  void OnUpdate() override;
  void OnDisable() override;

 private:
  void Step();
  float Random(float most) { return std::uniform_real_distribution(0.f, most)(random_); }

  std::optional<glm::vec3> backupPosition_;            // position before shaking
  float remainTimeSeconds_ = 0, lastTimeSeconds_ = 0;  // seconds left, now and at the last step
  float side_ = 1;
  std::minstd_rand random_;
};

}  // namespace ui
