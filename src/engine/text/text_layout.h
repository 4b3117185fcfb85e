#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/text/text_settings.h"

namespace engine {

// One character of the source text as laid out. Mark-up, line feeds and spaces have one too, without a glyph.
struct LaidOutCharacter {
  glm::vec2 pen{0};         // on the baseline, from the upper left corner of the extent, y up
  std::uint32_t glyph = 0;  // in the font; only where visible
  float size = 0;           // in units
  bool bold = false, italic = false;
  bool visible = false;
  Colour colour{1};
};

struct TextLine {
  std::size_t first = 0;  // code point in the source text
  float width = 0;
  float top = 0, height = 0;
};

// A text broken into lines and placed, without its glyphs' pictures.
struct TextLayout {
  std::vector<LaidOutCharacter> characters;  // one for each code point of the source
  std::vector<TextLine> lines;
  glm::vec2 size{0};  // of the longest line and of all lines
};

// Lines break at line feeds, and with `wrap` before the character that no longer fits: at a space where one
// stands before it in the line, anywhere between Japanese characters.
void LayOutText(std::string_view text, const TextSettings& settings, TextLayout& result);

// Size without a picture: with wrap off, or an extent of width 0, that of the text's own lines.
glm::vec2 MeasureText(std::string_view text, const TextSettings& settings);

}  // namespace engine
