#pragma once

#include "ui/tweens/tween_animation.h"

namespace ui {

// Slides a panel in and, a while after the last report, out again.
//   Open ── next frame ──▶ Wait ── kWaitTime ──▶ Close ── kCloseTime ──▶ ended
class TimeEvent {
 public:
  static constexpr float kWaitTime = 3.2f, kCloseTime = 3.4f;  // seconds since the last report

  explicit TimeEvent(TweenAnimation& tweener) : tweener_(tweener) {}

  void ResetTime() { elapsedTime_ = 0; }
  // Returns true once the panel has slid out.
  bool Update(float deltaTime) {
    if (state_ == State::Open) {
      tweener_->Begin(false);
      state_ = State::Wait;
      return false;
    }
    elapsedTime_ += deltaTime;
    if (state_ == State::Close) return elapsedTime_ >= kCloseTime;
    if (elapsedTime_ >= kWaitTime) {
      tweener_->Begin(true);
      state_ = State::Close;
    }
    return false;
  }

 private:
  enum class State { Open, Wait, Close };

  engine::Ref<TweenAnimation> tweener_;
  State state_ = State::Open;
  float elapsedTime_ = 0;
};

}  // namespace ui
