#include "ui/theme/shapes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <map>
#include <sstream>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

namespace App::UI::Theme {

using engine::Sprite;
using engine::Texture;

namespace {

constexpr float kPixels = 2;  // for a unit of the canvas

// A white square picture whose alpha is asked for at the middle of each pixel, in units from the upper left.
std::shared_ptr<Sprite> Draw(float size, const std::function<float(glm::vec2)>& alpha) {
  const int pixels = static_cast<int>(std::ceil(size * kPixels));
  auto texture = std::make_shared<Texture>(pixels, pixels);
  std::uint8_t* p = texture->pixels.data();
  for (int y = 0; y < pixels; ++y) {
    for (int x = 0; x < pixels; ++x) {
      *p++ = 255, *p++ = 255, *p++ = 255;
      *p++ = std::lround(255 * std::clamp(alpha((glm::vec2(x, y) + .5f) / kPixels), 0.f, 1.f));
    }
  }
  auto sprite = std::make_shared<Sprite>(texture);
  sprite->pixelsPerUnit *= kPixels;
  return sprite;
}

// The part of a pixel that a shape covers, whose edge is this far away; negative within.
float Covered(float distance) { return .5f - distance * kPixels; }

// A sliced sprite of a rounded square, told the distance from the square's edge.
std::shared_ptr<Sprite> DrawSquare(float radius, float margin, const std::function<float(float)>& alpha) {
  const float half = radius + 1;  // a straight piece remains to be stretched
  auto sprite = Draw((half + margin) * 2, [&](glm::vec2 at) {
    const glm::vec2 beyond = glm::abs(at - (half + margin)) - (half - radius);
    const float outside = glm::length(glm::max(beyond, 0.f));
    return alpha(outside + std::min(std::max(beyond.x, beyond.y), 0.f) - radius);
  });
  sprite->border = glm::vec4((radius + margin) * kPixels);
  return sprite;
}

// One sprite for all who show the same shape.
std::shared_ptr<Sprite> Shared(std::string_view shape, float size, float width,
                               const std::function<std::shared_ptr<Sprite>()>& make) {
  static std::map<std::tuple<std::string_view, float, float>, std::weak_ptr<Sprite>> all;
  std::weak_ptr<Sprite>& known = all[{shape, size, width}];
  std::shared_ptr<Sprite> sprite = known.lock();
  if (sprite == nullptr) known = sprite = make();
  return sprite;
}

// Drawings on a field of 24 by 24, y down. M begins a line at a point, L goes on to one, Z back to the
// beginning; O is a circle: middle, radius; A an arc: middle, radius, from and to in degrees, clockwise from
// the right.
constexpr std::array<const char*, static_cast<std::size_t>(Icon::kCount)> kDrawings{
    "M 6 6 L 18 18 M 18 6 L 6 18",                                                          // Close
    "M 5 12.5 L 10 17.5 L 19 7",                                                            // Check
    "M 15 5 L 8 12 L 15 19",                                                                // Back
    "M 9 5 L 16 12 L 9 19",                                                                 // Next
    "M 4.5 7 L 19.5 7 M 4.5 12 L 19.5 12 M 4.5 17 L 19.5 17",                               // Menu
    "M 12 5 L 12 19 M 5 12 L 19 12",                                                        // Plus
    "M 5 12 L 19 12",                                                                       // Minus
    "M 4 7 L 9 7 O 11.5 7 2.5 M 14 7 L 20 7 M 4 17 L 10 17 O 12.5 17 2.5 M 15 17 L 20 17",  // Settings
    "A 12 9.5 6.5 150 390 L 12 21 Z O 12 9.5 2",                                            // Place
    "O 13.5 4.5 1.8 M 12.5 9 L 11.5 14 L 14.5 17 L 15 21 M 11.5 14 L 9.5 18 L 7 20.5 "
    "M 8 12.5 L 9 9.8 L 12.5 9 L 14.5 12 L 17.5 12.5",                                      // Walk
    "M 8 5 L 16 5 L 20.5 10 L 12 20 L 3.5 10 Z M 3.5 10 L 20.5 10 M 9 10 L 12 20 L 15 10",  // Stone
    "M 12 3.5 L 14.6 9 L 20.5 9.8 L 16.2 14 L 17.3 20 L 12 17.1 L 6.7 20 L 7.8 14 L 3.5 9.8 L 9.4 9 "
    "Z",  // Star
    "M 4.5 11 L 4.5 20 L 19.5 20 L 19.5 11 M 3.5 7.5 L 20.5 7.5 L 20.5 11 L 3.5 11 Z M 12 7.5 L 12 "
    "20 "
    "M 12 7.5 L 8 3.5 M 12 7.5 L 16 3.5",                                              // Gift
    "M 3.5 6 L 20.5 6 L 20.5 18.5 L 3.5 18.5 Z M 3.5 7 L 12 13.5 L 20.5 7",            // Mail
    "O 12 12 8.5 M 12 11.5 L 12 16.5 M 12 7.8 L 12 7.8",                               // Info
    "O 12 12 8.5 A 12 9.8 2.4 180 405 L 12 13.2 M 12 16.6 L 12 16.6",                  // Help
    "M 5 11 L 19 11 L 19 20 L 5 20 Z M 8 11 L 8 8 A 12 8 4 180 360 L 16 11",           // Lock
    "O 12 8 4 A 12 21.5 7.5 200 340",                                                  // Person
    "O 12 12 8.5 M 15.5 8.5 L 13.2 13.2 L 8.5 15.5 L 10.8 10.8 Z",                     // Compass
    "M 20 4 L 11 13 M 8.5 13 L 11 15.5 L 9.5 18.5 L 4.5 20 L 6 14.8 Z",                // Brush
    "M 3 4.5 L 6 4.5 L 8.5 15 L 18 15 L 20.5 7.5 L 6.8 7.5 O 9.5 19 1.2 O 17 19 1.2",  // Shop
    "O 10.5 10.5 6 M 15 15 L 20 20",                                                   // Search
    "M 5 19 L 6 15 L 16 5 L 19 8 L 9 18 Z",                                            // Pen
    "M 4.5 7 L 19.5 7 M 9 7 L 9 4 L 15 4 L 15 7 M 6.5 7 L 7.5 20 L 16.5 20 L 17.5 7",  // Bin
    "A 12 12 7.5 -20 290 M 19.5 4.5 L 19 9.5 L 14 9",                                  // Again
    "A 8 9 4 150 325 A 16 9 4 215 390 L 12 20 L 4.6 11",                               // Heart
    "O 12 12 8.5 M 12 7 L 12 12 L 15.5 14",                                            // Clock
    "A 12 7 3.2 130 410 L 14 13 L 18.5 13 L 18.5 17 L 5.5 17 L 5.5 13 L 10 13 Z M 5.5 20.5 L 18.5 "
    "20.5",                                                                                 // Stamp
    "M 5 8.5 L 19 8.5 L 20 20 L 4 20 Z M 8.5 11 L 8.5 7.5 A 12 7.5 3.5 180 360 L 15.5 11",  // Bag
};

struct Segment {
  glm::vec2 a, b;
};

std::vector<Segment> Read(const char* drawing) {
  std::vector<Segment> segments;
  glm::vec2 at(0), first(0);
  const auto lineTo = [&](glm::vec2 to) { segments.push_back({std::exchange(at, to), to}); };
  std::istringstream in(drawing);
  for (char command; in >> command;) {
    glm::vec2 p(0);
    if (command == 'Z') {
      lineTo(first);
      continue;
    }
    in >> p.x >> p.y;
    if (command == 'L') lineTo(p);
    if (command == 'M') {
      at = first = p;
      // A dot is a line that goes nowhere; every other one hides it.
      segments.push_back({p, p});
    }
    if (command == 'O' || command == 'A') {
      float radius = 0, from = 0, to = 360;
      in >> radius;
      if (command == 'A') in >> from >> to;
      constexpr int kPieces = 24;
      for (int i = 0; i <= kPieces; ++i) {
        const float angle = glm::radians(from + (to - from) * i / kPieces);
        const glm::vec2 next = p + radius * glm::vec2(std::cos(angle), std::sin(angle));
        if (i == 0) at = first = next;
        lineTo(next);
      }
    }
  }
  return segments;
}

float Distance(glm::vec2 p, const Segment& s) {
  const glm::vec2 along = s.b - s.a;
  const float length2 = glm::dot(along, along);
  const float t = length2 > 0 ? std::clamp(glm::dot(p - s.a, along) / length2, 0.f, 1.f) : 0;
  return glm::distance(p, s.a + along * t);
}

}  // namespace

std::shared_ptr<Sprite> Rounded(float radius) {
  return Shared("Rounded", radius, 0, [radius] { return DrawSquare(radius, 0, Covered); });
}

std::shared_ptr<Sprite> RoundedLine(float radius, float width) {
  return Shared("RoundedLine", radius, width, [=] {
    return DrawSquare(radius, 0,
                      [=](float distance) { return Covered(std::abs(distance + width / 2) - width / 2); });
  });
}

std::shared_ptr<Sprite> Shadow(float radius) {
  return Shared("Shadow", radius, 0, [radius] {
    return DrawSquare(radius, kShadowReach, [](float distance) {
      const float fade = std::clamp(.5f - distance / (2 * kShadowReach), 0.f, 1.f);
      return fade * fade * (3 - 2 * fade);
    });
  });
}

std::shared_ptr<Sprite> Picture(Icon icon) {
  return Shared("Picture", static_cast<float>(icon), 0, [icon] {
    constexpr float kHalfWidth = 1.1f, kScale = 2;  // of the drawing on the canvas
    const auto segments = Read(kDrawings.at(static_cast<std::size_t>(icon)));
    return Draw(24 * kScale, [&](glm::vec2 at) {
      float nearest = 24;
      for (const Segment& s : segments) nearest = std::min(nearest, Distance(at / kScale, s));
      return Covered((nearest - kHalfWidth) * kScale);
    });
  });
}

}  // namespace App::UI::Theme
