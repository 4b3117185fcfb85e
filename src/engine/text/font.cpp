/*
 * Keeps the font in use and provides a substitute that draws boxes. Font::Current opens a font
 * when none is set and keeps it, even if it is only a BoxFont, until Use replaces it.
 */
#include "engine/text/font.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

std::shared_ptr<Font> current;
int currentGeneration = 0;

}  // namespace

Font& Font::Current() {
  if (current == nullptr) current = OpenSystemFont();
  if (current == nullptr) {
    spdlog::warn("No font was found, so texts show as boxes: install the package fonts-noto-cjk.");
    current = std::make_shared<BoxFont>();
  }
  return *current;
}

void Font::Use(std::shared_ptr<Font> font) {
  // This may destroy the old font, so references from an earlier Current must not be used
  // afterwards.
  current = std::move(font);
  ++currentGeneration;
}

int Font::generation() { return currentGeneration; }

void BoxFont::Shape(std::u32string_view text, int pixels, bool, std::span<ShapedCharacter> result) {
  const float advance = std::round(width_ * pixels);
  for (std::size_t i = 0; i < text.size(); ++i) {
    result[i] = {.glyph = 1, .advance = advance, .empty = text[i] == U' ' || text[i] == U'\u3000'};
  }
}

GlyphPicture BoxFont::Draw(std::uint32_t, int pixels, bool bold) {
  GlyphPicture box;
  const int line = std::max(1, pixels / (bold ? 10 : 16));
  box.left = line;
  // The box leaves a line's width free on both sides: at 32 pixels, regular and with width 1, the
  // line is 2 and the box 28.
  box.width = std::max(1, static_cast<int>(std::round(width_ * pixels)) - 2 * line);
  box.height = box.top = std::max(1, pixels * 3 / 4);
  box.alpha.assign(box.width * box.height, 255);
  // Clears the inside. A box too small to have one stays solid.
  for (int y = line; y < box.height - line; ++y) {
    for (int x = line; x < box.width - line; ++x) box.alpha[y * box.width + x] = 0;
  }
  return box;
}

}  // namespace engine
