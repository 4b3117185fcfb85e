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

// Camera draws the layers of its cullingMask from the position of its object, looking along +z. Points on the
// screen are in pixels from the lower left corner, and points in the viewport go from 0 to 1. Their z is the
// distance in front of the camera.
class Camera : public Component {
 public:
  // Returns the first enabled camera whose `isMain` is set, or null.
  static Camera* Main();
  // Returns the enabled cameras in drawing order.
  static const std::vector<Camera*>& All();

  bool isMain = false;
  int drawOrder = 0;  // cameras draw in ascending order
  std::uint32_t cullingMask = ~0u;
  Clear clear = Clear::Colour;
  glm::vec4 background{0, 0, 0, 1};
  float fieldOfView = 60;  // degrees from the bottom to the top of the picture
  float aspect = 0;        // width / height; 0: that of the target
  float nearPlane = .3f, farPlane = 1000;
  bool orthographic = false;
  float orthographicSize = 5;      // half the height of the picture, in world units
  glm::vec4 viewport{0, 0, 1, 1};  // the part of the target: left, bottom, width, height
  Target target;
  // Scale of the resolution. Below 1, the camera draws a smaller picture and enlarges it, for slow machines.
  // This only works for a camera that clears the colours.
  float resolution = 1;
  CommandList commands;  // run after the camera has drawn
  Event<Camera&> beforeDrawing, afterDrawing;

  float aspectRatio() const;
  glm::mat4 viewMatrix() const;
  glm::mat4 projection() const;

  glm::vec3 WorldToViewport(const glm::vec3& world) const;
  glm::vec3 WorldToScreen(const glm::vec3& world) const;
  glm::vec3 ScreenToWorld(const glm::vec3& screen) const;
  Ray ScreenRay(glm::vec2 screen) const;
  // Converts a direction in the picture (to the right, and away from the viewer) to one on the ground (east,
  // north).
  glm::vec2 WayOnGround(glm::vec2 inPicture) const;
  // Returns the corners of the area that the camera sees at a distance, relative to its object: lower left,
  // upper left, upper right, lower right.
  std::array<glm::vec3, 4> FrustumCorners(float distance) const;
  // Whether a box in the world may be in view.
  bool Sees(const Bounds& world) const;

  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
