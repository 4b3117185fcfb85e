/*
 * Drives a tween with two clocks: one for the current motion, which gives the rate through the
 * curve, and one for the whole time, which decides the end. Begin prepares or rewinds both and
 * shows the first value. OnUpdate waits for the delay, advances them and passes the rate to
 * OnRate.
 */
#include "ui/tweens/tween_animation.h"

namespace ui {

void TweenAnimation::Initialize() {
  isInitialized_ = true;
  SetEnabled(m_BeginsByItself);
  if (!m_IsRepeat) m_OneMotionTime = m_AnimationTime;
  // The clock covers one way of a round trip: for a motion of 1 second its length is .5, and at
  // .75 the folded rate is .5, on the way back.
  motionClock_.SetUp(motionLength(), isRoundTrip(), !m_IsReverse);
  wholeClock_.SetUp(m_AnimationTime, false, !m_IsReverse);
  isDelayOver_ = m_DelayTime == 0;
  OnInitialize();
}

void TweenAnimation::Rewind() {
  elapsedDelayTime_ = 0;
  isDelayOver_ = m_DelayTime == 0;
  for (TimeCount* clock : {&motionClock_, &wholeClock_}) {
    // The direction must be set first, because Reset starts a reversed clock at its full length.
    clock->CountUp(!m_IsReverse);
    clock->Reset();
  }
}

float TweenAnimation::RateNow() const {
  return m_AnimationCurve(isRoundTrip() ? motionClock_.GetPingPongTimeRate() : motionClock_.GetTimeRate());
}

void TweenAnimation::OnStart() {
  // Begin may have run before OnStart, and must not be repeated here.
  if (isInitialized_) return;
  Initialize();
  if (m_BeginsByItself) {
    Begin();
  } else if (m_ShowsStart) {
    OnRate(RateNow());
  }
}

void TweenAnimation::Begin() {
  if (isInitialized_) {
    Rewind();
    OnBeginInitialize();
  } else {
    Initialize();
  }
  begun_ = true;
  OnRate(RateNow());
  SetEnabled(true);
  onBegin.Raise();
}

void TweenAnimation::Begin(bool isReverse) {
  m_IsReverse = isReverse;
  Begin();
}

void TweenAnimation::Halt() {
  if (!isInitialized_) Initialize();
  SetEnabled(false);
  Rewind();
}

void TweenAnimation::Skip() {
  Halt();
  OnRate(1);
}

void TweenAnimation::Stop() {
  Halt();
  OnRate(RateNow());
}

void TweenAnimation::OnceFinished(std::function<void()> action) {
  onFinish.Add([this, action = std::move(action)] {
    // Removed first, otherwise this would also remove listeners that the action adds.
    onFinish.RemoveAll();
    if (action) action();
  });
}

void TweenAnimation::SetAnimationTime(float animationTime, float oneMotionTime) {
  m_AnimationTime = animationTime;
  m_OneMotionTime = m_IsRepeat ? oneMotionTime : animationTime;
  if (!isInitialized_) return;
  wholeClock_.SetLimitTime(m_AnimationTime);
  motionClock_.SetLimitTime(motionLength());
}

void TweenAnimation::SetTarget(engine::Object* target) {
  target_ = target;
  OnTargetChanged();
}

void TweenAnimation::OnUpdate() {
  const engine::Clock& clock = engine::Engine::Current().clock();
  const float delta = m_UseUnscaledTime ? clock.unscaledDelta : clock.delta;
  if (!isDelayOver_) {
    elapsedDelayTime_ += delta;
    if (elapsedDelayTime_ < m_DelayTime) return;
    isDelayOver_ = true;
  }
  wholeClock_.Update(delta);
  motionClock_.Update(delta);
  float rate = RateNow();
  // Resets after the rate was read, so that the end of the motion is still shown.
  if (!isRoundTrip() && m_IsRepeat && motionClock_.hasEnded) motionClock_.Reset();

  if (wholeClock_.hasEnded && !(m_IsRepeat && m_IsEndless)) {
    // Ends a round trip with the value at its exact end, however long the last frame was.
    if (isRoundTrip()) {
      rate = m_AnimationCurve(motionClock_.GetPingPongTimeRate(wholeClock_.GetElapsedTime()));
    }
    // Cleared before the event, so that a Begin called by a listener can be noticed. The old rate
    // must not overwrite its first value.
    begun_ = false;
    onFinish.Raise();
    if (begun_) return;  // a listener has started the tween again
    SetEnabled(false);
  }
  OnRate(rate);
}

}  // namespace ui
