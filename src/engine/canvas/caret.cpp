#include "engine/canvas/caret.h"

#include <algorithm>

namespace engine {

std::size_t LineOf(const TextLayout& layout, std::size_t character) {
  std::size_t line = layout.lines.size() - 1;
  while (line > 0 && layout.lines[line].first > character) --line;
  return line;
}

float CaretX(const TextLayout& layout, std::size_t character) {
  const TextLine& line = layout.lines[LineOf(layout, character)];
  float x = line.left;
  for (std::size_t i = line.first; i < character; ++i) x += layout.characters[i].advance;
  return x;
}

std::size_t CharacterNear(const TextLayout& layout, std::size_t line, float x) {
  std::size_t i = layout.lines[line].first;
  const std::size_t end =
      line + 1 < layout.lines.size() ? layout.lines[line + 1].first - 1 : layout.source.size();
  for (float at = layout.lines[line].left; i < end; ++i) {
    const float advance = layout.characters[i].advance;
    if (x < at + advance / 2) break;
    at += advance;
  }
  return i;
}

glm::vec2 ScrollToCaret(const TextLayout& layout, std::size_t character, glm::vec2 room, glm::vec2 before) {
  constexpr float kCaret = 2;
  const TextLine &line = layout.lines[LineOf(layout, character)], &last = layout.lines.back();
  const float x = CaretX(layout, character), right = room.x - kCaret;
  const float leftmost = std::min(0.f, right - CaretX(layout, layout.source.size()));
  const float lowest = std::max(0.f, last.height - last.top - room.y);
  const auto within = [](float value, float from, float to) { return std::max(from, std::min(value, to)); };
  return {within(before.x, std::max(leftmost, -x), std::min(0.f, right - x)),
          within(before.y, std::max(0.f, line.height - line.top - room.y), std::min(lowest, -line.top))};
}

}  // namespace engine
