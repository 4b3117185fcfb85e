#pragma once

#include <glm/vec2.hpp>
#include <optional>

#include "engine/scene/event.h"
#include "ui/gestures/map_control_recognizer.h"

namespace save {
class Settings;
}

namespace field {

class CameraController;

// Turns gestures into requests for the next frame of the camera rig. Decides whether a drag pans or rotates,
// and keeps to one action until all fingers are lifted. Part of the rig, which consumes the requests.
class GestureInput {
 public:
  GestureInput(CameraController& rig, const save::Settings& settings) : rig_(rig), settings_(settings) {}

  // For development: false reverses the direction in which drags tilt the view.
  static inline bool pitchingDirection = true;

  // Sets whether the map is flat, where drags have other meanings.
  void SetTopViewMode(bool on);

  // Called first in each frame of the rig.
  void UpdateTouchPhase(int fingers);

  void OnDragToFinger1(const glm::vec2& delta, const glm::vec2& position);
  // The right button works like two fingers. Even a very short drag is no tap.
  void OnMouseDrag(const glm::vec2& delta, const glm::vec2& position, bool isRight);
  void OnMapControl(const ui::MapControlGesture& gesture);
  void OnDoubleClick();  // in the 3D view, swaps panning and rotating until all fingers are lifted

  // Requests for the next frame. A later one replaces an earlier one.
  std::optional<glm::vec2> groundMove;  // x east, y north
  bool groundSticks = false;            // the ground sticks to a mouse, but follows a finger smoothly
  std::optional<glm::vec2> rotation;    // pitch, yaw
  std::optional<float> twist;           // yaw
  std::optional<float> pinch;           // above 0: away from the ground
  std::optional<bool> zoomButton;       // set while a button is held; true leads closer

  bool MayClick() const { return mayClick_; }
  engine::Event<bool, bool, bool> onDragUpdate;  // parameters: top view, dragging, just started

 private:
  enum class TouchPhase { NONE, ONE, TWO };
  enum class FingerMode { NONE, DRAG, PINCHINOUT, ROTATE };

  bool OneFingerRotates() const;
  bool TwoFingersRotate() const { return !topViewMode_ && !OneFingerRotates(); }
  void OnDragToPivotRotation(const glm::vec2& delta, float positionY);
  void OnDragToRootPosition(const glm::vec2& delta, bool isDragStart);

  CameraController& rig_;
  const save::Settings& settings_;
  TouchPhase touchPhase_ = TouchPhase::NONE;
  FingerMode oneFingerMode_ = FingerMode::NONE, twoFingerMode_ = FingerMode::NONE;
  glm::vec2 oneFingerWay_{0}, twoFingerWay_{0};  // centimetres
  bool mayClick_ = true;
  bool doubleTapMode_ = false, topViewMode_ = false;
};

}  // namespace field
