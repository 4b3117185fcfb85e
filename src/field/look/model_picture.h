#pragma once

#include <glm/vec2.hpp>
#include <memory>

#include "engine/render/texture.h"
#include "field/meshes/props.h"

namespace field {

struct PictureView {
  float pitch = 24, yaw = 28;  // degrees; from the south, above, and a little from one side
  int outline = 3;             // pixels of white around it, as a sticker has; 0: none
};

// What a picture shows of the plane across the view, in the model's units; the model's foot is its origin.
struct PictureFrame {
  glm::vec2 middle;
  float width;
};
PictureFrame FrameOf(const PropMesh& model, int pixels, const PictureView& view = {});

// A picture of a model on nothing, as large as it fits: icons look like what stands on the street.
std::shared_ptr<engine::Texture> DrawPicture(const PropMesh& model, int pixels, const PictureView& view = {});

}  // namespace field
