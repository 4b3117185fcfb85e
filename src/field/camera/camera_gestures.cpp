#include "field/camera/camera_gestures.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/canvas/event_system.h"
#include "engine/input/input.h"
#include "field/camera/camera_controller.h"

namespace field {

using engine::Finger;
using engine::Input;
using engine::MouseEvent;

namespace {

constexpr int kRightButton = 3;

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
  GestureInput& rig = object().Get<CameraController>()->gestures();
  FollowMouse(rig);
  if (!m_RightButton) FollowFingers(rig);
}

void CameraGestures::OnDisable() {
  m_OnCanvas = m_RightButton = false;
  if (CameraController* rig = object().Get<CameraController>()) rig->gestures().UpdateTouchPhase(0);
}

void CameraGestures::FollowMouse(GestureInput& rig) {
  const Input& input = Input::Current();
  for (const engine::InputEvent& event : input.events()) {
    const auto* mouse = std::get_if<MouseEvent>(&event);
    if (mouse == nullptr || mouse->kind == MouseEvent::Move || mouse->button != kRightButton) continue;
    m_RightButton = mouse->kind == MouseEvent::Press && !OverCanvas(mouse->position);
    m_Pointer = mouse->position;
  }
  const glm::vec2 drag = input.pointer() - std::exchange(m_Pointer, input.pointer());
  if (!m_RightButton) return;
  rig.UpdateTouchPhase(2);
  rig.OnMapControl({.position = m_Pointer, .drag = drag});
}

void CameraGestures::FollowFingers(GestureInput& rig) {
  const auto fingers = Input::Current().fingers();
  if (fingers.empty()) m_OnCanvas = false;
  // Those that a mouse pretends lie beside its pointer: where that stands has been asked already.
  m_OnCanvas |= std::ranges::any_of(fingers, [](const Finger& f) {
    return f.phase == Finger::Began && !f.simulated && OverCanvas(f.position);
  });
  if (m_OnCanvas) return rig.UpdateTouchPhase(0);

  rig.UpdateTouchPhase(static_cast<int>(fingers.size()));
  if (fingers.size() == 1 && fingers[0].phase == Finger::Moved &&
      !(rig.IsClickEnable() && IsTap(fingers[0]))) {
    rig.OnDragToFinger1(fingers[0].position - fingers[0].previous, fingers[0].position);
  }
  if (std::ranges::any_of(fingers, [](const Finger& f) { return f.phase == Finger::Ended; }))
    rig.OnFingerUp();
}

}  // namespace field
