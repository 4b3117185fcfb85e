#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/colour.h"
#include "engine/text/text_settings.h"

namespace engine {

// A character of the source text in the layout. Mark-up and line feeds are there, too, without width or
// glyph.
struct LaidOutCharacter {
  glm::vec2 pen{0};  // on the baseline, from the upper left corner of the extent; y goes up
  float advance = 0;
  float scale = 1;           // units for one pixel of the glyph's picture
  std::uint32_t glyph = 0;   // number of the glyph, if visible
  std::uint16_t pixels = 0;  // size at which the glyph is drawn
  bool visible = false;
  bool markup = false;
  bool bold = false, italic = false;
  bool coloured = false;  // whether a tag sets the colour; false: the label's own colour
  Colour colour{1};
};

struct TextLine {
  std::size_t first = 0;  // index in the source text, in code points
  float left = 0, width = 0;
  float top = 0, height = 0;
};

// The lines of a text and the positions of its characters, without the pictures of the glyphs.
struct TextLayout {
  std::u32string source;
  std::vector<LaidOutCharacter> characters;  // one for each code point of the source
  std::vector<TextLine> lines;               // there is at least one line
  glm::vec2 size{0};                         // width of the longest line, and height of all lines
};

// Lays out a text. Lines break at line feeds and, with `wrap`, before the word that no longer fits; in
// Japanese, preferably after a phrase. Only what is longer than a line is cut elsewhere. A few centred lines
// get about the same length.
void LayOutText(std::string_view text, const TextSettings& settings, TextLayout& result);

// Returns the size of the laid out text. Lines are only wrapped with `wrap` and an extent that has a width.
glm::vec2 MeasureText(std::string_view text, const TextSettings& settings);

}  // namespace engine
