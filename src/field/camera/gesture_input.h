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

// Turns gestures into what the camera rig does in its next frame: decides whether a drag pans or rotates, and
// keeps to one action until all fingers are lifted. Part of the rig, which consumes the wishes.
class GestureInput {
 public:
  GestureInput(CameraController& rig, const save::Settings& settings) : rig_(rig), settings_(settings) {}

  // For development: drags tilt the other way.
  static inline bool pitchingDirection = true;

  // The flat view: its drags are other ones.
  void SetTopViewMode(bool on);

  // First of all in a frame of the rig.
  void UpdateTouchPhase(int fingers);

  void OnDragToFinger1(const glm::vec2& delta, const glm::vec2& position);
  // The right button does what two fingers do. However short it is, it is no tap.
  void OnMouseDrag(const glm::vec2& delta, const glm::vec2& position, bool isRight);
  void OnMapControl(const ui::MapControlGesture& gesture);
  void OnDoubleClick();  // until all fingers are up

  // Wishes for the next frame; a later one replaces the earlier.
  std::optional<glm::vec2> groundMove;  // x east, y north
  bool groundSticks = false;            // to a mouse; after a finger it swims
  std::optional<glm::vec2> rotation;    // pitch, yaw
  std::optional<float> twist;           // yaw
  std::optional<float> pinch;           // above 0: away from the ground
  std::optional<bool> zoomButton;       // held in this frame: the one that leads closer?

  bool MayClick() const { return mayClick_; }
  engine::Event<bool, bool, bool> onDragUpdate;  // top view, dragging, just started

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
