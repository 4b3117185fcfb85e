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
  bool isIn() const { return m_State == State::In; }
  bool isOut() const { return m_State == State::Out; }
  bool isPlayIn() const { return m_State == State::PlayIn; }
  bool isPlayOut() const { return m_State == State::PlayOut; }

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;

 private:
  void Go(State state);
  void SetRatio(float ratio);

  float m_Alpha = 1;
  float m_CurrentTime = 0;
  State m_State = State::None;
};

}  // namespace ui
