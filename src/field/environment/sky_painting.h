#pragma once

#include <memory>

#include "engine/render/mesh.h"

namespace field {

// What the sky is painted of: coloured meshes around the eye, all as far away. North is ahead.
std::shared_ptr<const engine::Mesh> PaintSky(bool night);  // from below the horizon up to the top
std::shared_ptr<const engine::Mesh> PaintStars();          // with the moon
std::shared_ptr<const engine::Mesh> PaintClouds();
std::shared_ptr<const engine::Mesh> PaintMountain();  // in the north

}  // namespace field
