#pragma once

#include "ui/tweens/tween_animation.h"

namespace ui {

// Plays the tweens below its target together: those whose m_Group shares a bit with its own. It lasts as long
// as the longest of them.
class TweenGroup : public engine::Component {
 public:
  // What Begin does to the direction of each tween.
  enum class Direction { Natural, Forward, Backward, Reverse };

  std::uint32_t m_Group = 1;
  bool m_IsAutoPlay = false;
  bool m_FinishesWhenStopped = false;
  bool m_IsIncludeChildren = true;
  bool m_HidesWhenFinished = false;      // hides the group's own object
  engine::Ref<engine::Object> m_Target;  // null: the group's own object
  Direction m_AnimationDirection = Direction::Natural;

  engine::Event<> onBegin, onFinish;

  void Begin();
  void Stop();
  void Pause() { SetAllEnabled(false); }
  void Resume() { SetAllEnabled(true); }
  bool isPlaying() const { return isPlaying_; }

  void OnStart() override;
  void OnUpdate() override;

 private:
  std::vector<TweenAnimation*> FindTweens() const;
  bool Drives(const TweenAnimation& tween) const { return (tween.m_Group & m_Group) != 0; }
  void SetAllEnabled(bool enabled);

  bool isPlaying_ = false;
  bool useUnscaledTime_ = false;
  float elapsedTime_ = 0, duration_ = 0;
};

}  // namespace ui
