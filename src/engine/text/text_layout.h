#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/colour.h"
#include "engine/text/text_settings.h"

namespace engine {

// One character of the source text as laid out. Mark-up and line feeds have one too, without width or glyph.
struct LaidOutCharacter {
  glm::vec2 pen{0};  // on the baseline, from the upper left corner of the extent; y goes up
  float advance = 0;
  float scale = 1;           // units for one pixel of the glyph's picture
  std::uint32_t glyph = 0;   // where visible
  std::uint16_t pixels = 0;  // size at which the glyph is drawn
  bool visible = false;
  bool markup = false;
  bool bold = false, italic = false;
  bool coloured = false;  // by a tag, else in the label's own colour
  Colour colour{1};
};

struct TextLine {
  std::size_t first = 0;  // code point in the source text
  float left = 0, width = 0;
  float top = 0, height = 0;
};

// A text broken into lines and placed, without its glyphs' pictures.
struct TextLayout {
  std::u32string source;
  std::vector<LaidOutCharacter> characters;  // one for each code point of the source
  std::vector<TextLine> lines;               // at least one
  glm::vec2 size{0};                         // of the longest line, and of all lines
};

// Lines break at line feeds, and with `wrap` before the word that no longer fits; in Japanese best behind a
// phrase. Only what is longer than a line is cut elsewhere. Around a middle, a few lines are about equally
// long.
void LayOutText(std::string_view text, const TextSettings& settings, TextLayout& result);

// The size alone; without `wrap`, or with an extent of width 0, that of the text's own lines.
glm::vec2 MeasureText(std::string_view text, const TextSettings& settings);

}  // namespace engine
