/*
 * Starts, stops and pauses a set of tweens as one and raises events of its own. Begin, Stop and
 * SetAllEnabled each look the tweens up anew. The group doesn't listen for their finish, but
 * measures time itself against the longest duration that Begin found.
 */
#include "ui/tweens/tween_group.h"

namespace ui {

std::vector<TweenAnimation*> TweenGroup::FindTweens() const {
  const engine::Object& target = m_Target ? *m_Target : object();
  if (m_IsIncludeChildren) return target.GetAllInChildren<TweenAnimation>(true);
  std::vector<TweenAnimation*> found;
  for (const auto& component : target.components()) {
    if (auto* tween = dynamic_cast<TweenAnimation*>(component.get())) found.push_back(tween);
  }
  return found;
}

void TweenGroup::OnStart() {
  if (m_IsAutoPlay) Begin();
}

void TweenGroup::Begin() {
  if (!object().activeSelf()) {
    object().SetActive(true);
    SetEnabled(true);
  }
  const std::vector<TweenAnimation*> tweens = FindTweens();
  if (tweens.empty()) return;
  onBegin.Raise();
  isPlaying_ = true;
  elapsedTime_ = 0;
  float longest = 0;
  for (TweenAnimation* tween : tweens) {
    if (!Drives(*tween)) continue;
    switch (m_AnimationDirection) {
      case Direction::Natural:
        tween->Begin();
        break;
      case Direction::Forward:
        tween->Begin(false);
        break;
      case Direction::Backward:
        tween->Begin(true);
        break;
      case Direction::Reverse:
        // Begin stores the direction in the tween, so each further Begin of the group turns it
        // round again.
        tween->Begin(!tween->m_IsReverse);
        break;
    }
    // Tweens of 1 + .5 and 1.2 + 0 seconds make the group last 1.5 seconds, on the kind of time
    // that the first one uses. An endless tween counts with its m_AnimationTime.
    const float duration = tween->m_AnimationTime + tween->m_DelayTime;
    if (duration <= longest) continue;
    duration_ = longest = duration;
    useUnscaledTime_ = tween->m_UseUnscaledTime;
  }
}

void TweenGroup::Stop() {
  SetEnabled(false);
  // A group that isn't playing raises nothing here.
  if (std::exchange(isPlaying_, false) && m_FinishesWhenStopped) onFinish.Raise();
  for (TweenAnimation* tween : FindTweens()) {
    if (Drives(*tween)) tween->Stop();
  }
}

void TweenGroup::SetAllEnabled(bool enabled) {
  for (TweenAnimation* tween : FindTweens()) {
    if (Drives(*tween)) tween->SetEnabled(enabled);
  }
  SetEnabled(enabled);
}

void TweenGroup::OnUpdate() {
  if (!isPlaying_) return;
  const engine::Clock& clock = engine::Engine::Current().clock();
  elapsedTime_ += useUnscaledTime_ ? clock.unscaledDelta : clock.delta;
  if (elapsedTime_ < duration_) return;
  // Cleared before the event, otherwise it would undo a Begin called by a listener.
  isPlaying_ = false;
  onFinish.Raise();
  if (m_HidesWhenFinished) object().SetActive(false);
}

}  // namespace ui
