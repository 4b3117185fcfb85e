#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "server/town/shape.h"

namespace town {

struct Colour {
  uint8_t red, green, blue;
  uint8_t alpha = 255;
};

// A small canvas that fills polygons and becomes a PNG file. It is painted at twice its size and smoothed
// when it is written.
class Canvas {
 public:
  Canvas(int width, int height, Colour ground);

  void Fill(const Ring& ring, Colour colour);  // in pixels, y downwards
  std::string Png() const;

 private:
  int width_, height_;
  std::vector<Colour> pixels_;
};

}  // namespace town
