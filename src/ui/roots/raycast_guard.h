#pragma once

#include "engine/canvas/names.h"
#include "framework/objects/singleton.h"

namespace ui {

// A cover over the whole screen that swallows touches while something runs. It fades in and out. Touches get
// through as soon as Out is called.
//   None ── In ──▶ PlayIn ──▶ In ── Out ──▶ PlayOut ──▶ Out
class RaycastGuard : public framework::SingletonBehaviour<RaycastGuard> {
 public:
  enum class State { None, In, Out, PlayIn, PlayOut };

  engine::Wired<engine::Image> m_Image{"m_Image"};  // the cover; fades in up to its initial alpha
  float m_FadeTime = 1.5f;  // real seconds; long, so that a short wait stays invisible

  // Both fades start from the current opacity.
  void In() { Go(State::PlayIn); }
  void Out() { Go(State::PlayOut); }
  bool isIn() const { return state_ == State::In; }
  bool isOut() const { return state_ == State::Out; }
  bool isPlayIn() const { return state_ == State::PlayIn; }
  bool isPlayOut() const { return state_ == State::PlayOut; }

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;

 private:
  void Go(State state);
  void SetRatio(float ratio);

  float alpha_ = 1;
  float currentTime_ = 0;
  State state_ = State::None;
};

}  // namespace ui
