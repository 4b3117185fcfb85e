#include "engine/canvas/caret.h"

#include <algorithm>

namespace engine {

std::size_t LineOf(const TextLayout& layout, Caret caret) {
  std::size_t line = layout.lines.size() - 1;
  while (line > 0 && layout.lines[line].first + caret.endsLine > caret.at) --line;
  return line;
}

float CaretX(const TextLayout& layout, Caret caret) {
  const TextLine& line = layout.lines[LineOf(layout, caret)];
  float x = line.left;
  for (std::size_t i = line.first; i < caret.at; ++i) x += layout.characters[i].advance;
  return x;
}

Caret CaretNear(const TextLayout& layout, std::size_t line, float x) {
  const Caret end = EndOfLine(layout, line);
  float at = layout.lines[line].left;
  for (std::size_t i = layout.lines[line].first; i < end.at; ++i) {
    const float advance = layout.characters[i].advance;
    if (x < at + advance / 2) return {i};
    at += advance;
  }
  return end;
}

Caret EndOfLine(const TextLayout& layout, std::size_t line) {
  if (line + 1 == layout.lines.size()) return {layout.source.size()};
  const std::size_t next = layout.lines[line + 1].first;
  return layout.source[next - 1] == U'\n' ? Caret{next - 1} : Caret{next, true};
}

float LowestScroll(const TextLayout& layout, glm::vec2 room) {
  const TextLine& last = layout.lines.back();
  return std::max(0.f, last.height - last.top - room.y);
}

glm::vec2 ScrollToCaret(const TextLayout& layout, Caret caret, glm::vec2 room, glm::vec2 before) {
  constexpr float kCaret = 2;
  const TextLine& line = layout.lines[LineOf(layout, caret)];
  const float x = CaretX(layout, caret), right = room.x - kCaret;
  const float leftmost = std::min(0.f, right - CaretX(layout, {layout.source.size()}));
  const float lowest = LowestScroll(layout, room);
  const auto within = [](float value, float from, float to) { return std::max(from, std::min(value, to)); };
  return {within(before.x, std::max(leftmost, -x), std::min(0.f, right - x)),
          within(before.y, std::max(0.f, line.height - line.top - room.y), std::min(lowest, -line.top))};
}

}  // namespace engine
