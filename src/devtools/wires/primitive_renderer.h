#pragma once

#include "engine/render/ribbon.h"

namespace devtools {

enum class PrimitiveType { SPHERE, BOX, CAPSULE };

// A sphere, box or capsule in the coordinates of its object. A negative size counts as positive.
struct Primitive {
  PrimitiveType type = PrimitiveType::SPHERE;
  glm::vec3 centre{0};
  // The radius of a sphere is the largest of the three numbers. A capsule stands upright: x or z is its
  // radius, y its height from end to end.
  glm::vec3 size{1};
};

inline constexpr glm::vec4 kWireColour(.56f, 1, .588f, .702f);

// Adds the lines of a shape that stands at a place in the world. Lines on the far side of a round shape are
// paler.
void AddWires(engine::Mesh& mesh, const engine::Camera& camera, const glm::mat4& place,
              const Primitive& primitive, const glm::vec4& colour = kWireColour);

// Draws a shape at the position of its object.
class PrimitiveRenderer : public engine::Drawable {
 public:
  explicit PrimitiveRenderer(const Primitive& primitive) : primitive(primitive) {}

  Primitive primitive;
  glm::vec4 lineColour = kWireColour;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  std::shared_ptr<engine::Mesh> mesh_ = std::make_shared<engine::Mesh>();
};

}  // namespace devtools
