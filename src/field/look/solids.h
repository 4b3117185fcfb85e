#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/render/drawable.h"
#include "field/meshes/props.h"

namespace field {

// One part of a small model. The models of the town are lists of these, from the ground up: few colours,
// round corners, larger than life, so that they read from above.
struct Solid {
  enum Shape {
    Ball,
    Cone,
    Post,  // round
    Box,
    Soft,  // a box with round corners
  } shape;
  glm::vec3 foot;  // the middle of its lower side
  glm::vec3 size;
  int colour;           // 0xRRGGBB
  glm::vec3 turn{0};    // degrees around the foot: pitch, yaw, roll
  glm::vec2 top{1, 1};  // a box narrows to this share of its width and depth: roofs, ramps
  float upright = .5f;  // a soft one: 1 makes it a ball as seen from the side, towards 0 it fills the corners
  float around = .6f;   // the same as seen from above
  bool shines = false;  // by itself, at night
};

constexpr Solid Shining(Solid solid) {
  solid.shines = true;
  return solid;
}

// Both models as one.
inline std::vector<Solid> With(std::vector<Solid> model, const std::vector<Solid>& more) {
  model.insert(model.end(), more.begin(), more.end());
  return model;
}

// How many triangles a model is worth: close to the camera, or across the street.
enum class Detail { Fine, Plain };

PropMesh BuildModel(std::span<const Solid> solids, Detail detail = Detail::Fine);
std::shared_ptr<engine::Mesh> ToMesh(PropMesh model);
// Shows it where the object is, under the scene's lights.
void AddModel(engine::Object& object, PropMesh model);

}  // namespace field
