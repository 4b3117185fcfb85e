#pragma once

#include <string>
#include <vector>

#include "engine/render/ribbon.h"

namespace devtools {

struct Gesture {
  std::string name;
  std::vector<glm::vec2> points;  // centred at 0, about 1 wide
};
// Reads the gestures in assets/devtools/gestures.json.
std::vector<Gesture> ReadGestures();

// Draws a finger's path in the middle of the camera's picture, in front of everything else.
class GestureLine : public engine::LineView {
 public:
  float m_Scale = 384;  // pixels per unit of the gesture

  void Render(std::vector<glm::vec2> gesture) { gesture_ = std::move(gesture); }
  void ResetPoint() { gesture_.clear(); }

  void OnCreate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  std::vector<glm::vec2> gesture_;
};

}  // namespace devtools
