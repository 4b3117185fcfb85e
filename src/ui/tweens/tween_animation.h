#pragma once

#include "engine/scene/curve.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "ui/tweens/time_count.h"

namespace ui {

// Base of the tweens, which move one visual property of an object between a start and an end value. It turns
// time into a rate and hands that to its subclass. A tween plays exactly while it is enabled; on an inactive
// object it waits, and still counts as playing.
//
// Templates set the fields and bind fixed listeners; screens call Begin and wait with OnceFinished or
// isPlaying.
class TweenAnimation : public engine::Component {
 public:
  enum class AnimationStyle { OneWay, RoundTrip };  // a round trip goes there and back within one motion

  // -- Settings
  std::uint32_t m_Group = 1;      // bit mask: the layers of TweenGroup that the tween belongs to
  bool m_ShowsStart = true;       // shows the starting value when it first runs
  bool m_BeginsByItself = false;  // starts when the object first runs
  bool m_IsReverse = false;
  bool m_IsRepeat = false;   // repeats motions of m_OneMotionTime until m_AnimationTime is over
  bool m_IsEndless = false;  // with m_IsRepeat: never ends
  bool m_UseUnscaledTime = false;
  AnimationStyle m_AnimationStyle = AnimationStyle::OneWay;
  float m_OneMotionTime = 1;  // seconds; 0 counts as 1, also for m_AnimationTime
  float m_AnimationTime = 1;
  float m_DelayTime = 0;  // seconds before the start, in which the starting value is shown
  engine::Curve m_AnimationCurve = engine::Curve::Linear(0, 0, 1, 1);

  engine::Event<> onBegin, onFinish;  // not raised by Stop and Skip

  // Starts the tween, or starts it over. In reverse, it runs from the end value to the start value.
  void Begin();
  void Begin(bool isReverse);
  // Skip and Stop end the tween immediately. Skip shows the value at rate 1, Stop the value with which Begin
  // would start.
  void Skip();
  void Stop();
  void Pause() { SetEnabled(false); }
  void Resume() { SetEnabled(true); }

  bool isPlaying() const { return enabled(); }
  // Runs an action once, at the next finish, and then removes all listeners that were added in code. If
  // several actions wait for the same finish, all of them run.
  void OnceFinished(std::function<void()> action);

  // Changes the duration. A running tween keeps the ratio of its progress.
  void SetAnimationTime(float animationTime) { SetAnimationTime(animationTime, animationTime); }
  void SetAnimationTime(float animationTime, float oneMotionTime);

  // Returns the object whose property is animated: the tween's own object unless another one is set.
  engine::Object& target() const { return target_ ? *target_ : object(); }
  void SetTarget(engine::Object* target);

  // Take the target's present value as the start or the end; show the start or the end.
  virtual void RecordStart() {}
  virtual void RecordEnd() {}
  virtual void ReflectStart() {}
  virtual void ReflectEnd() {}

  void OnStart() override;
  void OnUpdate() override;

 protected:
  // Writes the property. The rate may be below 0 or above 1 if the curve is.
  virtual void OnRate(float rate) = 0;
  virtual void OnInitialize() {}       // called once, before the first value is written
  virtual void OnBeginInitialize() {}  // called at every later Begin
  virtual void OnTargetChanged() {}

 private:
  bool isRoundTrip() const { return m_AnimationStyle == AnimationStyle::RoundTrip; }
  float motionLength() const { return isRoundTrip() ? m_OneMotionTime / 2 : m_OneMotionTime; }
  void Initialize();
  void Rewind();
  void Halt();
  float RateNow() const;

  engine::Ref<engine::Object> target_;
  TimeCount motionClock_, wholeClock_;
  float elapsedDelayTime_ = 0;
  bool isDelayOver_ = false;
  bool isInitialized_ = false;
  bool begun_ = false;  // whether Begin was called since the last finish event
};

}  // namespace ui
