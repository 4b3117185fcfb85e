#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <vector>

#include "engine/render/texture.h"

namespace engine {

// Pictures from outside: PNG or JPEG, up to 8,192 pixels a side, turned upright. A broken one gives nothing
// and one line in the log, which calls it `name`.
std::shared_ptr<Texture> DecodePicture(std::span<const std::uint8_t> data, std::string_view name);
std::shared_ptr<Texture> ReadPicture(const std::filesystem::path& file);  // also TGA

std::vector<std::uint8_t> EncodePng(const Texture& picture);
bool WritePng(const std::filesystem::path& file, const Texture& picture);
std::vector<std::uint8_t> EncodeJpeg(const Texture& picture, int quality = 85);

// Bilinear; to a smaller size, the mean of the pixels that fall together.
std::shared_ptr<Texture> Resized(const Texture& picture, int width, int height);

}  // namespace engine
