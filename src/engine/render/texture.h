#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

// What a renderer keeps on the graphics card for a texture or mesh; freed with its owner.
struct GpuResource {
  virtual ~GpuResource() = default;
};

enum class PixelFormat { Rgba8, R8 };
enum class Filter { Point, Linear };
enum class Wrap { Clamp, Repeat };

// A picture in memory, first row at the top. Change the pixels, then call Changed.
struct Texture {
  Texture(int width, int height, PixelFormat format = PixelFormat::Rgba8);

  int width, height;
  PixelFormat format;
  Filter filter = Filter::Linear;
  Wrap wrap = Wrap::Clamp;
  std::vector<std::uint8_t> pixels;

  void Changed() { ++version; }
  // Only these rows changed: enough for an atlas that fills up.
  void Changed(int firstRow, int endRow);

  std::uint32_t version = 1;
  int dirtyFirst = 0, dirtyEnd = 0;
  mutable std::shared_ptr<GpuResource> gpu;
};

}  // namespace engine
