#pragma once

#include <span>

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"

namespace engine {

struct RibbonPoint {
  glm::vec3 at;
  float width;
  glm::vec4 colour;
};
// Adds a band through points in the world. The band faces the camera.
void AddRibbon(Mesh& mesh, const Camera& camera, std::span<const RibbonPoint> points);

// Returns the blended material that components use if none is set.
const std::shared_ptr<const Material>& PlainBlended();

// A line through points, with a colour and width that go from start to end.
class LineView : public Drawable {
 public:
  std::vector<glm::vec3> points;
  bool closed = false;
  float startWidth = 1, endWidth = 1;
  glm::vec4 startColour{1}, endColour{1};
  std::shared_ptr<const Material> material;

 protected:
  void AddItems(const Camera& camera, std::vector<DrawItem>& items) override;

 private:
  std::shared_ptr<Mesh> mesh_ = std::make_shared<Mesh>();
};

// The band that an object leaves behind on its way.
class Trail : public Drawable {
 public:
  float lifetime = 1;  // seconds for which a point stays
  float width = 1, widthMultiplier = 1;
  glm::vec4 startColour{1}, endColour{1, 1, 1, 0};  // colours at the object, and at the other end
  float step = .1f;                                 // least distance between two points
  std::shared_ptr<const Material> material;

  void Clear() { points_.clear(); }
  std::size_t pointCount() const { return points_.size(); }

  void OnLateUpdate() override;
  void OnDisable() override;

 protected:
  void AddItems(const Camera& camera, std::vector<DrawItem>& items) override;

 private:
  struct Point {
    glm::vec3 at;
    float age;
  };
  std::vector<Point> points_;  // oldest first
  std::shared_ptr<Mesh> mesh_ = std::make_shared<Mesh>();
};

}  // namespace engine
