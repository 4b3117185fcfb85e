#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <vector>

#include "engine/render/texture.h"

namespace engine {

// Decodes a PNG or JPEG picture of up to 8,192 pixels per side, and turns it upright. Returns null for a
// broken picture, which is logged under `name`.
std::shared_ptr<Texture> DecodePicture(std::span<const std::uint8_t> data, std::string_view name);
std::shared_ptr<Texture> ReadPicture(const std::filesystem::path& file);  // reads TGA files, too

std::vector<std::uint8_t> EncodePng(const Texture& picture);
bool WritePng(const std::filesystem::path& file, const Texture& picture);
std::vector<std::uint8_t> EncodeJpeg(const Texture& picture, int quality = 85);

// Returns a picture in another size. Enlarging is bilinear; in a smaller picture, a pixel is the mean of
// those that it covers.
std::shared_ptr<Texture> Resized(const Texture& picture, int width, int height);

}  // namespace engine
