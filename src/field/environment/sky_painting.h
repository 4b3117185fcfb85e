#pragma once

#include <memory>
#include <vector>

#include "engine/render/mesh.h"

namespace field {

constexpr float kSkyRadius = 600;  // within the far plane of every camera

// Create the parts of the sky: coloured meshes around the camera, all at the same distance. North is +z. What
// has many shapes is in pieces, because only a few of them are in view.
using SkyPieces = std::vector<std::shared_ptr<const engine::Mesh>>;
SkyPieces PaintSky(bool night);  // from the ground up to the top
SkyPieces PaintStars();          // stars and moon
SkyPieces PaintMountain();       // Mount Fuji in the north
SkyPieces PaintClouds();         // all around, but not before the mountain
SkyPieces PaintHills();          // all around, lower before the mountain

}  // namespace field
