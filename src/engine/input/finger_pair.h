#pragma once

#include <array>
#include <glm/vec2.hpp>

namespace engine {

// FingerPair simulates two opposite fingers for a player with a mouse, so that the map's two-finger gestures
// work as on a phone. The wheel moves them apart or together, and Ctrl+drag turns them around their middle, a
// little each frame. Their middle never moves, as that would count as a drag. Owned by Input.
class FingerPair {
 public:
  void SetPixelsPerCentimetre(float value) { scale_ = value; }

  void Spread(glm::vec2 middle, float notches);  // the fingers lift some time after the last notch
  void Grip(glm::vec2 middle);                   // the fingers stay down until LetGo
  void Turn(float pixels);                       // above 0: counter-clockwise
  void LetGo();

  void Step(float seconds);
  bool down() const { return down_; }
  bool gripped() const { return gripped_; }
  std::array<glm::vec2, 2> positions() const;

 private:
  void PutDown(glm::vec2 middle);

  float scale_ = 1;
  glm::vec2 middle_{0};
  float gap_ = 0;     // centimetres
  float angle_ = 0;   // degrees
  float spread_ = 0;  // centimetres still to go
  float turn_ = 0;    // degrees still to go
  float idle_ = 0;    // seconds without a notch
  bool down_ = false;
  bool fresh_ = false;  // fingers don't move in the frame in which they touch
  bool gripped_ = false;
};

}  // namespace engine
