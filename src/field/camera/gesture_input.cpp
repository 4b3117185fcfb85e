#include "field/camera/gesture_input.h"

#include <cmath>
#include <glm/gtx/norm.hpp>

#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "save/settings.h"

namespace field {

namespace {

constexpr float kDragScale = 1.5f;

// Thresholds, in centimetres on the screen and degrees.
constexpr float kOneFingerDrag = 1, kTwoFingerDrag = .2f;
constexpr float kTwistGap = .18f, kTwist = 2;
constexpr float kPinch = .0002f;

constexpr float kHeldZoom = 16;  // centimetres of a pinch, a second

float Centimetres(float pixels) { return pixels / engine::Input::Current().screen().pixelsPerCentimetre; }
glm::vec2 Centimetres(const glm::vec2& pixels) { return {Centimetres(pixels.x), Centimetres(pixels.y)}; }

glm::vec2 OnGround(const glm::vec3& direction) {
  const glm::vec3 flat = engine::Normalise({direction.x, 0, direction.z});
  return {flat.x, flat.z};
}

}  // namespace

void GestureInput::SetTopViewMode(bool on) {
  if (std::exchange(m_TopViewMode, on) == on) return;
  if (!on) onDragUpdate.Raise(false, false, false);
}

void GestureInput::UpdateTouchPhase(int fingers) {
  if (fingers == 0) {
    if (m_OneFingerMode == FingerMode::DRAG || m_TwoFingerMode == FingerMode::DRAG) {
      onDragUpdate.Raise(m_TopViewMode, false, false);
    }
    m_TouchPhase = TouchPhase::NONE;
    m_ClickEnable = true;
    m_OneDeltaAcc = m_TwoDeltaAcc = glm::vec2(0);
    m_OneFingerMode = m_TwoFingerMode = FingerMode::NONE;
  } else if (fingers >= 2) {
    m_TouchPhase = TouchPhase::TWO;
  } else if (m_TouchPhase == TouchPhase::NONE) {
    m_TouchPhase = TouchPhase::ONE;
  }
}

// Two fingers pan where one would rotate, and always on the flat map. A double tap before the drag swaps
// them, in the 3D view.
bool GestureInput::OneFingerRotates() const {
  return m_TopViewMode ? m_Settings.singleSwipeRotate2D : m_Settings.singleSwipeRotate3D != m_DoubleTapMode;
}

void GestureInput::OnDragToFinger1(const glm::vec2& delta, const glm::vec2& position) {
  if (!m_Rig.isActiveAndEnabled() || m_TouchPhase != TouchPhase::ONE || delta == glm::vec2(0)) return;
  m_ClickEnable = false;
  if (OneFingerRotates()) return OnDragToPivotRotation(delta, position.y);

  m_OneDeltaAcc += Centimetres(delta);
  const bool start =
      m_OneFingerMode == FingerMode::NONE && glm::length2(m_OneDeltaAcc) > kOneFingerDrag * kOneFingerDrag;
  if (start) m_OneFingerMode = FingerMode::DRAG;
  if (m_OneFingerMode == FingerMode::DRAG) OnDragToRootPosition(delta, start);
}

void GestureInput::OnMouseDrag(const glm::vec2& delta, const glm::vec2& position, bool isRight) {
  if (!m_Rig.isActiveAndEnabled() || delta == glm::vec2(0)) return;
  m_ClickEnable = false;
  if (isRight ? TwoFingersRotate() : OneFingerRotates()) return OnDragToPivotRotation(delta, position.y);
  groundSticks = true;
  OnDragToRootPosition(delta, std::exchange(m_OneFingerMode, FingerMode::DRAG) == FingerMode::NONE);
}

void GestureInput::OnMapControl(const ui::MapControlGesture& gesture) {
  if (!m_Rig.isActiveAndEnabled() || m_TouchPhase != TouchPhase::TWO) return;

  if (gesture.drag != glm::vec2(0)) {
    m_ClickEnable = false;
    m_TwoDeltaAcc += Centimetres(gesture.drag);
    const bool start =
        m_TwoFingerMode == FingerMode::NONE && glm::length2(m_TwoDeltaAcc) > kTwoFingerDrag * kTwoFingerDrag;
    if (start) m_TwoFingerMode = FingerMode::DRAG;
    if (m_TwoFingerMode == FingerMode::DRAG) {
      if (TwoFingersRotate()) {
        OnDragToPivotRotation(gesture.drag, gesture.position.y);
      } else {
        OnDragToRootPosition(gesture.drag, start);
      }
      return;
    }
  }

  const float spread = Centimetres(gesture.pinch);
  if (m_TwoFingerMode == FingerMode::NONE) {
    if (Centimetres(gesture.gap) >= kTwistGap && std::abs(gesture.twist) >= kTwist) {
      m_TwoFingerMode = FingerMode::ROTATE;
    } else if (std::abs(spread) >= kPinch) {
      m_TwoFingerMode = FingerMode::PINCHINOUT;
    }
  }
  if (m_TwoFingerMode == FingerMode::ROTATE && gesture.twist != 0) twist = gesture.twist;
  if (m_TwoFingerMode == FingerMode::PINCHINOUT && spread != 0) pinch = spread * -2;
}

void GestureInput::OnZoomHeld(bool closer) {
  pinch = (closer ? -1 : 1) * kHeldZoom * engine::Engine::Current().clock().delta;
}

void GestureInput::OnDoubleClick() {
  if (m_Rig.isActiveAndEnabled()) m_DoubleTapMode = true;
}

void GestureInput::OnFingerUp() {
  if (m_Rig.isActiveAndEnabled()) m_DoubleTapMode = false;
}

// The view turns round the point looked at, so a finger below it goes the other way than one above.
void GestureInput::OnDragToPivotRotation(const glm::vec2& delta, float positionY) {
  const glm::vec2 v = delta * kDragScale;
  float middle = static_cast<float>(engine::Screen::size().y) / 2;
  const engine::Camera* camera = engine::Camera::Main();
  if (const engine::Object* threshold = m_Rig.target().pivotRotationThreshold();
      threshold != nullptr && camera != nullptr) {
    middle = camera->WorldToScreen(threshold->position()).y;
  }
  float yaw = positionY < middle ? v.x : -v.x;
  if (m_Rig.turning().compassTurns()) yaw = 0;
  if (m_Settings.isHorizontalCameraReverse) yaw = -yaw;
  const float pitch = pitchingDirection != m_Settings.isVerticalCameraReverse ? -v.y : v.y;
  rotation = {pitch, yaw};
}

// The ground follows the finger.
void GestureInput::OnDragToRootPosition(const glm::vec2& delta, bool isDragStart) {
  const glm::vec2 v = delta * kDragScale;
  const engine::Object& viewpoint = m_Rig.viewpoint();
  const glm::vec3 up = viewpoint.up(), forward = viewpoint.forward();
  const bool steep = std::abs(up.y) < std::abs(forward.y);
  groundMove = -(OnGround(steep ? up : forward) * v.y + OnGround(viewpoint.right()) * v.x);
  onDragUpdate.Raise(m_TopViewMode, true, isDragStart);
}

}  // namespace field
