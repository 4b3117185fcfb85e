#pragma once

#include "field/entities/things/ground_ring.h"

namespace field {

// The circle around the player's character in which blocks are visited, drawn on the ground. Its radius goes
// from one size to the next in phases, some units in each frame:
//
//   Still ── new size, animated ──► Shrink ──► Grow ──► Still
//   any ── range paint ──► Widen ──► Wide ── painted ──► Return ──► Still
//                            └─ painted ──► WidenOnce ────►┘
//
// From afar it shrinks with the map, and fades before it would be a dot.
class PlayerCircle : public GroundRing {
 public:
  PlayerCircle();

  // Shrinks first and then grows to the size; or has it in the next frame.
  void SetPlayerCircleRadius(float value, bool animated);
  void SetPlayerCircleVisible(bool value) { SetEnabled(value); }
  // A range paint widens the circle, until it ends.
  void SetPlayerRangePaintCircle(float circleRadius);
  void EndPlayerRangePaintCircle();
  float radius() const { return radius_; }
  // Its rim runs through many colours: it paints by itself.
  void SetAutoPaint(bool on) { autoPaint_ = on; }

  void OnCreate() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 private:
  enum class Mode { Still, Shrink, Grow, Widen, WidenOnce, Wide, Return };
  void Advance();
  void Fade();

  Mode mode_ = Mode::Still;
  float radius_ = 0, endRadius_ = 0, rangePaintRadius_ = 0;
  float speed_ = .1f;  // units in a frame
  bool autoPaint_ = false;
  engine::Ref<engine::Object> colouredRim_;
};

}  // namespace field
