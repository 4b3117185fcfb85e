#include "ui/tweens/tween_animation.h"

namespace ui {

void TweenAnimation::Initialize() {
  isInitialized_ = true;
  SetEnabled(m_AutoAnimation);
  if (!m_IsRepeat) m_OneMotionTime = m_AnimationTime;
  oneAnimationTimeCount_.SetUp(motionLength(), isRoundTrip(), !m_IsReverse);
  allTimeCount_.SetUp(m_AnimationTime, false, !m_IsReverse);
  isDelayed_ = m_DelayTime == 0;
  OnInitialize();
}

void TweenAnimation::Rewind() {
  elapsedDelayTime_ = 0;
  isDelayed_ = m_DelayTime == 0;
  for (TimeCount* clock : {&oneAnimationTimeCount_, &allTimeCount_}) {
    clock->CountUp(!m_IsReverse);
    clock->Reset();
  }
}

float TweenAnimation::RateNow() const {
  return m_AnimationCurve(isRoundTrip() ? oneAnimationTimeCount_.GetPingPongTimeRate()
                                        : oneAnimationTimeCount_.GetTimeRate());
}

void TweenAnimation::OnStart() {
  if (isInitialized_) return;
  Initialize();
  if (m_AutoAnimation) {
    Begin();
  } else if (m_ReflectValueWithStart) {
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
    onFinish.RemoveAll();
    if (action) action();
  });
}

void TweenAnimation::SetAnimationTime(float animationTime, float oneMotionTime) {
  m_AnimationTime = animationTime;
  m_OneMotionTime = m_IsRepeat ? oneMotionTime : animationTime;
  if (!isInitialized_) return;
  allTimeCount_.SetLimitTime(m_AnimationTime);
  oneAnimationTimeCount_.SetLimitTime(motionLength());
}

void TweenAnimation::SetTarget(engine::Object* target) {
  target_ = target;
  OnTargetChanged();
}

void TweenAnimation::OnUpdate() {
  const engine::Clock& clock = engine::Engine::Current().clock();
  const float delta = m_UseUnscaledTime ? clock.unscaledDelta : clock.delta;
  if (!isDelayed_) {
    elapsedDelayTime_ += delta;
    if (elapsedDelayTime_ < m_DelayTime) return;
    isDelayed_ = true;
  }
  allTimeCount_.Update(delta);
  oneAnimationTimeCount_.Update(delta);
  float rate = RateNow();
  if (!isRoundTrip() && m_IsRepeat && oneAnimationTimeCount_.isTimeLimit) oneAnimationTimeCount_.Reset();

  if (allTimeCount_.isTimeLimit && !(m_IsRepeat && m_IsInfinity)) {
    // Where it stands at the very end of its time, whatever the last frame's step was.
    if (isRoundTrip()) {
      rate = m_AnimationCurve(oneAnimationTimeCount_.GetPingPongTimeRate(allTimeCount_.GetElapsedTime()));
    }
    begun_ = false;
    onFinish.Raise();
    if (begun_) return;  // a listener has begun it anew
    SetEnabled(false);
  }
  OnRate(rate);
}

}  // namespace ui
