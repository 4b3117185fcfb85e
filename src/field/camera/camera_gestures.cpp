#include "field/camera/camera_gestures.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/canvas/event_system.h"
#include "engine/input/input.h"
#include "field/camera/camera_controller.h"
#include "field/camera/camera_settings.h"

namespace field {

using engine::Finger;
using engine::Input;
using engine::MouseEvent;

namespace {

constexpr int kRightButton = 3;
constexpr RootSetting kGround;

bool OverCanvas(const glm::vec2& position) {
  const engine::EventSystem* events = engine::EventSystem::Find();
  return events != nullptr && events->IsOverUi(position);
}

// A hand that taps trembles.
bool IsTap(const Finger& finger) {
  return glm::distance(finger.position, finger.start) < engine::EventSystem::kDragThreshold;
}

}  // namespace

void CameraGestures::OnUpdate() {
  const bool isPressed = std::ranges::any_of(Input::Current().fingers(),
                                             [](const Finger& f) { return f.phase == Finger::Began; });
  GestureInput& rig = object().Get<CameraController>()->gestures();
  if (isPressed) {
    if (glm::length(m_Speed) > kGround.GlideSeenSpeed) rig.RefuseClick();  // it was to stop the map
    m_Speed = {0, 0};
  }
  if (!FollowRightButton(rig)) FollowFingers(rig);
}

void CameraGestures::OnDisable() {
  m_OnCanvas = m_RightButton = false;
  m_Speed = {0, 0};
  if (CameraController* rig = object().Get<CameraController>()) rig->gestures().UpdateTouchPhase(0);
}

bool CameraGestures::FollowRightButton(GestureInput& rig) {
  const Input& input = Input::Current();
  bool wasDown = m_RightButton;
  for (const engine::InputEvent& event : input.events()) {
    const auto* mouse = std::get_if<MouseEvent>(&event);
    if (mouse == nullptr || mouse->kind == MouseEvent::Move || mouse->button != kRightButton) continue;
    m_RightButton = mouse->kind == MouseEvent::Press && !OverCanvas(mouse->position);
    if (!m_RightButton) continue;
    wasDown = true;
    m_Pointer = mouse->position;
    m_Speed = {0, 0};
  }
  const glm::vec2 drag = input.pointer() - std::exchange(m_Pointer, input.pointer());
  if (!wasDown) return false;
  rig.UpdateTouchPhase(2);
  rig.OnMouseDrag(drag, m_Pointer, true);
  TakeSpeed(rig, engine::Engine::Current().clock().delta, m_RightButton);
  return true;
}

void CameraGestures::FollowFingers(GestureInput& rig) {
  const auto fingers = Input::Current().fingers();
  if (fingers.empty()) m_OnCanvas = false;
  // Fingers that a mouse pretends lie beside its pointer: where that stands has been asked already.
  m_OnCanvas |= std::ranges::any_of(fingers, [](const Finger& f) {
    return f.phase == Finger::Began && !f.simulated && OverCanvas(f.position);
  });
  if (m_OnCanvas) return rig.UpdateTouchPhase(0);

  rig.UpdateTouchPhase(static_cast<int>(fingers.size()));
  if (fingers.empty()) return Glide(rig);
  const Finger& finger = fingers[0];
  if (fingers.size() == 1 && !(rig.IsClickEnable() && IsTap(finger))) {
    if (finger.isMouse()) {
      const bool begins = rig.IsClickEnable();
      rig.OnMouseDrag(finger.position - (begins ? finger.start : finger.previous), finger.position, false);
      TakeSpeed(rig, begins ? finger.seconds : engine::Engine::Current().clock().delta,
                finger.phase != Finger::Ended);
    } else if (finger.phase == Finger::Moved) {
      rig.OnDragToFinger1(finger.position - finger.previous, finger.position);
    }
  }
  if (std::ranges::any_of(fingers, [](const Finger& f) { return f.phase == Finger::Ended; }))
    rig.OnFingerUp();
}

// ---- What a mouse lets go of

// The frame in which the mouse lets go has seen only a part of its way.
void CameraGestures::TakeSpeed(GestureInput& rig, float seconds, bool isHeld) {
  if (!isHeld && m_Speed != glm::vec2(0)) return Glide(rig);
  if (seconds <= 0) return;
  const glm::vec2 speed = rig.groundMove.value_or(glm::vec2(0)) / seconds;
  m_Speed = glm::mix(m_Speed, speed, std::min(1.f, kGround.GlideGrip * seconds));
}

void CameraGestures::Glide(GestureInput& rig) {
  if (m_Speed == glm::vec2(0)) return;
  const float seconds = engine::Engine::Current().clock().delta;
  m_Speed *= std::pow(kGround.GlideLeft, seconds);
  const bool isTaken = object().Get<CameraController>()->target().isLookAtMode();
  if (isTaken || glm::length(m_Speed) < kGround.GlideLeastSpeed) {
    m_Speed = {0, 0};
  } else {
    rig.groundMove = m_Speed * seconds;
    rig.groundSticks = true;
  }
}

}  // namespace field
