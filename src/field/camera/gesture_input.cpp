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

float Centimetres(float pixels) { return pixels / engine::Input::Current().screen().pixelsPerCentimetre; }
glm::vec2 Centimetres(const glm::vec2& pixels) { return {Centimetres(pixels.x), Centimetres(pixels.y)}; }

glm::vec2 OnGround(const glm::vec3& direction) {
  const glm::vec3 flat = engine::Normalise({direction.x, 0, direction.z});
  return {flat.x, flat.z};
}

}  // namespace

void GestureInput::SetTopViewMode(bool on) {
  if (std::exchange(topViewMode_, on) == on) return;
  if (!on) onDragUpdate.Raise(false, false, false);
}

void GestureInput::UpdateTouchPhase(int fingers) {
  if (fingers == 0) {
    if (oneFingerMode_ == FingerMode::DRAG || twoFingerMode_ == FingerMode::DRAG) {
      onDragUpdate.Raise(topViewMode_, false, false);
    }
    touchPhase_ = TouchPhase::NONE;
    mayClick_ = true;
    doubleTapMode_ = false;
    oneFingerWay_ = twoFingerWay_ = glm::vec2(0);
    oneFingerMode_ = twoFingerMode_ = FingerMode::NONE;
  } else if (fingers >= 2) {
    touchPhase_ = TouchPhase::TWO;
  } else if (touchPhase_ == TouchPhase::NONE) {
    touchPhase_ = TouchPhase::ONE;
  }
}

// Whether a drag with one finger rotates the view instead of panning it, as the player has set it. Two
// fingers do the opposite. In the 3D view, a double tap before the drag swaps both.
bool GestureInput::OneFingerRotates() const {
  return topViewMode_ ? settings_.singleSwipeRotate2D : settings_.singleSwipeRotate3D != doubleTapMode_;
}

void GestureInput::OnDragToFinger1(const glm::vec2& delta, const glm::vec2& position) {
  if (!rig_.isActiveAndEnabled() || touchPhase_ != TouchPhase::ONE || delta == glm::vec2(0)) return;
  mayClick_ = false;
  if (OneFingerRotates()) return OnDragToPivotRotation(delta, position.y);

  oneFingerWay_ += Centimetres(delta);
  const bool start =
      oneFingerMode_ == FingerMode::NONE && glm::length2(oneFingerWay_) > kOneFingerDrag * kOneFingerDrag;
  if (start) oneFingerMode_ = FingerMode::DRAG;
  if (oneFingerMode_ == FingerMode::DRAG) OnDragToRootPosition(delta, start);
}

void GestureInput::OnMouseDrag(const glm::vec2& delta, const glm::vec2& position, bool isRight) {
  if (!rig_.isActiveAndEnabled() || delta == glm::vec2(0)) return;
  mayClick_ = false;
  if (isRight ? TwoFingersRotate() : OneFingerRotates()) return OnDragToPivotRotation(delta, position.y);
  groundSticks = true;
  OnDragToRootPosition(delta, std::exchange(oneFingerMode_, FingerMode::DRAG) == FingerMode::NONE);
}

void GestureInput::OnMapControl(const ui::MapControlGesture& gesture) {
  if (!rig_.isActiveAndEnabled() || touchPhase_ != TouchPhase::TWO) return;

  if (gesture.drag != glm::vec2(0)) {
    mayClick_ = false;
    twoFingerWay_ += Centimetres(gesture.drag);
    const bool start =
        twoFingerMode_ == FingerMode::NONE && glm::length2(twoFingerWay_) > kTwoFingerDrag * kTwoFingerDrag;
    if (start) twoFingerMode_ = FingerMode::DRAG;
    if (twoFingerMode_ == FingerMode::DRAG) {
      if (TwoFingersRotate()) {
        OnDragToPivotRotation(gesture.drag, gesture.position.y);
      } else {
        OnDragToRootPosition(gesture.drag, start);
      }
      return;
    }
  }

  const float spread = Centimetres(gesture.pinch);
  if (twoFingerMode_ == FingerMode::NONE) {
    if (Centimetres(gesture.gap) >= kTwistGap && std::abs(gesture.twist) >= kTwist) {
      twoFingerMode_ = FingerMode::ROTATE;
    } else if (std::abs(spread) >= kPinch) {
      twoFingerMode_ = FingerMode::PINCHINOUT;
    }
  }
  if (twoFingerMode_ == FingerMode::ROTATE && gesture.twist != 0) twist = gesture.twist;
  if (twoFingerMode_ == FingerMode::PINCHINOUT && spread != 0) pinch = spread * -2;
}

void GestureInput::OnDoubleClick() {
  if (rig_.isActiveAndEnabled()) doubleTapMode_ = true;
}

// Rotates the view around the point looked at. A drag below this point turns it the other way than one above.
void GestureInput::OnDragToPivotRotation(const glm::vec2& delta, float positionY) {
  const glm::vec2 v = delta * kDragScale;
  float middle = static_cast<float>(engine::Screen::size().y) / 2;
  const engine::Camera* camera = engine::Camera::Main();
  if (const engine::Object* threshold = rig_.target().pivotRotationThreshold();
      threshold != nullptr && camera != nullptr) {
    middle = camera->WorldToScreen(threshold->position()).y;
  }
  float yaw = positionY < middle ? v.x : -v.x;
  if (rig_.turning().compassTurns()) yaw = 0;
  if (settings_.isHorizontalCameraReverse) yaw = -yaw;
  const float pitch = pitchingDirection != settings_.isVerticalCameraReverse ? -v.y : v.y;
  rotation = {pitch, yaw};
}

// Moves the ground with the finger.
void GestureInput::OnDragToRootPosition(const glm::vec2& delta, bool isDragStart) {
  const glm::vec2 v = delta * kDragScale;
  const engine::Object& viewpoint = rig_.viewpoint();
  const glm::vec3 up = viewpoint.up(), forward = viewpoint.forward();
  const bool steep = std::abs(up.y) < std::abs(forward.y);
  groundMove = -(OnGround(steep ? up : forward) * v.y + OnGround(viewpoint.right()) * v.x);
  onDragUpdate.Raise(topViewMode_, true, isDragStart);
}

}  // namespace field
