#pragma once

#include <glm/vec2.hpp>

namespace engine {

// The place of a text in its rectangle, row by row from the top.
enum class TextAnchor {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};

// Returns the anchor as a ratio on each axis: 0 left or bottom, ½ centre, 1 right or top.
inline glm::vec2 PivotOf(TextAnchor anchor) {
  const int i = static_cast<int>(anchor);
  return {(i % 3) * .5f, 1 - (i / 3) * .5f};
}

// Everything that decides how a text is laid out.
struct TextSettings {
  float size = 24;
  bool bold = false;
  bool italic = false;
  bool richText = true;  // <b> <i> <size=N> <color=#RRGGBB>
  bool wrap = true;      // wraps lines at the width of the extent, unless that is 0
  float lineSpacing = 1;
  TextAnchor anchor = TextAnchor::UpperLeft;
  glm::vec2 extent{0};
  float pixelsPerUnit = 1;  // glyphs are drawn for this scale and stand on whole pixels

  bool operator==(const TextSettings&) const = default;
};

}  // namespace engine
