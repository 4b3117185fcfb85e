#pragma once

#include <memory>

#include "engine/render/mesh.h"

namespace field {

constexpr float kSkyRadius = 600;  // within the far plane of every camera

// Create the parts of the sky: coloured meshes around the camera, all at the same distance. North is +z.
// Parts with many shapes are in pieces, because only a few of them are in view.
using SkyPieces = std::vector<std::shared_ptr<const engine::Mesh>>;
std::shared_ptr<const engine::Mesh> PaintSky(bool night);  // from the ground up to the top
std::shared_ptr<const engine::Mesh> PaintStars();          // stars and moon
SkyPieces PaintClouds();
std::shared_ptr<const engine::Mesh> PaintMountain();  // Mount Fuji in the north
SkyPieces PaintHills();                               // all around

}  // namespace field
