#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/render/texture.h"

namespace engine {

// What a PNG or JPEG file says of itself, before memory is taken for it.
struct PictureHead {
  int width = 0, height = 0;  // 0: it is neither
  int orientation = 1;        // how the camera was held, as cameras number it: 1 is upright
  bool isForPrint = false;    // of four inks
};
PictureHead ReadPictureHead(std::span<const std::uint8_t> data);
// The head of a TGA file, which can be told only by its name.
PictureHead ReadTgaHead(std::span<const std::uint8_t> data);

// Turns a picture as its orientation asks for.
std::shared_ptr<Texture> Upright(std::shared_ptr<Texture> picture, int orientation);

}  // namespace engine
