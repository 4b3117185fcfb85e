#pragma once

#include <glm/vec2.hpp>

#include "engine/input/input.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace ui {

// The movement of two fingers on the map in one frame, in pixels and degrees.
struct MapControlGesture {
  glm::vec2 startPosition{0}, position{0};  // the point between the fingers
  glm::vec2 drag{0};                        // movement of the point between the fingers
  float pinch = 0;                          // change of the distance; positive: the fingers spread
  float gap = 0;                            // distance between the fingers
  float twist = 0;                          // degrees, counter-clockwise
};

// Converts the movement of two fingers into MapControlGestures. It starts when they have clearly moved, and
// ends when one of them lifts or a third one touches the screen.
class MapControlRecognizer : public engine::Component {
 public:
  // -- Thresholds for the start; each is enough by itself
  float moveTolerance = .25f;  // centimetres that the fingers have moved on average
  float minDistance = .25f;    // centimetres, for the change of the distance between the fingers
  float minRotation = 1;       // degrees that the fingers have turned
  // Whether a drag counts only while both fingers move in the same direction.
  bool needsSameDirection = false;
  // The fingers move in opposite directions if the cosine between them is below this.
  float minDot = -.7f;

  engine::Event<const MapControlGesture&> onMapControl;

  void OnUpdate() override;
  void OnDisable() override { running_ = false; }

 private:
  using Fingers = std::array<const engine::Finger*, 2>;
  bool CanBegin(const Fingers& fingers) const;
  void Recognize(const Fingers& fingers);

  bool running_ = false;
  glm::vec2 lastPosition_{0};  // the last reported position
  MapControlGesture gesture_;
};

}  // namespace ui
