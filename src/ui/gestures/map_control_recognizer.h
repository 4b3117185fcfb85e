#pragma once

#include <glm/vec2.hpp>

#include "engine/input/input.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace ui {

// What two fingers did on the map in one frame, all at once. Pixels and degrees.
struct MapControlGesture {
  glm::vec2 startPosition{0}, position{0};  // of the fingers' middle
  glm::vec2 drag{0};                        // its movement
  float pinch = 0;                          // above 0: the fingers spread
  float gap = 0;                            // between the fingers
  float twist = 0;                          // counter-clockwise
};

// Turns two fingers into a stream of MapControlGesture, from the moment at which they have clearly moved
// until one of them lifts or a third one comes.
class MapControlRecognizer : public engine::Component {
 public:
  // -- How far the fingers must go before it begins, each way by itself
  float moveTolerance = .25f;  // centimetres, the mean of both
  float minDistance = .25f;    // centimetres
  float minRotation = 1;       // degrees
  // A drag counts only while both fingers go the same way.
  bool needsSameDirection = false;
  // The fingers go opposite ways when the cosine between them is below this.
  float minDot = -.7f;

  engine::Event<const MapControlGesture&> onMapControl;

  void OnUpdate() override;
  void OnDisable() override { running_ = false; }

 private:
  using Fingers = std::array<const engine::Finger*, 2>;
  bool CanBegin(const Fingers& fingers) const;
  void Recognize(const Fingers& fingers);

  bool running_ = false;
  glm::vec2 lastPosition_{0};  // up to which drags have been told
  MapControlGesture gesture_;
};

}  // namespace ui
