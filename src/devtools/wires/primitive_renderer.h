#pragma once

#include "engine/render/ribbon.h"

namespace devtools {

enum class PrimitiveType { SPHERE, BOX, CAPSULE };

// A shape in the space of its object. Signs of the size don't matter.
struct Primitive {
  PrimitiveType type = PrimitiveType::SPHERE;
  glm::vec3 centre{0};
  // A sphere's radius is the largest of them. A capsule stands upright: x or z is its radius, y its height
  // from end to end.
  glm::vec3 size{1};
};

inline constexpr glm::vec4 kWireColour(.56f, 1, .588f, .702f);

// The lines of a shape that stands at a place in the world. What lies behind a round one is paler.
void AddWires(engine::Mesh& mesh, const engine::Camera& camera, const glm::mat4& place,
              const Primitive& primitive, const glm::vec4& colour = kWireColour);

// Draws a shape where its object is.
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
