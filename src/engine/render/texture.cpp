#include "engine/render/texture.h"

#include <algorithm>

namespace engine {

Texture::Texture(int width, int height, PixelFormat format)
    : width(width),
      height(height),
      format(format),
      pixels(static_cast<std::size_t>(width) * height * (format == PixelFormat::Rgba8 ? 4 : 1)) {}

std::shared_ptr<Texture> Texture::Drawn(int width, int height, PixelFormat format, Filter filter) {
  auto texture = std::make_shared<Texture>(0, 0, format);
  texture->width = width;
  texture->height = height;
  texture->filter = filter;
  texture->drawn = true;
  return texture;
}

void Texture::Changed(int firstRow, int endRow) {
  dirtyFirst = dirtyEnd > dirtyFirst ? std::min(dirtyFirst, firstRow) : firstRow;
  dirtyEnd = std::max(dirtyEnd, endRow);
}

}  // namespace engine
