#pragma once

#include <glm/vec2.hpp>
#include <memory>

#include "engine/render/texture.h"
#include "field/meshes/props.h"

namespace field {

struct PictureView {
  float pitch = 24, yaw = 28;  // the view in degrees: from the south, above, and a little from one side
  int outline = 3;             // pixels of a white border, as stickers have; 0: none
};

// The part of a model that its picture shows, on the plane across the view. In the model's units, with its
// foot as the origin.
struct PictureFrame {
  glm::vec2 middle;
  float width;
};
PictureFrame FrameOf(const PropMesh& model, int pixels, const PictureView& view = {});

// Draws a model as large as it fits, on a transparent background. Icons drawn this way look like the models
// on the street.
std::shared_ptr<engine::Texture> DrawPicture(const PropMesh& model, int pixels, const PictureView& view = {});

}  // namespace field
