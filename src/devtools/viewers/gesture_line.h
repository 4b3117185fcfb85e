#pragma once

#include <string>
#include <vector>

#include "engine/render/ribbon.h"

namespace devtools {

struct Gesture {
  std::string name;
  std::vector<glm::vec2> points;  // around 0, about as wide as 1
};
// The gestures in assets/devtools/gestures.json.
std::vector<Gesture> ReadGestures();

// The way of a finger over the screen, in the middle of the camera's picture and before everything in it.
class GestureLine : public engine::LineView {
 public:
  float m_Scale = 384;  // pixels for a unit of the gesture

  void Render(std::vector<glm::vec2> gesture) { gesture_ = std::move(gesture); }
  void ResetPoint() { gesture_.clear(); }

  void OnCreate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  std::vector<glm::vec2> gesture_;
};

}  // namespace devtools
