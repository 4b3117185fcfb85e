#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/render/drawable.h"
#include "field/meshes/props.h"

namespace field {

// One part of a small model. The models on the map are lists of these, from the ground up. They have few
// colours and round corners, and are larger than life, so that they are recognisable from above.
struct Solid {
  enum Shape {
    Ball,
    Cone,
    Post,  // a round post
    Box,
    Soft,  // a box with round corners
  } shape;
  glm::vec3 foot;  // the middle of the solid's lower side
  glm::vec3 size;
  int colour;            // 0xRRGGBB
  glm::vec3 turn{0};     // degrees around the foot: pitch, yaw, roll
  glm::vec2 top{1, 1};   // a box narrows to this share of its width and depth: roofs, ramps
  float upright = .5f;   // Soft only: 1 makes a ball as seen from the side, towards 0 the corners fill up
  float around = .6f;    // Soft only: the same roundness, as seen from above
  bool shines = false;   // whether the solid glows at night
  bool isAside = false;  // whether it lies beside the model, whose size and shadow then leave it out
};

constexpr Solid Shining(Solid solid) {
  solid.shines = true;
  return solid;
}

// Returns both models as one.
inline std::vector<Solid> With(std::vector<Solid> model, const std::vector<Solid>& more) {
  model.insert(model.end(), more.begin(), more.end());
  return model;
}

// The level of detail of a model: Fine is for models close to the camera, Plain for those farther away.
enum class Detail { Fine, Plain };

PropMesh BuildModel(std::span<const Solid> solids, Detail detail = Detail::Fine);
std::shared_ptr<engine::Mesh> ToMesh(PropMesh model);
// Shows a model at the object's place, lit by the scene's lights.
void AddModel(engine::Object& object, PropMesh model);

}  // namespace field
