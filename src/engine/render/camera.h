#pragma once

#include <array>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>

#include "engine/render/ray.h"
#include "engine/render/renderer.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace engine {

struct Bounds;

// Draws the layers of its mask from the place of its object, looking along +z. Points on the screen are in
// pixels from the lower left corner, points in the viewport go from 0 to 1; their z is the distance ahead.
class Camera : public Component {
 public:
  // The first enabled camera whose `isMain` is set, or none.
  static Camera* Main();
  // The enabled ones in drawing order.
  static const std::vector<Camera*>& All();

  bool isMain = false;
  int drawOrder = 0;  // rising
  std::uint32_t cullingMask = ~0u;
  Clear clear = Clear::Colour;
  glm::vec4 background{0, 0, 0, 1};
  float fieldOfView = 60;  // from bottom to top, degrees
  float aspect = 0;        // width to height; 0: that of the target
  float nearPlane = .3f, farPlane = 1000;
  bool orthographic = false;
  float orthographicSize = 5;      // half the height
  glm::vec4 viewport{0, 0, 1, 1};  // the part of the target: left, bottom, width, height
  Target target;
  // Below 1 it draws so much smaller, and spreads that over the target: for slow machines. Only one that
  // clears the colours can.
  float resolution = 1;
  CommandList commands;  // run after it has drawn
  Event<Camera&> beforeDrawing, afterDrawing;

  float aspectRatio() const;
  glm::mat4 viewMatrix() const;
  glm::mat4 projection() const;

  glm::vec3 WorldToViewport(const glm::vec3& world) const;
  glm::vec3 WorldToScreen(const glm::vec3& world) const;
  glm::vec3 ScreenToWorld(const glm::vec3& screen) const;
  Ray ScreenRay(glm::vec2 screen) const;
  // East and north of a way that is told as it looks in the picture: to the right, and away from the viewer.
  glm::vec2 WayOnGround(glm::vec2 inPicture) const;
  // The corners of what it sees at a distance, relative to its object: lower left, upper left, upper right,
  // lower right.
  std::array<glm::vec3, 4> FrustumCorners(float distance) const;
  // Whether a box in the world may be in view.
  bool Sees(const Bounds& world) const;

  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
