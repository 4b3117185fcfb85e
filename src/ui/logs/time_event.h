#pragma once

#include "ui/tweens/tween_animation.h"

namespace ui {

// Slides a panel in and, a while after the last report, out again.
//   Open ── next frame ──▶ Wait ── WaitTime ──▶ Close ── CloseTime ──▶ ended
class TimeEvent {
 public:
  static constexpr float WaitTime = 3.2f, CloseTime = 3.4f;  // seconds since the last report

  explicit TimeEvent(TweenAnimation& tweener) : m_Tweener(tweener) {}

  void ResetTime() { m_ElapsedTime = 0; }
  // True once it has ended.
  bool Update(float deltaTime) {
    if (m_State == State::Open) {
      m_Tweener->Begin(false);
      m_State = State::Wait;
      return false;
    }
    m_ElapsedTime += deltaTime;
    if (m_State == State::Close) return m_ElapsedTime >= CloseTime;
    if (m_ElapsedTime >= WaitTime) {
      m_Tweener->Begin(true);
      m_State = State::Close;
    }
    return false;
  }

 private:
  enum class State { Open, Wait, Close };

  engine::Ref<TweenAnimation> m_Tweener;
  State m_State = State::Open;
  float m_ElapsedTime = 0;
};

}  // namespace ui
