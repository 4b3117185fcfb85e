#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <sstream>
#include <utility>
#include <vector>

#include "ui/theme/drawing.h"
#include "ui/theme/shapes.h"

namespace ui::theme {

namespace {

const char* DrawingOf(Icon icon) {
  // clang-format off
  switch (icon) {
    case Icon::Close: return "M6 6L18 18M18 6L6 18";
    case Icon::Check: return "M5 12.5L10 17.5L19 7";
    case Icon::Back: return "M15 5L8 12L15 19";
    case Icon::Next: return "M9 5L16 12L9 19";
    case Icon::Menu: return "M4.5 7L19.5 7M4.5 12L19.5 12M4.5 17L19.5 17";
    case Icon::Plus: return "M12 5L12 19M5 12L19 12";
    case Icon::Minus: return "M5 12L19 12";
    case Icon::Settings: return "M4 7L9 7O11.5 7 2.5M14 7L20 7M4 17L10 17O12.5 17 2.5M15 17L20 17";
    case Icon::Place: return "A12 9.5 6.5 150 390L12 21ZO12 9.5 2";
    case Icon::Here: return "O12 12 5.5M12 3L12 6.5M12 17.5L12 21M3 12L6.5 12M17.5 12L21 12M12 12L12 12";
    case Icon::Walk: return "O13.5 4.5 1.8M12.5 9L11.5 14L14.5 17L15 21M11.5 14L9.5 18L7 20.5"
                            "M8 12.5L9 9.8L12.5 9L14.5 12L17.5 12.5";
    case Icon::Stone: return "M8 5L16 5L20.5 10L12 20L3.5 10ZM3.5 10L20.5 10M9 10L12 20L15 10";
    case Icon::Star: return "M12 3.5L14.6 9L20.5 9.8L16.2 14L17.3 20L12 17.1L6.7 20L7.8 14L3.5 9.8L9.4 9Z";
    case Icon::Gift: return "M4.5 11L4.5 20L19.5 20L19.5 11M3.5 7.5L20.5 7.5L20.5 11L3.5 11ZM12 7.5L12 20"
                            "M12 7.5L8 3.5M12 7.5L16 3.5";
    case Icon::Mail: return "M3.5 6L20.5 6L20.5 18.5L3.5 18.5ZM3.5 7L12 13.5L20.5 7";
    case Icon::Info: return "O12 12 8.5M12 11.5L12 16.5M12 7.8L12 7.8";
    case Icon::Help: return "O12 12 8.5A12 9.8 2.4 180 405L12 13.2M12 16.6L12 16.6";
    case Icon::Lock: return "M5 11L19 11L19 20L5 20ZM8 11L8 8A12 8 4 180 360L16 11";
    case Icon::Person: return "O12 8 4A12 21.5 7.5 200 340";
    case Icon::Compass: return "O12 12 8.5M15.5 8.5L13.2 13.2L8.5 15.5L10.8 10.8Z";
    case Icon::Brush: return "M20 4L11 13M8.5 13L11 15.5L9.5 18.5L4.5 20L6 14.8Z";
    case Icon::Shop: return "M3 4.5L6 4.5L8.5 15L18 15L20.5 7.5L6.8 7.5O9.5 19 1.2O17 19 1.2";
    case Icon::Search: return "O10.5 10.5 6M15 15L20 20";
    case Icon::Pen: return "M5 19L6 15L16 5L19 8L9 18Z";
    case Icon::Note: return "M6 3.5L14 3.5L18.5 8L18.5 20.5L6 20.5ZM9.3 11.5L15.2 11.5M9.3 15.5L15.2 15.5";
    case Icon::Copy: return "M9.5 8.5L19 8.5L19 20.5L9.5 20.5ZM5 16.5L5 4L15 4";
    case Icon::Bin: return "M4.5 7L19.5 7M9 7L9 4L15 4L15 7M6.5 7L7.5 20L16.5 20L17.5 7";
    case Icon::Again: return "A12 12 7.5 -20 290M19.5 4.5L19 9.5L14 9";
    case Icon::Heart: return "A8 9 4 150 325A16 9 4 215 390L12 20L4.6 11";
    case Icon::Clock: return "O12 12 8.5M12 7L12 12L15.5 14";
    case Icon::Stamp: return "A12 7 3.2 130 410L14 13L18.5 13L18.5 17L5.5 17L5.5 13L10 13Z"
                            "M5.5 20.5L18.5 20.5";
    case Icon::Top: return "M5 4.5L19 4.5M12 20L12 9M6.5 14L12 8.5L17.5 14";
    case Icon::Flag: return "M6.5 21L6.5 3.5M6.5 4L18.5 4L15.5 8.2L18.5 12.5L6.5 12.5";
    case Icon::Widen: return "M14 10L20 4M14.5 4L20 4L20 9.5M10 14L4 20M4 14.5L4 20L9.5 20";
    case Icon::Phone: return "M7 3L17 3L17 21L7 21ZM11.3 17.8L12.7 17.8";
    case Icon::Needle: return "M12 3.5L15 12L9 12ZM12 6L12 11";
    case Icon::Bag: return "M5 8.5L19 8.5L20 20L4 20ZM8.5 11L8.5 7.5A12 7.5 3.5 180 360L15.5 11";
  }
  // clang-format on
  return "";
}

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
    if (command == 'M') at = first = p;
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

std::shared_ptr<engine::Sprite> DrawLines(const char* drawing) {
  constexpr float kHalfWidth = 1.1f, kScale = 2;  // kScale: canvas units per unit of the drawing
  const auto segments = Read(drawing);
  return Draw(24 * kScale, [&](glm::vec2 at) {
    float nearest = 24;
    for (const Segment& s : segments) nearest = std::min(nearest, Distance(at / kScale, s));
    return Covered((nearest - kHalfWidth) * kScale);
  });
}

std::shared_ptr<engine::Sprite> Picture(Icon icon) {
  return Shared("Picture", static_cast<float>(icon), 0, [icon] { return DrawLines(DrawingOf(icon)); });
}

}  // namespace ui::theme
