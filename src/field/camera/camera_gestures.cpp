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

bool Begins(const Finger& finger) { return finger.phase == Finger::Began; }

// Whether the finger has hardly moved. Fingers tremble even when they tap.
bool IsTap(const Finger& finger) {
  return glm::distance(finger.position, finger.start) < engine::EventSystem::kDragThreshold;
}

}  // namespace

void CameraGestures::OnUpdate() {
  CameraController& camera = *object().Get<CameraController>();
  for (const Finger& finger : Input::Current().fingers()) {
    if (!Begins(finger)) continue;
    speed_ = {0, 0};
    // A touch while the map glides is no click: it is meant to stop the map, or to hit something that has
    // already moved on.
    engine::EventSystem* events = engine::EventSystem::Find();
    if (events != nullptr && !finger.onCanvas && camera.target().isGliding()) events->CancelClicks();
  }
  GestureInput& rig = camera.gestures();
  if (!FollowRightButton(rig)) FollowFingers(rig);
}

void CameraGestures::OnDisable() {
  rightButton_ = false;
  speed_ = {0, 0};
  if (CameraController* rig = object().Get<CameraController>()) rig->gestures().UpdateTouchPhase(0);
}

bool CameraGestures::FollowRightButton(GestureInput& rig) {
  const Input& input = Input::Current();
  bool wasDown = rightButton_;
  for (const engine::InputEvent& event : input.events()) {
    const auto* mouse = std::get_if<MouseEvent>(&event);
    if (mouse == nullptr || mouse->kind == MouseEvent::Move || mouse->button != kRightButton) continue;
    rightButton_ = mouse->kind == MouseEvent::Press && !OverCanvas(mouse->position);
    if (!rightButton_) continue;
    wasDown = true;
    pointer_ = mouse->position;
    speed_ = {0, 0};
  }
  const glm::vec2 drag = input.pointer() - std::exchange(pointer_, input.pointer());
  if (!wasDown) return false;
  rig.UpdateTouchPhase(2);
  rig.OnMouseDrag(drag, pointer_, true);
  TakeSpeed(rig, engine::Engine::Current().clock().delta, rightButton_);
  return true;
}

void CameraGestures::FollowFingers(GestureInput& rig) {
  const auto fingers = Input::Current().fingers();
  // On a slow machine, a touch may begin in the frame right after the previous one, without an empty frame
  // between them. So the previous gesture is ended here.
  if (std::ranges::all_of(fingers, Begins)) rig.UpdateTouchPhase(0);
  if (std::ranges::any_of(fingers, &Finger::onCanvas)) return rig.UpdateTouchPhase(0);

  rig.UpdateTouchPhase(static_cast<int>(fingers.size()));
  if (fingers.empty()) return Glide(rig);
  const Finger& finger = fingers[0];
  if (fingers.size() == 1 && !(rig.MayClick() && IsTap(finger))) {
    if (finger.isMouse()) {
      const bool begins = rig.MayClick();
      rig.OnMouseDrag(finger.position - (begins ? finger.start : finger.previous), finger.position, false);
      TakeSpeed(rig, begins ? finger.seconds : engine::Engine::Current().clock().delta,
                finger.phase != Finger::Ended);
    } else if (finger.phase == Finger::Moved) {
      rig.OnDragToFinger1(finger.position - finger.previous, finger.position);
    }
  }
}

// ---- Gliding after a mouse drag

// Measures the speed of a mouse drag. The frame in which the button is released doesn't count, because it
// contains only a part of the movement.
void CameraGestures::TakeSpeed(GestureInput& rig, float seconds, bool isHeld) {
  if (!isHeld && speed_ != glm::vec2(0)) return Glide(rig);
  if (seconds <= 0) return;
  const glm::vec2 speed = rig.groundMove.value_or(glm::vec2(0)) / seconds;
  speed_ = glm::mix(speed_, speed, std::min(1.f, kGround.glideGrip * seconds));
}

void CameraGestures::Glide(GestureInput& rig) {
  if (speed_ == glm::vec2(0)) return;
  const float seconds = engine::Engine::Current().clock().delta;
  speed_ *= std::pow(kGround.glideLeft, seconds);
  const bool isTaken = object().Get<CameraController>()->target().isLookAtMode();
  if (isTaken || glm::length(speed_) < kGround.glideLeastSpeed) {
    speed_ = {0, 0};
  } else {
    rig.groundMove = speed_ * seconds;
    rig.groundSticks = true;
  }
}

}  // namespace field
