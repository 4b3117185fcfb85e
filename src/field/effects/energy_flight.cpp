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
    : position_(position), velocity_(0, Between(1, 2, random), 0), time_(Between(.5f, 1, random)) {}

void EnergyFlight::Advance(float delta, const vec3& target, std::minstd_rand& random) {
  const bool isOver = time_ < 0;
  time_ -= delta;
  switch (phase_) {
    case Phase::Free:
      position_ += velocity_;
      velocity_ *= .98f;
      velocity_.y -= .1f;
      if (position_.y < 1) {
        velocity_ = {velocity_.x / 2, std::abs(velocity_.y) / 4, velocity_.z / 2};
        position_.y = 1;
      }
      if (time_ < 0) {
        const float lean = Between(0, glm::half_pi<float>(), random),
                    around = Between(-glm::pi<float>(), glm::pi<float>(), random);
        velocity_ =
            vec3(std::sin(lean) * std::sin(around), 4 * std::cos(lean), std::sin(lean) * std::cos(around)) *
            Between(30, 50, random);
        time_ = Between(0, .5f, random);
        phase_ = Phase::Upper;
      }
      return;
    case Phase::Upper:
      position_ += velocity_ * delta;
      if (time_ < 0) {
        time_ = kTimeMoveToPlayer;
        phase_ = Phase::MoveToPlayer;
      }
      return;
    case Phase::MoveToPlayer:
      position_ += velocity_ * delta;
      position_ = target + (position_ - target) * std::clamp(time_ / kTimeMoveToPlayer, 0.f, 1.f);
      if (isOver) phase_ = Phase::Arrived;
      return;
    case Phase::Arrived:
      position_ = target;
  }
}

}  // namespace field
