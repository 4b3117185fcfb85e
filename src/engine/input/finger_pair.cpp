#include "engine/input/finger_pair.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/trigonometric.hpp>
#include <utility>

namespace engine {

namespace {

constexpr float kGap = 200, kLeastGap = 2;  // distance in cm: at first (room for any zoom), and the least
constexpr float kSpreadPerNotch = 0.8f;
constexpr float kSpreadSpeed = 12;   // share of the remaining distance that the fingers move per second
constexpr float kFirstSpread = .2f;  // largest share of the distance in the frame that begins the gesture
constexpr float kDegreesPerCentimetre = 20;
constexpr float kLeastTurn = 2.5f;   // degrees in one frame; the gesture recognizer ignores smaller turns
constexpr float kLiftAfter = 0.25f;  // seconds without a notch, after which the fingers lift

}  // namespace

void FingerPair::PutDown(glm::vec2 middle) {
  if (down_) return;
  middle_ = glm::round(middle);
  gap_ = kGap;
  angle_ = turn_ = 0;
  down_ = fresh_ = true;
}

void FingerPair::Spread(glm::vec2 middle, float notches) {
  if (gripped_) return;
  PutDown(middle);
  spread_ += notches * kSpreadPerNotch;
  idle_ = 0;
}

void FingerPair::Grip(glm::vec2 middle) {
  down_ = false;
  spread_ = 0;
  PutDown(middle);
  gripped_ = true;
}

void FingerPair::Turn(float pixels) { turn_ += pixels / scale_ * kDegreesPerCentimetre; }

void FingerPair::LetGo() {
  gripped_ = down_ = false;
  spread_ = 0;
}

void FingerPair::Step(float seconds) {
  if (!down_ || std::exchange(fresh_, false)) return;

  if (std::abs(turn_) >= kLeastTurn) angle_ += std::exchange(turn_, 0.f);

  float step = spread_ * std::min(gap_ == kGap ? kFirstSpread : 1.f, kSpreadSpeed * seconds);
  if (std::abs(spread_) < 0.05f) step = spread_;
  gap_ = std::max(kLeastGap, gap_ + step);
  spread_ -= step;
  idle_ = spread_ == 0 ? idle_ + seconds : 0;
  if (!gripped_ && idle_ > kLiftAfter) down_ = false;
}

std::array<glm::vec2, 2> FingerPair::positions() const {
  // The positions are rounded to a grid that floats represent exactly, so that the middle between the fingers
  // is the same in every frame.
  constexpr float kGrid = 16;
  const float angle = glm::radians(angle_);
  const glm::vec2 arm =
      glm::round(glm::vec2(std::cos(angle), std::sin(angle)) * (gap_ / 2 * scale_ * kGrid)) / kGrid;
  return {middle_ - arm, middle_ + arm};
}

}  // namespace engine
