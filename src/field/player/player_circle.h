#pragma once

#include "field/entities/things/ground_ring.h"

namespace field {

// Draws the circle around the player's character in which blocks are visited. Its radius changes in phases,
// in equal steps of time:
//
//   Still ── new size, animated ──► Shrink ──► Grow ──► Still
//   any ── range paint ──► Widen ──► Wide ── painted ──► Return ──► Still
//                            └─ painted ──► WidenOnce ────►┘
//
// When zoomed out, it shrinks with the map, and fades before it would look like a dot.
class PlayerCircle : public GroundRing {
 public:
  PlayerCircle();

  // Sets the radius. If `animated`, the circle shrinks first and then grows to it.
  void SetPlayerCircleRadius(float value, bool animated);
  void SetPlayerCircleVisible(bool value) { SetEnabled(value); }
  // Widen the circle for a range paint, and restore it afterwards.
  void SetPlayerRangePaintCircle(float circleRadius);
  void EndPlayerRangePaintCircle();
  float radius() const { return radius_; }
  // Lets the rim run through many colours while auto paint is active.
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
  float speed_ = .1f;  // units per step
  float due_ = 0;      // steps
  bool autoPaint_ = false;
  engine::Ref<engine::Object> colouredRim_;
};

}  // namespace field
