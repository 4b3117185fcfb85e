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

// A small canvas that fills polygons and becomes a picture. It draws at twice the size and scales down at the
// end, for smooth edges.
class Canvas {
 public:
  Canvas(int width, int height, Colour ground);
  Canvas(Canvas&&) = default;
  ~Canvas();

  void Fill(const Ring& ring, Colour colour);  // in pixels; y points down
  std::vector<uint8_t> Pixels() const;         // of the finished picture: red, green, blue, alpha
  std::string Png() const;
  int width() const { return width_; }
  int height() const { return height_; }

 private:
  void Smooth(int row, uint8_t* pixel) const;

  int width_, height_;
  std::vector<Colour> pixels_;
};

// Draws shapes on a canvas in coordinates of its own, with a chosen origin and unit.
class Brush {
 public:
  Brush(Canvas& canvas, Vec corner, double unit) : canvas_(canvas), corner_(corner), unit_(unit) {}

  void Fill(const Ring& ring, Colour colour);
  void Bar(double left, double top, double right, double bottom, Colour colour);
  void Disc(Vec centre, double radius, Colour colour) { Oval(centre, {radius, radius}, colour); }
  void Oval(Vec centre, Vec radius, Colour colour);

 private:
  Canvas& canvas_;
  Vec corner_;  // the origin in pixels
  double unit_;
};

}  // namespace town
