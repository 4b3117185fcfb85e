#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/render/texture.h"

namespace engine {

// Properties from the header of a PNG or JPEG file, read before memory is allocated for the picture.
struct PictureHead {
  int width = 0, height = 0;  // 0: neither PNG nor JPEG
  int orientation = 1;        // as in Exif data, 1 to 8; 1 is upright
  bool isForPrint = false;    // CMYK
};
PictureHead ReadPictureHead(std::span<const std::uint8_t> data);
// Reads the header of a TGA file. This format can only be recognised by the file's name.
PictureHead ReadTgaHead(std::span<const std::uint8_t> data);

// Returns the picture turned upright. `orientation` is the one in its header.
std::shared_ptr<Texture> Upright(std::shared_ptr<Texture> picture, int orientation);

}  // namespace engine
