#include "field/camera/camera_gestures.h"

#include <algorithm>

#include "engine/canvas/event_system.h"
#include "engine/input/input.h"
#include "field/camera/camera_controller.h"

namespace App::Field::Maps {

using engine::Finger;

void CameraGestures::OnUpdate() {
  GestureInput& rig = object().Get<CameraController>()->gestures();
  const auto fingers = engine::Input::Current().fingers();
  if (fingers.empty()) m_OnCanvas = false;
  const engine::EventSystem* events = engine::EventSystem::Find();
  for (const Finger& finger : fingers) {
    m_OnCanvas |= finger.phase == Finger::Began && events != nullptr && events->IsOverUi(finger.position);
  }
  if (m_OnCanvas) return rig.UpdateTouchPhase(0);

  rig.UpdateTouchPhase(static_cast<int>(fingers.size()));
  if (fingers.size() == 1 && fingers[0].phase == Finger::Moved) {
    rig.OnDragToFinger1(fingers[0].position - fingers[0].previous, fingers[0].position);
  }
  if (std::ranges::any_of(fingers, [](const Finger& f) { return f.phase == Finger::Ended; }))
    rig.OnFingerUp();
}

void CameraGestures::OnDisable() {
  if (CameraController* rig = object().Get<CameraController>()) rig->gestures().UpdateTouchPhase(0);
}

}  // namespace App::Field::Maps
