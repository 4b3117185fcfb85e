#pragma once

#include "engine/canvas/names.h"
#include "framework/objects/singleton.h"

namespace ui {

// The screen-wide picture that fades in to swallow touches while something runs, and fades out again. They
// get through as soon as it is told to go.
//   None ── In ──▶ PlayIn ──▶ In ── Out ──▶ PlayOut ──▶ Out
class RaycastGuard : public framework::SingletonBehaviour<RaycastGuard> {
 public:
  enum class State { None, In, Out, PlayIn, PlayOut };

  engine::Wired<engine::Image> m_Image{"m_Image"};  // as opaque as it gets
  float m_FadeTime = 1.5f;                          // real seconds: what is over soon shows nothing of it

  // Both begin wherever the guard stands.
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
