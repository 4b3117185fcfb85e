#include "ui/tweens/tween_animation.h"

namespace ui {

void TweenAnimation::Initialize() {
  m_IsInitialized = true;
  SetEnabled(m_AutoAnimation);
  if (!m_IsRepeat) m_OneMotionTime = m_AnimationTime;
  m_OneAnimationTimeCount.SetUp(motionLength(), isRoundTrip(), !m_IsReverse);
  m_AllTimeCount.SetUp(m_AnimationTime, false, !m_IsReverse);
  m_IsDelayed = m_DelayTime == 0;
  OnInitialize();
}

void TweenAnimation::Rewind() {
  m_ElapsedDelayTime = 0;
  m_IsDelayed = m_DelayTime == 0;
  for (TimeCount* clock : {&m_OneAnimationTimeCount, &m_AllTimeCount}) {
    clock->CountUp(!m_IsReverse);
    clock->Reset();
  }
}

float TweenAnimation::RateNow() const {
  return m_AnimationCurve(isRoundTrip() ? m_OneAnimationTimeCount.GetPingPongTimeRate()
                                        : m_OneAnimationTimeCount.GetTimeRate());
}

void TweenAnimation::OnStart() {
  if (m_IsInitialized) return;
  Initialize();
  if (m_AutoAnimation) {
    Begin();
  } else if (m_ReflectValueWithStart) {
    OnRate(RateNow());
  }
}

void TweenAnimation::Begin() {
  if (m_IsInitialized) {
    Rewind();
    OnBeginInitialize();
  } else {
    Initialize();
  }
  m_Begun = true;
  OnRate(RateNow());
  SetEnabled(true);
  onBegin.Raise();
}

void TweenAnimation::Begin(bool isReverse) {
  m_IsReverse = isReverse;
  Begin();
}

void TweenAnimation::Halt() {
  if (!m_IsInitialized) Initialize();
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
  if (!m_IsInitialized) return;
  m_AllTimeCount.SetLimitTime(m_AnimationTime);
  m_OneAnimationTimeCount.SetLimitTime(motionLength());
}

void TweenAnimation::SetTarget(engine::Object* target) {
  m_Target = target;
  OnTargetChanged();
}

void TweenAnimation::OnUpdate() {
  const engine::Clock& clock = engine::Engine::Current().clock();
  const float delta = m_UseUnscaledTime ? clock.unscaledDelta : clock.delta;
  if (!m_IsDelayed) {
    m_ElapsedDelayTime += delta;
    if (m_ElapsedDelayTime < m_DelayTime) return;
    m_IsDelayed = true;
  }
  m_AllTimeCount.Update(delta);
  m_OneAnimationTimeCount.Update(delta);
  float rate = RateNow();
  if (!isRoundTrip() && m_IsRepeat && m_OneAnimationTimeCount.isTimeLimit) m_OneAnimationTimeCount.Reset();

  if (m_AllTimeCount.isTimeLimit && !(m_IsRepeat && m_IsInfinity)) {
    // Where it stands at the very end of its time, whatever the last frame's step was.
    if (isRoundTrip()) {
      rate = m_AnimationCurve(m_OneAnimationTimeCount.GetPingPongTimeRate(m_AllTimeCount.GetElapsedTime()));
    }
    m_Begun = false;
    onFinish.Raise();
    if (m_Begun) return;  // a listener has begun it anew
    SetEnabled(false);
  }
  OnRate(rate);
}

}  // namespace ui
