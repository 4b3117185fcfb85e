#include "server/town/canvas.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace town {

namespace {

constexpr int kFine = 2;

void AppendNumber(std::string& out, uint32_t value) {
  for (int shift = 24; shift >= 0; shift -= 8) out.push_back(char(value >> shift));
}

void AppendChunk(std::string& file, const std::string& type, const std::string& data) {
  AppendNumber(file, uint32_t(data.size()));
  const std::string content = type + data;
  file += content;
  AppendNumber(file,
               uint32_t(crc32(0, reinterpret_cast<const Bytef*>(content.data()), uInt(content.size()))));
}

// Keeps the memory of the last picture, for the next one that this thread draws.
thread_local std::vector<Colour> spare;

}  // namespace

Canvas::Canvas(int width, int height, Colour ground)
    : width_(width), height_(height), pixels_(std::exchange(spare, {})) {
  pixels_.assign(size_t(width) * height * kFine * kFine, ground);
}

Canvas::~Canvas() { spare = std::move(pixels_); }

void Canvas::Fill(const Ring& ring, Colour colour) {
  if (ring.empty()) return;
  const int wide = width_ * kFine, high = height_ * kFine;
  const Box box = BoundsOf(ring);
  const int top = std::max(0, int(std::floor(box.low.y * kFine)));
  const int bottom = std::min(high - 1, int(std::ceil(box.high.y * kFine)));
  std::vector<double> crossings;
  for (int row = top; row <= bottom; ++row) {
    const double y = (row + 0.5) / kFine;
    crossings.clear();
    for (size_t i = 0, j = ring.size() - 1; i < ring.size(); j = i++) {
      const Vec a = ring[i], b = ring[j];
      if ((a.y > y) != (b.y > y)) crossings.push_back((a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y)) * kFine);
    }
    std::sort(crossings.begin(), crossings.end());
    for (size_t i = 0; i + 1 < crossings.size(); i += 2) {
      const int from = int(std::clamp(std::round(crossings[i]), 0.0, double(wide)));
      const int to = int(std::clamp(std::round(crossings[i + 1]), 0.0, double(wide)));
      std::fill(pixels_.begin() + row * wide + from, pixels_.begin() + row * wide + to, colour);
    }
  }
}

void Canvas::Smooth(int row, uint8_t* pixel) const {
  const size_t wide = size_t(width_) * kFine;
  const Colour* fine = &pixels_[row * kFine * wide];
  for (int x = 0; x < width_; ++x, fine += kFine) {
    int red = 0, green = 0, blue = 0, alpha = 0;  // colours are weighted by their opacity
    for (int i = 0; i < kFine * kFine; ++i) {
      const Colour& c = fine[i / kFine * wide + i % kFine];
      red += c.red * c.alpha;
      green += c.green * c.alpha;
      blue += c.blue * c.alpha;
      alpha += c.alpha;
    }
    const int share = std::max(alpha, 1);
    *pixel++ = uint8_t(red / share);
    *pixel++ = uint8_t(green / share);
    *pixel++ = uint8_t(blue / share);
    *pixel++ = uint8_t(alpha / (kFine * kFine));
  }
}

std::vector<uint8_t> Canvas::Pixels() const {
  const size_t length = size_t(width_) * 4;
  std::vector<uint8_t> pixels(length * height_);
  for (int row = 0; row < height_; ++row) Smooth(row, &pixels[row * length]);
  return pixels;
}

std::string Canvas::Png() const {
  const size_t length = 1 + size_t(width_) * 4;  // each row begins with a byte for its PNG filter: 0
  std::string rows(length * height_, '\0');
  for (int row = 0; row < height_; ++row) Smooth(row, reinterpret_cast<uint8_t*>(&rows[row * length + 1]));
  uLongf size = compressBound(uLong(rows.size()));
  std::string packed(size, '\0');
  compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(rows.data()),
            uLong(rows.size()), 1);
  packed.resize(size);

  std::string file = "\x89PNG\r\n\x1a\n", header;
  AppendNumber(header, uint32_t(width_));
  AppendNumber(header, uint32_t(height_));
  header += std::string("\x08\x06\x00\x00\x00", 5);  // 8 bits for each channel: red, green, blue, alpha
  AppendChunk(file, "IHDR", header);
  AppendChunk(file, "IDAT", packed);
  AppendChunk(file, "IEND", "");
  return file;
}

void Brush::Fill(const Ring& ring, Colour colour) {
  Ring pixels;
  for (Vec p : ring) pixels.push_back(corner_ + p * unit_);
  canvas_.Fill(pixels, colour);
}

void Brush::Bar(double left, double top, double right, double bottom, Colour colour) {
  Fill({{left, top}, {right, top}, {right, bottom}, {left, bottom}}, colour);
}

void Brush::Oval(Vec centre, Vec radius, Colour colour) {
  constexpr int kCorners = 48;
  Ring ring;
  for (int i = 0; i < kCorners; ++i) {
    const double turn = i * 2 * std::numbers::pi / kCorners;
    ring.push_back(centre + Vec{std::cos(turn) * radius.x, std::sin(turn) * radius.y});
  }
  Fill(ring, colour);
}

}  // namespace town
