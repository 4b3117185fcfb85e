#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

// Data that a renderer keeps on the graphics card for a texture or mesh. It is freed with its owner.
struct GpuResource {
  virtual ~GpuResource() = default;
};

enum class PixelFormat {
  Rgba8,
  R8,       // one channel: the alpha of white pixels or, in a texture that cameras draw into, red
  Depth24,  // depth, only for textures that cameras draw into
};
enum class Filter { Point, Linear };
enum class Wrap { Clamp, Repeat };

// A picture in memory, first row at the top; in texture coordinates (0, 0) is its lower left corner. Change
// the pixels, then call Changed.
struct Texture {
  Texture(int width, int height, PixelFormat format = PixelFormat::Rgba8);
  // A texture that cameras draw into; it has no pixels in memory.
  static std::shared_ptr<Texture> Drawn(int width, int height, PixelFormat format,
                                        Filter filter = Filter::Linear);

  int width, height;
  PixelFormat format;
  Filter filter = Filter::Linear;
  Wrap wrap = Wrap::Clamp;
  bool drawn = false;
  std::vector<std::uint8_t> pixels;

  void Changed() { ++version; }
  // Marks only some rows as changed, which is enough for an atlas that fills up.
  void Changed(int firstRow, int endRow);

  std::uint32_t version = 1;
  mutable int dirtyFirst = 0, dirtyEnd = 0;  // changed rows that no renderer has uploaded yet
  mutable std::shared_ptr<GpuResource> gpu;
};

}  // namespace engine
